import { localTime } from '../core/local_time'

/** What was ordered, at the price of that moment. Amounts are diamonds. */
export interface Terms {
  readonly companionId: string
  readonly companionSkillId: string
  /** The id that the skill has in the catalogue. */
  readonly skillId: string
  readonly serviceItemId: string
  readonly serviceItemName: string
  readonly unitPrice: number
  readonly unitName: string
  readonly quantity: number
  /** Units that come free. */
  readonly bonusQuantity: number
  readonly payable: number
  /** Empty without one. */
  readonly couponId: string
}

/** An order without a companion yet is published. */
type OrderStatus = 'PUBLISHED' | 'WAIT_ACCEPT' | 'SERVING' | 'COMPLETED' | 'CANCELED' | 'EXPIRED' | 'REFUNDED'

export type StepCode =
  | 'PUBLISHED'
  | 'CHOSEN'
  | 'PLACED'
  | 'ACCEPTED'
  | 'REFUSED'
  | 'CANCELED'
  | 'EXPIRED'
  | 'COMPLETE_REQUESTED'
  | 'COMPLETED'
  | 'BUYER_REVIEWED'
  | 'COMPANION_REVIEWED'
  | 'REFUND_REQUESTED'
  | 'REFUND_REJECTED'
  | 'REFUND_SUPPORT'
  | 'REFUND_CLOSED'
  | 'REFUNDED'

/** Something that happened to an order. */
export interface Step {
  readonly code: StepCode
  /** Epoch milliseconds. */
  readonly at: number
  /** Empty when time did it. */
  readonly userId: string
  /** The reason, or what else there is to say. */
  readonly detail: string
}

export interface RefundReasons {
  readonly reason: string
  readonly description: string
  readonly evidenceUrls: readonly string[]
}

export interface Refund extends RefundReasons {
  readonly id: string
  readonly applicantId: string
  readonly units: number
  /** Of so many. Older refunds lack it: they counted the free units, too. */
  readonly ofUnits?: number
  readonly amount: number
  readonly appliedAt: number
  readonly status: 'PENDING' | 'APPROVED' | 'REJECTED' | 'CLOSED'
  readonly rejection?: RefundReasons
  readonly supportRequested: boolean
}

export interface OrderReview {
  /** A buyer's stars. */
  readonly rating: number
  /** A companion's feeling. */
  readonly liked?: boolean
  readonly content: string
  readonly tags: readonly string[]
  readonly at: number
  readonly isEdited: boolean
}

/** The invite order that an order began as. */
export interface InviteSource {
  readonly id: string
  readonly levelOneId: string
  readonly levelTwoId: string
  /** Until then a companion must be chosen; undefined once there is one. */
  readonly expireAt?: number
}

export interface Order extends Terms {
  readonly id: string
  readonly orderNo: string
  readonly buyerId: string
  /** A second order with the same one is the first, asked for again. */
  readonly clientRequestId: string
  readonly remark: string
  readonly status: OrderStatus
  /** The oldest first; never empty. */
  readonly steps: readonly Step[]
  /** The oldest first. Only the last can be open. */
  readonly refunds: readonly Refund[]
  readonly buyerReview?: OrderReview
  readonly companionReview?: OrderReview
  /** Undefined for an order that was placed with the companion directly. */
  readonly invite?: InviteSource
}

/** What people read to each other, with the time in it. */
export const orderNoOf = (now: number, number: number): string =>
  localTime(now).replace(/\D/g, '') + String(number).padStart(6, '0')

/** In epoch milliseconds. */
export const placedAt = ({ steps }: Order): number => steps[0]?.at ?? 0

/** Customer service has been asked, and hasn't decided yet. */
export function isDisputed({ status, refunds }: Order): boolean {
  const refund = refunds.at(-1)
  return status === 'SERVING' && refund?.status === 'REJECTED' && refund.supportRequested
}

export const has = ({ steps }: Order, code: StepCode): boolean => steps.some((step) => step.code === code)

/**
 * Those that can be given back: only what was paid for. An order whose first refund counted the free units keeps to that,
 * so that the rest of its price comes back with the rest of them.
 */
export const totalUnits = ({ quantity, bonusQuantity, refunds: [first] }: Order): number =>
  first ? (first.ofUnits ?? quantity + bonusQuantity) : quantity

const granted = ({ refunds }: Order) => refunds.filter(({ status }) => status === 'APPROVED')

export const refundedUnits = (order: Order): number =>
  granted(order).reduce((sum, { units }) => sum + units, 0)

export const unitsLeft = (order: Order): number => totalUnits(order) - refundedUnits(order)

/**
 * What somebody may ask money back for. A buyer whom customer service has refused units can't ask for those again, until
 * the companion gives them back after all.
 */
export function refundableUnits(order: Order, userId: string): number {
  if (userId !== order.buyerId) return unitsLeft(order)
  let refused = 0
  for (const { status, units, applicantId } of order.refunds) {
    if (status === 'CLOSED') refused += units
    else if (applicantId === order.companionId) refused = Math.max(0, refused - units)
  }
  return Math.max(0, unitsLeft(order) - refused)
}

/** While customer service decides, a smaller refund would end the dispute, and with it the buyer's case. */
export const leastRefund = (order: Order): number =>
  isDisputed(order) ? (order.refunds.at(-1)?.units ?? 1) : 1

/** What some units have of an amount that is for all. */
const shareOf = (order: Order, amount: number, units: number): number =>
  Math.round((amount * units) / totalUnits(order))

/** Refunded one by one, units bring back the same as together: so what the app shows beforehand is what comes. */
export function amountFor(order: Order, units: number): number {
  const before = refundedUnits(order)
  return shareOf(order, order.payable, before + units) - shareOf(order, order.payable, before)
}

/** What the companion gets for the units that weren't given back. Coupons are the platform's, and it pays for them. */
export function earningsOf(order: Order): number {
  const price = order.couponId === '' ? order.payable : order.unitPrice * order.quantity
  return price - shareOf(order, price, refundedUnits(order))
}
