import { Accounts } from '../accounts/accounts'
import type { Sandbox } from '../core/sandbox'
import { ImService } from '../im/im_service'
import { findSkill } from '../skills/catalogue'
import type { Order, StepCode } from './order'
import { actionsOf, type Deadlines } from './stages'

interface News {
  readonly buyer: string
  readonly companion: string
  /** Such as "「云峡争锋」". */
  readonly service: string
  readonly detail: string
  /** Of the latest refund, in diamonds. */
  readonly refund: number
  /** Nobody reviews an order that was paid back in part. */
  readonly canReview: boolean
  readonly hours: (deadline: keyof Deadlines) => string
}

interface Words {
  readonly toBuyer?: (news: News) => string
  readonly toCompanion?: (news: News) => string
}

/**
 * What both sides read when something happens to an order. The app finds its way from one word: "退款" leads to the
 * refund. The others come with a button.
 */
const words: Readonly<Record<StepCode, Words>> = {
  // Invite orders have notices of their own.
  PUBLISHED: {},
  CHOSEN: {},
  PLACED: {
    toCompanion: ({ buyer, service, detail, hours }) =>
      `${buyer}预约了你的${service}${detail && `（${detail}）`}，请在${hours('accept')}内接单。`,
  },
  ACCEPTED: { toBuyer: ({ companion, service }) => `${companion}已接单，${service}可以开始啦。` },
  REFUSED: {
    toBuyer: ({ companion, service }) => `${companion}暂时接不了${service}，钻石已退回你的账户。`,
  },
  CANCELED: { toCompanion: ({ buyer, service, detail }) => `${buyer}取消了${service}的订单：${detail}` },
  EXPIRED: {
    toBuyer: ({ companion, service }) =>
      `${companion}没有及时接单，${service}的订单已失效，钻石已退回你的账户。`,
    toCompanion: ({ buyer, service }) => `${buyer}预约的${service}超时未接单，订单已失效。`,
  },
  COMPLETE_REQUESTED: {
    toBuyer: ({ companion, service }) => `${companion}已完成${service}，请确认完成。如有问题，可以申请退款。`,
  },
  COMPLETED: {
    toBuyer: ({ service, canReview }) => `${service}的订单已自动完成${canReview ? '，说说你的感受吧' : ''}。`,
    toCompanion: ({ service }) => `${service}的订单已完成，收入已到账。`,
  },
  BUYER_REVIEWED: { toCompanion: ({ buyer, service }) => `${buyer}评价了你的${service}，去看看吧。` },
  COMPANION_REVIEWED: { toBuyer: ({ companion }) => `${companion}评价了你，去看看吧。` },
  REFUND_REQUESTED: {
    toCompanion: ({ buyer, refund, detail, hours }) =>
      `${buyer}申请退款${refund}钻：${detail}。请在${hours('refund')}内处理。`,
  },
  REFUND_REJECTED: { toBuyer: ({ companion, detail }) => `${companion}拒绝了你的退款申请：${detail}` },
  REFUND_SUPPORT: { toCompanion: ({ buyer }) => `${buyer}已请客服介入退款，请留意消息。` },
  REFUND_CLOSED: {
    toBuyer: ({ service }) => `客服已处理${service}的退款申请：维持陪玩师的决定。`,
    toCompanion: ({ service }) => `客服已处理${service}的退款申请：维持你的决定。`,
  },
  REFUNDED: {
    toBuyer: ({ service, refund }) => `${service}退款成功，${refund}钻已退回你的账户。`,
    toCompanion: ({ service, refund }) => `${service}已退款${refund}钻给买家。`,
  },
}

interface Button {
  readonly text: string
  readonly path: string
}

const toOrder = (text: string): Button => ({ text, path: '/orders/detail' })
const toOthers: Button = { text: '看看其他陪玩师', path: '/home/all-skills' }
// Leads to the order: the list of served orders is empty while a companion uses the app as a player.
const toServedOrder = toOrder('查看陪玩订单')

type Buttons = Readonly<Partial<Record<StepCode, { toBuyer?: Button; toCompanion?: Button }>>>

/** What the reader may want to do next. */
const buttonsFor = ({ canReview }: News): Buttons => ({
  PLACED: { toCompanion: toOrder('去接单') },
  // Where the two arrange the rest.
  ACCEPTED: { toBuyer: { text: '去聊天', path: '/chat/detail' } },
  // Leads to the list: after a refund, the order's own page has no room for the button that confirms.
  COMPLETE_REQUESTED: { toBuyer: { text: '去确认', path: '/orders/center' } },
  REFUSED: { toBuyer: toOthers },
  CANCELED: { toCompanion: toServedOrder },
  EXPIRED: { toBuyer: toOthers, toCompanion: toServedOrder },
  COMPLETED: {
    toBuyer: toOrder(canReview ? '去评价' : '查看订单'),
    toCompanion: { text: '查看收入', path: '/wallet/income' },
  },
  BUYER_REVIEWED: { toCompanion: toOrder('查看评价') },
  COMPANION_REVIEWED: { toBuyer: toOrder('查看评价') },
  REFUND_SUPPORT: { toCompanion: { text: '同意退款', path: '/orders/refund/apply' } },
})

/** Tells both people of an order's latest step. Whoever did it knows. */
export function tellPeople(sandbox: Sandbox, order: Order, deadlines: Deadlines): void {
  const { buyerId, companionId, id: serviceOrderId, refunds, steps } = order
  const step = steps.at(-1)
  if (!step) return
  const im = sandbox.service(ImService)
  const nameOf = (userId: string) => sandbox.service(Accounts).find(userId)?.nickname || '对方'
  const news: News = {
    buyer: nameOf(buyerId),
    companion: nameOf(companionId),
    service: `「${findSkill(order.skillId)?.name ?? order.serviceItemName}」`,
    detail: step.detail,
    refund: refunds.at(-1)?.amount ?? 0,
    canReview: actionsOf(order, buyerId).includes('writeBuyerReview'),
    hours: (deadline) => `${Math.max(1, Math.round(deadlines[deadline] / 3_600_000))}小时`,
  }
  const people = [
    [buyerId, 'toBuyer', companionId],
    [companionId, 'toCompanion', buyerId],
  ] as const
  for (const [reader, side, targetUserId] of people) {
    const content = words[step.code][side]?.(news)
    if (content === undefined || reader === step.userId) continue
    const button = buttonsFor(news)[step.code]?.[side]
    const extra = { bizType: 'ORDER_STATUS', serviceOrderId, targetUserId }
    if (button) im.sendNotice(reader, { content, button, extra })
    else im.sendSystemText(reader, content, extra)
  }
}
