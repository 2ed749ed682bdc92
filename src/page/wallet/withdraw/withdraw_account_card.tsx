import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import {
  type WithdrawAccountItem,
  type WithdrawAccountType,
  withdrawAccountLabels,
} from '../../../model/wallet/withdraw_models'
import { binPath, LineIcon } from '../../common/icons/line_icon'
import { SelectionMark } from '../selection_mark'
import css from './withdraw_account_card.module.css'

const bankCardPath =
  'M5.5 5h13A2.5 2.5 0 0 1 21 7.500v9a2.5 2.5 0 0 1-2.5 2.500h-13A2.5 2.5 0 0 1 3 16.500v-9A2.5 2.5 0 0 1 5.5 5ZM3 9.500h18M6.5 15h4'

interface WithdrawAccountCardProps {
  readonly account: WithdrawAccountItem
  readonly isHighlighted: boolean
  readonly isBusy: boolean
  readonly onSelect: () => void
  readonly onSetDefault: () => void
  readonly onDelete: () => void
  readonly onAct: () => void
}

export function WithdrawAccountCard(props: WithdrawAccountCardProps) {
  const { account, isHighlighted, isBusy } = props
  const { id, type, accountNo, realName = '', isActive } = account
  const label = [withdrawAccountLabels[type], accountNo, realName].filter((part) => part !== '').join('  ')
  return (
    <div class={css.card} data-highlighted={isHighlighted || undefined}>
      <div class={css.row}>
        <button
          type="button"
          class={css.account}
          disabled={!isActive}
          aria-pressed={isHighlighted}
          data-key={`withdraw_account_card_${id}`}
          onClick={() => props.onSelect()}
        >
          <AccountIcon type={type} />
          <span>{label}</span>
          {isHighlighted && <SelectionMark isSelected />}
        </button>
        <button
          type="button"
          class={css.delete}
          disabled={isBusy}
          aria-label="删除账户"
          data-key={`withdraw_account_delete_${id}`}
          onClick={() => props.onDelete()}
        >
          <LineIcon path={binPath} size={18} />
        </button>
      </div>
      <AccountState {...props} />
    </div>
  )
}

function AccountState({ account, isBusy, onSetDefault, onAct }: WithdrawAccountCardProps) {
  const { id, isActive, isDefault, actionType, buttonText, resolvedStatusText } = account
  return (
    <div class={css.row}>
      {isDefault ? (
        <span class={css.default} data-key={`withdraw_account_default_badge_${id}`}>
          默认到账账户
        </span>
      ) : (
        <span class={css.status} data-active={isActive} data-key={`withdraw_account_status_${id}`}>
          {resolvedStatusText}
        </span>
      )}
      {isActive && !isDefault && (
        <button
          type="button"
          class={css.chip}
          disabled={isBusy}
          data-key={`withdraw_account_set_default_${id}`}
          onClick={() => onSetDefault()}
        >
          {isBusy ? '设置中...' : '设为默认'}
        </button>
      )}
      {actionType !== 'none' && (
        <button
          type="button"
          class={css.chip}
          disabled={isBusy}
          data-key={`withdraw_account_action_${id}`}
          onClick={() => onAct()}
        >
          {isBusy ? '处理中...' : (buttonText ?? '处理')}
        </button>
      )}
    </div>
  )
}

const AccountIcon = ({ type }: { readonly type: WithdrawAccountType }) =>
  type === 'bank' ? (
    <LineIcon path={bankCardPath} size={22} />
  ) : (
    <LoadAssetImage url={`assets/wallet/${type}_pay_icon.png`} width={22} height={22} />
  )
