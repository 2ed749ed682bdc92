import { has, isDisputed, type Order, type Refund, refundableUnits, refundedUnits } from './order'

export const actions = [
  'accept',
  'cancel',
  'requestComplete',
  'confirmComplete',
  'requestRefund',
  'approveRefund',
  'rejectRefund',
  'requestSupport',
  'writeBuyerReview',
  'editBuyerReview',
  'writeCompanionReview',
  'viewReview',
] as const
export type Action = (typeof actions)[number]

/** How long an order may wait for somebody, in milliseconds. */
export interface Deadlines {
  readonly accept: number
  /** For the companion's answer to a refund. */
  readonly refund: number
  /** For any next step while the companion serves. After that the order counts as completed. */
  readonly complete: number
}

const HOUR = 3_600_000
export const usualDeadlines: Deadlines = { accept: 24 * HOUR, refund: 24 * HOUR, complete: 7 * 24 * HOUR }

type Side = 'buyer' | 'companion'

interface Stage {
  /** Whether more will be done for the order, and who has the diamonds when it is over. */
  readonly phase: 'ongoing' | 'completed' | 'paidBack'
  /** What each side may do, unless `limits` forbids it. */
  readonly may: Readonly<Record<Side, readonly Action[]>>
  /** What time decides; undefined where it decides nothing. */
  readonly deadline: keyof Deadlines | undefined
  /** What is awaited now, and what comes after it. */
  readonly coming: readonly string[]
  /** How the order stands for each side, where its status alone doesn't say it. */
  readonly words?: Readonly<Record<Side, string>>
}

const paidBack: Stage = {
  phase: 'paidBack',
  may: { buyer: [], companion: [] },
  deadline: undefined,
  coming: [],
}

/** What each status means, and what happens within the service: all that depends on it is read from here. */
const stages: Readonly<
  Record<Order['status'] | 'COMPLETE_REQUESTED' | 'REFUND_REQUESTED' | 'DISPUTED', Stage>
> = {
  PUBLISHED: {
    phase: 'ongoing',
    may: { buyer: ['cancel'], companion: [] },
    // Invite orders keep their own time.
    deadline: undefined,
    coming: ['等待陪玩师抢单', '选择陪玩师', '完成订单'],
  },
  WAIT_ACCEPT: {
    phase: 'ongoing',
    may: { buyer: ['cancel'], companion: ['accept', 'cancel'] },
    deadline: 'accept',
    coming: ['等待陪玩师接单', '开始服务', '完成订单'],
  },
  SERVING: {
    phase: 'ongoing',
    may: { buyer: ['requestRefund', 'requestSupport'], companion: ['requestComplete', 'requestRefund'] },
    deadline: 'complete',
    coming: ['服务进行中', '完成订单'],
  },
  COMPLETE_REQUESTED: {
    phase: 'ongoing',
    may: { buyer: ['confirmComplete', 'requestRefund', 'requestSupport'], companion: ['requestRefund'] },
    deadline: 'complete',
    coming: ['等待确认完成'],
    words: { buyer: '待确认完成', companion: '待确认完成' },
  },
  REFUND_REQUESTED: {
    phase: 'ongoing',
    may: { buyer: [], companion: ['approveRefund', 'rejectRefund'] },
    deadline: 'refund',
    coming: ['等待陪玩师处理退款'],
    words: { buyer: '退款处理中', companion: '退款待处理' },
  },
  // While customer service decides, nobody takes the decision away. The companion may still give in.
  DISPUTED: {
    phase: 'ongoing',
    may: { buyer: [], companion: ['requestRefund'] },
    deadline: 'complete',
    coming: ['等待客服处理退款'],
    words: { buyer: '客服处理中', companion: '客服处理中' },
  },
  COMPLETED: {
    phase: 'completed',
    may: {
      buyer: ['writeBuyerReview', 'editBuyerReview', 'viewReview'],
      companion: ['writeCompanionReview', 'viewReview'],
    },
    deadline: undefined,
    coming: [],
  },
  CANCELED: paidBack,
  EXPIRED: paidBack,
  REFUNDED: paidBack,
}

export function stageOf(order: Order): Stage {
  if (order.status !== 'SERVING') return stages[order.status]
  if (order.refunds.at(-1)?.status === 'PENDING') return stages.REFUND_REQUESTED
  if (isDisputed(order)) return stages.DISPUTED
  return has(order, 'COMPLETE_REQUESTED') ? stages.COMPLETE_REQUESTED : stages.SERVING
}

export const isOpen = (order: Order): boolean => stageOf(order).phase === 'ongoing'

/** When time decides; undefined where it never does. */
export function deadlineOf(order: Order, deadlines: Deadlines): number | undefined {
  const { deadline } = stageOf(order)
  if (order.status === 'PUBLISHED') return order.invite?.expireAt
  return deadline && (order.steps.at(-1)?.at ?? 0) + deadlines[deadline]
}

/** How a buyer who wants money back goes on after a refund: with another one, or with customer service. */
const wayOn: Readonly<Record<Refund['status'], Action | undefined>> = {
  PENDING: undefined,
  APPROVED: 'requestRefund',
  REJECTED: 'requestSupport',
  CLOSED: 'requestRefund',
}

const isWhole = (order: Order) => refundedUnits(order) === 0

/** Whether an action is still allowed that goes only once, or not after another one. */
const limits: Readonly<Partial<Record<Action, (order: Order, side: Side) => boolean>>> = {
  // After a refusal the companion may still give in.
  requestRefund: (order, side) => {
    const refund = order.refunds.at(-1)
    if (side === 'companion' || !refund) return true
    return wayOn[refund.status] === 'requestRefund' && refundableUnits(order, order.buyerId) > 0
  },
  requestSupport: ({ refunds }) => {
    const refund = refunds.at(-1)
    return refund !== undefined && wayOn[refund.status] === 'requestSupport'
  },
  writeBuyerReview: (order) => isWhole(order) && !order.buyerReview,
  editBuyerReview: (order) => isWhole(order) && order.buyerReview?.isEdited === false,
  writeCompanionReview: (order) => isWhole(order) && !order.companionReview,
  viewReview: ({ buyerReview, companionReview }) => (buyerReview ?? companionReview) !== undefined,
}

/** What somebody may do with an order now. Every button and every call goes by this. */
export function actionsOf(order: Order, viewerId: string): readonly Action[] {
  const side = sideOf(order, viewerId)
  return side ? stageOf(order).may[side].filter((action) => limits[action]?.(order, side) ?? true) : []
}

/** What an order's status doesn't say of how it stands; mostly nothing. */
export function wordsFor(order: Order, viewerId: string): string {
  const side = sideOf(order, viewerId)
  return (side && stageOf(order).words?.[side]) ?? ''
}

const sideOf = ({ buyerId, companionId }: Order, userId: string): Side | undefined =>
  userId === companionId ? 'companion' : userId === buyerId ? 'buyer' : undefined
