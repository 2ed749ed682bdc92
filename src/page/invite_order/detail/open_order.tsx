/*
 * Shows an open order to its publisher. With no bids yet, the request card stands above a waiting
 * animation; after that BidList shows the bids with pick buttons, a headline with the countdown
 * and a closing line that more may come. The cancel button sits in the request card in both cases
 * and leads through an alert and a reason sheet before the logic is asked to cancel.
 */
import type { Route } from '../../../lib_base/routers/route'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { InviteOrderDetailLogic } from '../../../logic/invite_order/invite_order_detail_logic'
import { bidCountOf } from '../../../logic/invite_order/invite_outcome'
import type { InviteOrderDetailResp } from '../../../model/invite_order/invite_order_models'
import { formatInviteCountdownClock } from '../../../model/invite_order/invite_order_texts'
import { InviteClock } from '../../common/invite_order/invite_card'
import { BidList } from './bid_list'
import { showInviteOrderCancelReasonSheet } from './cancel_reason_sheet'
import css from './open_order.module.css'
import { CornerButton, RequestCard } from './request_card'

/**
 * Common props of the views for open and closed orders, so the detail page can choose one and
 * render it with the same props.
 */
export interface OrderViewProps {
  readonly logic: InviteOrderDetailLogic
  readonly detail: InviteOrderDetailResp
  /**
   * Needed as the page over which alerts and sheets are opened.
   */
  readonly route: Route
}

/** The publisher waits for companions, and takes one. */
export function OpenOrder({ logic, detail, route }: OrderViewProps) {
  const bidCount = bidCountOf(detail)
  const card = (
    <RequestCard
      logic={logic}
      detail={detail}
      bidCount={bidCount}
      action={
        <CornerButton
          text={logic.cancelling ? '取消中' : '取消'}
          name="cancel_chip"
          disabled={logic.cancelling}
          onTap={() => void cancel(logic, route)}
        />
      }
    />
  )
  // Decided by the bids in hand, not by bidCount, as the list needs actual bids to draw. The card
  // is built beforehand because both branches use it.
  if (detail.bids.length === 0)
    return (
      <div class={css.empty} data-key="invite_order_detail_published_empty_view">
        {card}
        <Waiting />
      </div>
    )
  return (
    <BidList
      logic={logic}
      bids={detail.bids}
      isSelectable
      dataKey="invite_order_detail_published_bid_view"
      end={
        <p class={css.hint}>
          <Spinner size={14} stroke={1.6} />
          一大波陪玩师正在赶来...
        </p>
      }
    >
      {card}
      <h2 class={css.headline} data-key="invite_order_detail_bid_response_title">
        {bidCount} 位陪玩回应了你，请在{' '}
        <b>
          <InviteClock deadline={logic.deadline} text={formatInviteCountdownClock} />
        </b>{' '}
        内选择
      </h2>
    </BidList>
  )
}

/** Nobody has answered yet. */
const Waiting = () => (
  <div class={css.waiting} data-key="invite_order_detail_empty_state">
    <div class={css.rings} data-key="invite_order_detail_waiting_ripple" aria-hidden="true">
      {[0, 1, 2, 3].map((ring) => (
        <i key={ring} style={{ '--ring': ring }} />
      ))}
    </div>
    <span>一大波陪玩师正在赶来..</span>
  </div>
)

/**
 * Two questions in a row, and backing out of either one ends it without a call to the logic. While
 * logic.cancelling is set, the button that leads here is disabled and reads 取消中.
 */
async function cancel(logic: InviteOrderDetailLogic, page: Route): Promise<void> {
  const isSure = await XDialog.showAlert({
    page,
    title: '确认取消约单',
    message: '取消后系统会按当前规则返还冻结金额，本次取消可能计入当天取消次数。',
    confirmText: '继续取消',
    cancelText: '再想想',
    showCloseButton: false,
  })
  // The sheet opens after a yes and not otherwise. A refusal leaves a falsy value here and a
  // closed sheet leaves undefined, so the one check below covers both.
  const reason = isSure && (await showInviteOrderCancelReasonSheet(page))
  if (reason) await logic.cancelOrder(reason)
}
