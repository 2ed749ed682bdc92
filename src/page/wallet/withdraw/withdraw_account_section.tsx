import type { Route } from '../../../lib_base/routers/route'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { WithdrawLogic } from '../../../logic/wallet/withdraw_logic'
import type { WithdrawAccountItem } from '../../../model/wallet/withdraw_models'
import { LineIcon } from '../../common/icons/line_icon'
import { WithdrawAccountCard } from './withdraw_account_card'
import css from './withdraw_account_section.module.css'
import { showWithdrawAccountSheet } from './withdraw_account_sheet'

interface Props {
  readonly logic: WithdrawLogic
  readonly page: Route
}

/** Where the money may go. */
export function WithdrawAccountSection({ logic, page }: Props) {
  const { pageInfo, accounts, selectedAccountId } = logic
  const list = pageInfo?.withdrawAccounts ?? []
  const canChoose = list.filter(({ isActive }) => isActive).length > 1
  const confirmDeletion = async ({ id }: WithdrawAccountItem) => {
    const isConfirmed = await XDialog.showAlert({
      title: '确认删除提现账户',
      message: '删除后当前账户将无法继续用于提现，若仍需提现可重新添加。',
      confirmText: '确认删除',
      cancelText: '取消',
      showCloseButton: false,
      page,
    })
    if (isConfirmed && page.isOpen) await accounts.delete(id)
  }
  const act = (account: WithdrawAccountItem): unknown => {
    const actions = {
      none: () => logic.selectAccount(account.id),
      continueSign: () => accounts.continueSign(account),
      verifyStatus: () => accounts.refreshStatus(account.id),
      delete: () => confirmDeletion(account),
    }
    return actions[account.actionType]()
  }
  return (
    <section data-key="withdraw_account_section">
      <h2 class={css.title}>
        提现账户<small>※ 提现账户必须为本人账户</small>
      </h2>
      <div class={css.list}>
        {list.map((account) => (
          <WithdrawAccountCard
            key={account.id}
            account={account}
            isHighlighted={canChoose && account.id === selectedAccountId}
            isBusy={account.id === accounts.busyAccountId}
            onSelect={() => logic.selectAccount(account.id)}
            onSetDefault={() => void accounts.setDefault(account.id)}
            onDelete={() => void confirmDeletion(account)}
            onAct={() => void act(account)}
          />
        ))}
        <AddAccountCard logic={logic} page={page} />
      </div>
    </section>
  )
}

function AddAccountCard({ logic, page }: Props) {
  const { canAddWithdrawAccount = true, addWithdrawAccountDisabledReason: reason } = logic.pageInfo ?? {}
  return (
    <>
      <button
        type="button"
        class={css.add}
        disabled={!canAddWithdrawAccount}
        data-ink=""
        data-key="withdraw_add_account_button"
        onClick={() => void showWithdrawAccountSheet(logic, page)}
      >
        <LineIcon path="M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18ZM12 8v8M8 12h8" size={20} />
        添加账户
      </button>
      {!canAddWithdrawAccount && reason && (
        <p class={css.reason} data-key="withdraw_add_account_disabled_reason">
          {reason}
        </p>
      )}
    </>
  )
}
