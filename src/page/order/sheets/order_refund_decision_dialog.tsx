import type { Route } from '../../../lib_base/routers/route'
import { XAlertDialog } from '../../../lib_base/widgets/dialog/x_alert_dialog'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { OrderTipIcon } from './order_tip_icon'

interface OrderDecision {
  readonly title: string
  readonly message: string
  /** What the button that goes on says. */
  readonly proceedText: string
  /** Makes the button stand out that doesn't go on. */
  readonly isDiscouraged?: boolean
  readonly keyPrefix: string
  /** The page that asks; the top one when left out. */
  readonly page?: Route
}

/** Asks the user to think again. True only when they go on. */
export async function showOrderRefundDecisionDialog(decision: OrderDecision): Promise<boolean> {
  const { title, message, proceedText, isDiscouraged = false, keyPrefix, page } = decision
  const answers = [
    { text: '我再想想', isSure: false },
    { text: proceedText, isSure: true },
  ]
  const isSure = await XDialog.showCustom<boolean>({
    page,
    builder: (route) => (
      <XAlertDialog
        {...{ title, message }}
        headerIcon={<OrderTipIcon />}
        width={335}
        barrierDismissible
        showCloseButton
        onClose={() => route.close(false)}
        actions={(isDiscouraged ? answers.toReversed() : answers).map(({ text, isSure }, at) => ({
          text,
          variant: at === 0 ? 'dialogSecondary' : 'dialogPrimary',
          dataKey: `${keyPrefix}_${at === 0 ? 'left' : 'right'}_button`,
          onPressed: () => route.close(isSure),
        }))}
      />
    ),
  })
  return isSure === true
}

/** Asks before somebody applies for a refund. A companion is warned. */
export const confirmRefundApply = (isCompanion: boolean, page?: Route): Promise<boolean> =>
  showOrderRefundDecisionDialog({
    title: '确定要发起退款申请吗？',
    message: isCompanion
      ? '申请退款前请确保您已经跟用户沟通过，或者拥有用户违规证据。无故取消订单被举报后，可能导致您的技能被下架。'
      : '发起退款申请后，需要填写申请退款理由，陪玩师同意后才可以取消订单，如出现意见不一致，可联系客服~',
    proceedText: isCompanion ? '继续申请退款' : '申请退款',
    isDiscouraged: isCompanion,
    keyPrefix: 'order_refund_apply_confirm_dialog',
    page,
  })
