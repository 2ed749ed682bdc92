import { bidStatusOf, type InviteOrder } from '../../sandbox/invite_orders/invite_order'
import { InviteOrders } from '../../sandbox/invite_orders/invite_orders'
import type { BaseLogic } from '../../src/lib_base/controller/base_logic'
import { GiftSheetLogic } from '../../src/logic/gift/gift_sheet_logic'
import { InviteOrderConfirmLogic } from '../../src/logic/invite_order/invite_order_confirm_logic'
import { InviteOrderDetailLogic } from '../../src/logic/invite_order/invite_order_detail_logic'
import { OrderConfirmLogic } from '../../src/logic/order/order_confirm_logic'
import { DiamondWalletLogic } from '../../src/logic/wallet/diamond_wallet_logic'
import { disagreements } from './walks'
import type { WishPhone } from './wish_phone'

/** What has to be so of a wish when somebody reads this on its page. */
const claims: Readonly<Record<string, (wish: InviteOrder, userId: string) => boolean>> = {
  约单已取消: ({ status }) => status !== 'PUBLISHED',
  已选中: ({ status }) => status === 'SELECTED',
  抢单成功: ({ bids }, userId) => bids.some(({ companionId }) => companionId === userId),
}

export function untruths(phone: WishPhone, text: string): readonly string[] {
  const wish = wishOn(phone)
  const claim = Object.keys(claims).find((words) => text.startsWith(words))
  return !wish || !claim || claims[claim]!(wish, phone.userId) ? [] : [`reads "${text}", and it isn’t so`]
}

const wishOn = ({ town, window: { top } }: WishPhone): InviteOrder | undefined => {
  const { inviteOrderId = '' } = (top.args ?? {}) as { readonly inviteOrderId?: string }
  return town.sandbox.service(InviteOrders).find(inviteOrderId)
}

/** What the page on top shows when all has come to rest, against what is so. */
export function disagreementsOf(phone: WishPhone): readonly string[] {
  const { name, window } = phone
  const logic = window.logicOf(window.top)
  const facts = { isWaiting: false, missesDiamonds: false, ...truth(phone) }
  const missesDiamonds = logic instanceof DiamondWalletLogic && logic.isIdle && phone.paymentApp.isUnsure
  const beliefs = { isWaiting: isWaiting(logic), missesDiamonds }
  return disagreements(name, { ...beliefs, ...believed(logic) }, facts)
}

/** Of somebody who has just opened their wallet. */
export function wrongPurse({ balance, name, window }: WishPhone): readonly string[] {
  const { availableDiamonds } = window.logicOf(window.top) as DiamondWalletLogic
  return disagreements(name, { diamonds: availableDiamonds }, { diamonds: balance })
}

function isWaiting(logic: BaseLogic | undefined): boolean {
  if (logic instanceof InviteOrderConfirmLogic) return logic.isWaiting
  if (logic instanceof GiftSheetLogic) return logic.isSending || logic.isRefreshing
  if (logic instanceof OrderConfirmLogic) return logic.isCreating
  if (logic instanceof DiamondWalletLogic) return logic.recharge.isRunning
  if (!(logic instanceof InviteOrderDetailLogic)) return false
  return logic.selectingBidId !== '' || logic.cancelling || logic.bidding.submitting !== undefined
}

function believed(logic: BaseLogic | undefined): Readonly<Record<string, unknown>> {
  if (!(logic instanceof InviteOrderDetailLogic)) return {}
  const { bids, myBid, summary } = logic.detail ?? {}
  return {
    status: summary?.status.toUpperCase(),
    bids: summary?.isMine ? bids?.length : undefined,
    ownBid: myBid?.status.toUpperCase(),
  }
}

function truth(phone: WishPhone): Readonly<Record<string, unknown>> {
  const { town, userId } = phone
  const wish = wishOn(phone)
  if (!wish) return {}
  const ownBid = wish.bids.find(({ companionId }) => companionId === userId)
  return {
    status: town.sandbox.service(InviteOrders).statusOf(wish),
    bids: wish.userId === userId ? wish.bids.length : undefined,
    ownBid: ownBid && bidStatusOf(wish, ownBid),
  }
}
