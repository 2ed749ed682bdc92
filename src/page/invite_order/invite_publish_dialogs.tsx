/*
 * Takes the confirm page's button from the tap to its outcome. With enough balance the order is
 * published, a dialog tells how long there is to choose a companion, and the detail page takes the
 * confirm page's place. Otherwise a dialog shows what is missing and offers a recharge.
 */
import { openPageInstead } from '../../lib_base/routers/open_page'
import type { Route } from '../../lib_base/routers/route'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import { XDialogGradientIcon } from '../../lib_base/widgets/dialog/x_dialog_gradient_icon'
import type { InviteOrderConfirmLogic } from '../../logic/invite_order/invite_order_confirm_logic'
import type { InviteOrderCreateResp } from '../../model/invite_order/invite_order_publish_models'
import { formatInviteCountdownClock } from '../../model/invite_order/invite_order_texts'
import { readCachedServerNowUtc, serverTime } from '../../service/system/server_time'
import { useSecondsLeft } from '../common/countdown/use_seconds_left'
import { LineIcon } from '../common/icons/line_icon'
import css from './invite_publish_dialogs.module.css'

export async function publishOrRecharge(logic: InviteOrderConfirmLogic, route: Route): Promise<void> {
  // Keeps a second tap from publishing twice while the first request is still running.
  if (logic.isWaiting) return
  // The recharge branch ends with the recharge: nothing here publishes afterwards, so the order
  // needs another tap on the button.
  if (logic.preview.balanceEnough) await publish(logic, route)
  else if (await askToRecharge(logic, route)) await logic.recharge()
}

async function publish(logic: InviteOrderConfirmLogic, route: Route): Promise<void> {
  const order = await logic.publish()
  // Ends here when no order came back, or when the page was closed during the wait and there is no
  // place left for the detail page to take.
  if (!order || !route.isOpen) return
  // Over a call, or whatever else has come meanwhile, the dialog would be in the way.
  const wantsToSeeIt = !route.isOnTop || (await tellOfTheTime(logic, order, route))
  // True at once when something covers the page, otherwise the dialog's answer. If that answer is
  // falsy, the confirm page stays where it is.
  if (wantsToSeeIt) await openPageInstead('/invite-order/detail', { inviteOrderId: order.orderId }, route)
}

/**
 * The countdown runs to the order's own `expireAt` when that can be read as a time. Otherwise the
 * deadline is reckoned from the preview: a limit of 300 seconds gives the present moment plus
 * 300,999 ms. The message depends on whether running out of time bars the player from another
 * order that day.
 */
const tellOfTheTime = (
  { args, preview }: InviteOrderConfirmLogic,
  { expireAt }: InviteOrderCreateResp,
  page: Route,
) =>
  XDialog.showAlert({
    page,
    title: '温馨提示',
    message: args.ruleConfig.sameDayForbidden
      ? '请在倒计时结束前完成选人，超时后当日将无法再次发约单。'
      : '请在倒计时结束前完成选人，超时未选人后钻石自动退回，可重新发起约单。',
    headerIcon: (
      <XDialogGradientIcon
        icon={<LineIcon path="M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18ZM12 7v5.5l3.5 2" size={14} />}
      />
    ),
    content: <Countdown deadline={serverTime(expireAt) ?? deadlineIn(preview.selectTimeoutSeconds)} />,
    confirmText: '好的，我知道了',
    showCloseButton: false,
  })

/** Almost a second more, so that the first second is shown whole, too. */
const deadlineIn = (seconds: number): number =>
  (readCachedServerNowUtc() ?? Date.now()) + seconds * 1000 + 999

/** Runs to the same moment as the clock that the companions see. */
function Countdown({ deadline }: { readonly deadline: number }) {
  // Relies on the clock text having its two parts on either side of a colon: "04:59" gives "04"
  // and "59", each drawn in a box of its own.
  const [minutes, rest] = formatInviteCountdownClock(useSecondsLeft(deadline)).split(':')
  return (
    <div class={css.countdown}>
      <div class={css.clock} role="timer" data-key="invite_order_publish_success_countdown">
        <b>{minutes}</b>:<b>{rest}</b>
      </div>
      请在倒计时结束前完成选择，超时后系统会自动关闭本次约单。
    </div>
  )
}

/**
 * Only asks and shows the three figures; the caller starts the recharge if the answer is yes.
 */
const askToRecharge = ({ preview, balance, missingDiamonds }: InviteOrderConfirmLogic, page: Route) =>
  XDialog.showAlert({
    page,
    title: '余额不足，无法发单',
    message: '您的钻石余额不足以冻结本次约单金额，充值后即可继续发布当前约单。',
    headerIcon: <XDialogGradientIcon />,
    content: (
      <dl class={css.figures}>
        <dt>本次需冻结</dt>
        <dd>{preview.totalDiamondAmount}钻</dd>
        <dt>当前余额</dt>
        <dd>{balance}钻</dd>
        <dt>还差</dt>
        <dd class={css.missing}>{missingDiamonds}钻</dd>
      </dl>
    ),
    cancelText: '取消',
    confirmText: '立即充值',
    showCloseButton: false,
  })
