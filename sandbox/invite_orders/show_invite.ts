import { Accounts } from '../accounts/accounts'
import { Companions, priceText } from '../companions/companions'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import { bidOf, blockReasonOf } from './bidding'
import { bidStatusOf, type InviteBid, type InviteOrder, isOpenInvite } from './invite_order'
import { InviteOrders } from './invite_orders'
import { menu } from './menu'

/** As cards and lists show it to somebody. */
export function showInviteSummary(sandbox: Sandbox, order: InviteOrder, viewerId: string): object {
  const accounts = sandbox.service(Accounts)
  const { vipLevel } = accounts.profile(order.userId)
  const { levelOneOptions, ...skill } = menu.find(({ skillId }) => skillId === order.skillId) ?? {}
  return {
    ...skill,
    id: order.id,
    orderNo: order.orderNo,
    status: sandbox.service(InviteOrders).statusOf(order),
    levelOneId: order.levelOneId,
    levelOneName: order.levelOneName,
    levelTwoId: order.levelTwoId,
    levelTwoName: order.terms.serviceItemName,
    pricingScope: 'LEVEL_TWO',
    priceText: `${order.terms.unitPrice}钻/${order.terms.unitName}`,
    quantity: order.quantity,
    genderRequirement: order.genderRequirement,
    remark: order.remark,
    // An order that is over shows when it ended, not until when it could have lasted.
    expireAt: localTime(order.endedAt || order.expireAt),
    bidCount: order.bids.length,
    isMine: order.userId === viewerId,
    requesterUserId: order.userId,
    requesterAvatarUrl: accounts.find(order.userId)?.avatar,
    requesterVipLevel: vipLevel,
    serviceOrderId: isParty(order, viewerId) ? order.serviceOrderId : '',
  }
}

/** A row of the hall. */
export function showHallItem(sandbox: Sandbox, order: InviteOrder, viewerId: string): object {
  const reason = blockReasonOf(sandbox, order, viewerId)
  return {
    summary: showInviteSummary(sandbox, order, viewerId),
    hasMyBid: bidOf(order, viewerId) !== undefined,
    canBid: reason === undefined,
    bidBlockReason: reason ?? '',
    remainingSeconds: secondsLeft(order, sandbox.now()),
  }
}

/** All there is to know. Companions see no bid but their own. */
export function showInvite(sandbox: Sandbox, order: InviteOrder, viewerId: string): object {
  const isOwner = order.userId === viewerId
  const myBid = bidOf(order, viewerId)
  const bids = isOwner ? order.bids : myBid ? [myBid] : []
  return {
    ...showHallItem(sandbox, order, viewerId),
    viewerRole: isOwner ? 'OWNER' : 'COMPANION',
    priceOptionId: order.priceOptionId,
    totalDiamondAmount: order.terms.payable,
    bids: bids.map((bid) => showBid(sandbox, order, bid)),
    myBid: myBid && showBid(sandbox, order, myBid),
    serviceOrderId: isParty(order, viewerId) ? order.serviceOrderId : '',
  }
}

export function showBid(sandbox: Sandbox, order: InviteOrder, bid: InviteBid): object {
  const companion = sandbox.service(Accounts).find(bid.companionId)
  const skill = sandbox.service(Companions).findSkill(bid.companionSkillId)
  return {
    id: bid.id,
    companionUserId: bid.companionId,
    nickname: companion?.nickname,
    avatarUrl: companion?.avatar,
    gender: companion?.gender,
    bidType: bid.type,
    message: bid.message,
    voiceUrl: bid.voiceUrl,
    voiceDurationSeconds: bid.voiceSeconds || null,
    status: bidStatusOf(order, bid),
    priceText: skill?.published && priceText(skill.published),
  }
}

const isParty = ({ userId, bids, chosenBidId }: InviteOrder, viewerId: string): boolean =>
  viewerId === userId || bids.some(({ id, companionId }) => id === chosenBidId && companionId === viewerId)

/** An open order has time left: the app takes 0 for its end. */
const secondsLeft = (order: InviteOrder, now: number): number =>
  isOpenInvite(order) ? Math.max(1, Math.ceil((order.expireAt - now) / 1000)) : 0
