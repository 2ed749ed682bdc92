import {
  type InviteOrderBidResp,
  type InviteOrderDetailResp,
  inviteBidStatuses,
} from '../../model/invite_order/invite_order_models'

/** Whoever isn't a companion with an interest in the order sees what its publisher sees. */
export const isForCompanion = ({ viewerRole, summary }: InviteOrderDetailResp): boolean =>
  viewerRole === 'companion' && !summary.isMine

/** Not every bid need be among those that the back end lists. */
export const bidCountOf = ({ summary, bids }: InviteOrderDetailResp): number =>
  Math.max(summary.bidCount, bids.length)

/** The viewer's own bid was taken; also while none is marked, as only who was chosen gets the notice. */
export function isChosen(detail: InviteOrderDetailResp): boolean {
  const { myBid, bids, summary } = detail
  if (!myBid || !isForCompanion(detail)) return false
  if (myBid.status === 'selected') return true
  const { isDecided } = inviteBidStatuses[myBid.status]
  return summary.status === 'selected' && !isDecided && !bids.some(isSelected)
}

/** The companion whom the publisher took, as far as the viewer may know. */
export const matchedBidOf = (detail: InviteOrderDetailResp): InviteOrderBidResp | undefined =>
  isChosen(detail) ? detail.myBid?.copyWith({ status: 'selected' }) : detail.bids.find(isSelected)

/** Shows the choice before the back end does: its notice goes only to the chosen one and the publisher. */
export function asSelected(detail: InviteOrderDetailResp, serviceOrderId: string): InviteOrderDetailResp {
  const linkedId = serviceOrderId.trim() || detail.normalizedServiceOrderId || undefined
  const myBid = detail.myBid?.copyWith({ status: 'selected' })
  return detail.copyWith({
    summary: detail.summary.copyWith({ status: 'selected', serviceOrderId: linkedId }),
    bids: detail.bids.map((bid) => (myBid?.id && bid.id === myBid.id ? myBid : bid)),
    myBid,
    serviceOrderId: linkedId,
    bidBlockReason: isForCompanion(detail) ? '已抢过该约单' : undefined,
    remainingSeconds: 0,
    canBid: false,
  })
}

const isSelected = ({ status }: InviteOrderBidResp): boolean => status === 'selected'
