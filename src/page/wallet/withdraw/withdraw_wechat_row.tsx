import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import type { WithdrawAccountForm } from '../../../logic/wallet/withdraw_account_form'
import { forwardPath, LineIcon } from '../../common/icons/line_icon'
import { SelectionMark } from '../selection_mark'
import css from './withdraw_account_sheet.module.css'

/** Stands in the place of an account number: WeChat itself says whose account it is. */
export function WithdrawWechatRow({ form }: { readonly form: WithdrawAccountForm }) {
  const { authorizing, isLocked, wechatAuthCode } = form
  const isAuthorizing = authorizing.isRunning
  const isDone = wechatAuthCode !== ''
  return (
    <div data-key="withdraw_wechat_authorize_field">
      <button
        type="button"
        class={css.row}
        disabled={isLocked}
        data-key="withdraw_wechat_authorize_button"
        onClick={() => void form.authorizeWechat()}
      >
        微信提现授权：
        <span
          class={css.authorisation}
          data-state={isAuthorizing ? 'busy' : isDone ? 'done' : undefined}
          data-key="withdraw_wechat_authorize_status"
        >
          {isAuthorizing ? '授权中...' : isDone ? '已完成微信授权' : '点击授权微信'}
          {isAuthorizing && <Spinner size={16} />}
          {!isAuthorizing && isDone && <SelectionMark isSelected />}
          {!isAuthorizing && !isDone && <LineIcon path={forwardPath} size={16} />}
        </span>
      </button>
    </div>
  )
}
