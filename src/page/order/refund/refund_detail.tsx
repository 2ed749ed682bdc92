/*
 * Draws a refund: its status, what was asked for and, after a refusal, the answer. The side the
 * viewer is on decides the layout: the applicant finds the refusal inside the status card, the
 * other side in a card of its own at the end. The buttons under the status lead on from there.
 * Approving and refusing both ask first in a dialog, but approving then acts at once, while
 * refusing opens a form.
 */
import type { ComponentChildren } from 'preact'
import type { Route } from '../../../lib_base/routers/route'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import type { OrderRefundDetailLogic } from '../../../logic/order/refund/order_refund_detail_logic'
import { applyTimeText, isRefused, refundStatusOf } from '../../../logic/order/refund/refund_status'
import { UploadedPictures } from '../../common/photos/uploaded_pictures'
import { OrderPill } from '../order_pill'
import { showOrderRefundDecisionDialog } from '../sheets/order_refund_decision_dialog'
import css from './refund_detail.module.css'

interface Props {
  readonly logic: OrderRefundDetailLogic
  readonly route: Route
}

/** Where a refund stands, what was asked for, and what was answered. */
export function RefundDetail({ logic, route }: Props) {
  // Whether the viewer applied for the refund; it picks the status wording, the place of the
  // refusal and the buttons.
  const { detail, refund, isApplicant } = logic
  // Must come before refundStatusOf, which needs a loaded detail.
  if (!detail) return null
  const { title, description } = refundStatusOf(detail, isApplicant)
  // Is false unless the refund was refused, and then neither of the two places below that use it
  // draws anything. Their isApplicant tests are opposites, so the answer never shows twice.
  const answer = isRefused(refund) && (
    <>
      <Line label="拒绝理由：">{refund.rejectReason}</Line>
      {refund.rejectDescription && <Line label="详细说明：">{refund.rejectDescription}</Line>}
      <Evidence urls={refund.rejectEvidenceUrls} keyPrefix="order_refund_detail_reject-image-" />
    </>
  )
  return (
    <div class={css.scroll}>
      <section class={css.card} data-key="order_refund_detail_status_card">
        <header class={css.lead} data-key="order_refund_detail_status_head_section">
          <LoadAssetImage
            url="assets/companion/space/figma_file_badge_icon.webp"
            width={24}
            height={24}
            dataKey="order_refund_detail_status_badge"
          />
          <h2 data-key="order_refund_detail_status_title">{title}</h2>
        </header>
        {logic.countdownText && (
          <p class={css.countdown} data-key="order_refund_detail_countdown">
            {logic.countdownText}
          </p>
        )}
        <p data-key="order_refund_detail_status_description">{description}</p>
        {isApplicant && answer && (
          <div class={css.answer} data-key="order_refund_detail_reject_section">
            {answer}
          </div>
        )}
        <Buttons logic={logic} route={route} />
      </section>
      <section class={css.card} data-key="order_refund_detail_info_card">
        <h2 class={css.heading} data-key="order_refund_detail_info_header">
          退款信息
        </h2>
        <div class={css.lines} data-key="order_refund_detail_info_section">
          <Line label="退款单数：">{refund.quantity}</Line>
          <Line label="退款金额：">{refund.amountDiamond}钻</Line>
          {refund.description && <Line label="详细说明：">{refund.description}</Line>}
          {refund.applyTime && <Line label="申请时间：">{applyTimeText(refund.applyTime)}</Line>}
          <Evidence urls={refund.evidenceUrls} keyPrefix="order_refund_detail_apply-image-" />
        </div>
      </section>
      {!isApplicant && answer && (
        <section class={css.card} data-key="order_refund_detail_reject_card">
          {answer}
        </section>
      )}
    </div>
  )
}

/**
 * Any falsy child reads as 暂无, so an empty reject reason still has text, and so would a number 0.
 * The amount line is an exception: its number and unit arrive together as an array, which is never
 * falsy.
 */
const Line = ({ label, children }: { readonly label: string; readonly children: ComponentChildren }) => (
  <div class={css.line}>
    <span>{label}</span>
    <p>{children || '暂无'}</p>
  </div>
)

/**
 * Without pictures the row stays and says so instead of vanishing. The asked-for and the refusing
 * pictures can be on the page together, so each set needs its own keyPrefix.
 */
const Evidence = ({ urls, keyPrefix }: { readonly urls: readonly string[]; readonly keyPrefix: string }) =>
  urls.length === 0 ? (
    <Line label="上传凭证：">暂无凭证</Line>
  ) : (
    <div class={css.line}>
      <span>上传凭证：</span>
      <UploadedPictures urls={urls} keyPrefix={keyPrefix} />
    </div>
  )

/** What the viewer can do about the refund. */
function Buttons({ logic, route: page }: Props) {
  // Without a detail both flags are undefined, which counts as not allowed.
  const { canApproveRefund, canRejectRefund } = logic.detail?.actions ?? {}
  // Resolves to true only when the user chooses to go on; closing the dialog counts as a no.
  // Naming the page ties the question to this one instead of whichever is on top.
  const ask = (title: string, message: string, proceedText: string) =>
    showOrderRefundDecisionDialog({
      title,
      message,
      proceedText,
      keyPrefix: 'order_refund_detail_dialog',
      page,
    })
  const reject = async () => {
    const message = '拒绝需要提供充分的理由与证据，拒绝后客服将视情况介入处理'
    // Nothing is sent yet. This sets the logic's rejection form going, and the page's own footer
    // button submits it.
    if (await ask('拒绝给对方退款吗？', message, '拒绝退款')) logic.enterRejectForm()
  }
  const approve = async () => {
    const message = '退款后将无法进行修改，确认退款吗？'
    // No form follows here: a yes to this question is the last step before the refund is approved.
    if (await ask('确认给对方退款吗？', message, '确认退款')) await logic.approveRefund()
  }
  if (canApproveRefund || canRejectRefund) {
    return (
      <footer class={css.buttons}>
        <OrderPill
          text="拒绝退款"
          disabled={logic.isActing}
          dataKey="order_refund_detail_reject_button"
          onTap={() => void reject()}
        />
        <OrderPill
          text="确认退款"
          look="filled"
          disabled={logic.isActing}
          dataKey="order_refund_detail_approve_button"
          onTap={() => void approve()}
        />
      </footer>
    )
  }
  // Reached only by viewers with nothing to decide. Of these, just the applicant of a refused
  // refund gets buttons; everybody else gets none.
  if (!logic.isApplicant || !isRefused(logic.refund)) return null
  // An earlier request for support changes only the pill's text; it can still be tapped and calls
  // openRefundSupport again. The chat pill stays usable while another action runs.
  return (
    <footer class={css.buttons} data-key="order_refund_detail_status_actions">
      <OrderPill
        text={logic.refund.supportRequested ? '已申请客服' : '官方客服'}
        disabled={logic.isActing}
        dataKey="order_refund_detail_support_button"
        onTap={() => void logic.openRefundSupport()}
      />
      <OrderPill
        text="联系陪玩师"
        look="filled"
        dataKey="order_refund_detail_chat_button"
        onTap={() => void logic.openPeerChat()}
      />
    </footer>
  )
}
