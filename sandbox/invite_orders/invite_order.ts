import type { Order, Step, Terms } from '../orders/order'
import type { ChosenIds } from './menu'

/** What somebody wants, by ids of the menu. The price is an option, too: no amount comes from the app. */
export interface InviteWish extends ChosenIds {
  readonly quantity: number
  readonly genderRequirement: 'UNLIMITED' | 'MALE' | 'FEMALE'
  readonly remark: string
  /** Empty without one. */
  readonly couponId: string
}

/** A companion who offers to do it. */
export interface InviteBid {
  readonly id: string
  readonly companionId: string
  readonly companionSkillId: string
  readonly type: 'QUICK' | 'TEXT' | 'VOICE'
  readonly message: string
  readonly voiceUrl: string
  readonly voiceSeconds: number
}

/** How a wish ends without a companion. */
export type InviteEnding = 'CANCELED' | 'EXPIRED'

/** A wish that companions can bid on. */
export interface InviteOrder extends InviteWish {
  readonly id: string
  readonly orderNo: string
  readonly userId: string
  /** A second order with the same one is the first, asked for again. */
  readonly clientRequestId: string
  readonly levelOneName: string
  /** Without a companion yet. What is to be paid is frozen while the order is open. */
  readonly terms: Terms
  readonly status: 'PUBLISHED' | 'SELECTED' | InviteEnding
  /** Epoch milliseconds. */
  readonly publishedAt: number
  /** Until then a companion must be chosen. */
  readonly expireAt: number
  /** 0 while the order is open. */
  readonly endedAt: number
  /** The oldest first; one from each companion. */
  readonly bids: readonly InviteBid[]
  /** Empty until a companion is chosen. */
  readonly chosenBidId: string
  readonly serviceOrderId: string
  /** One of the withdrawals that a publisher has each day. */
  readonly isCountedWithdrawal: boolean
}

/** What each status means: whether companions can bid, and how those stand who did and weren't chosen. */
const statuses: Readonly<Record<InviteOrder['status'], { isOpen: boolean; bids: string }>> = {
  PUBLISHED: { isOpen: true, bids: 'PENDING' },
  SELECTED: { isOpen: false, bids: 'REJECTED' },
  CANCELED: { isOpen: false, bids: 'CANCELED' },
  EXPIRED: { isOpen: false, bids: 'REJECTED' },
}

export const isOpenInvite = ({ status }: InviteOrder): boolean => statuses[status].isOpen

export const bidStatusOf = ({ status, chosenBidId }: InviteOrder, { id }: InviteBid): string =>
  id === chosenBidId ? 'SELECTED' : statuses[status].bids

/** As the publisher's list of orders shows it, until a companion is chosen and a real one takes its place. */
export function asOrder(invite: InviteOrder): Order {
  const { terms, id, orderNo, userId, clientRequestId, remark, publishedAt, endedAt } = invite
  const end = { at: endedAt, detail: '' }
  const endings: Readonly<Record<InviteOrder['status'], readonly Step[]>> = {
    PUBLISHED: [],
    SELECTED: [],
    CANCELED: [{ ...end, code: 'CANCELED', userId }],
    EXPIRED: [{ ...end, code: 'EXPIRED', userId: '' }],
  }
  return {
    ...terms,
    id,
    orderNo,
    buyerId: userId,
    clientRequestId,
    remark,
    status: invite.status === 'SELECTED' ? 'SERVING' : invite.status,
    steps: [{ code: 'PUBLISHED', at: publishedAt, userId, detail: '' }, ...endings[invite.status]],
    refunds: [],
    invite,
  }
}

/** What publishers may do. */
export interface InviteRules {
  readonly maxQuantity: number
  readonly maxRemarkLength: number
  readonly selectTimeoutSeconds: number
  readonly cancelLimitPerDay: number
  /** Withdrawing after a long wait for fewer bids than that doesn't count. */
  readonly cancelFreeBidThreshold: number
  readonly cancelFreeWaitSeconds: number
  /** Who lets an order time out can't publish again that day. */
  readonly sameDayForbidden: boolean
}

export const usualRules: InviteRules = {
  maxQuantity: 10,
  maxRemarkLength: 40,
  selectTimeoutSeconds: 900,
  cancelLimitPerDay: 3,
  cancelFreeBidThreshold: 5,
  cancelFreeWaitSeconds: 420,
  sameDayForbidden: false,
}
