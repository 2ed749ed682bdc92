import { definePage } from '../../../lib_base/routers/page_entry'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { IncomeWalletLogic } from '../../../logic/wallet/income_wallet_logic'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { BarEntryButton } from '../../common/buttons/bar_entry_button'
import { CommonEasyRefresh } from '../../common/list/common_easy_refresh'
import frame from '../records/record_page.module.css'
import css from './income_wallet_page.module.css'

interface Props {
  readonly logic: IncomeWalletLogic
}

export const incomeWalletPage = definePage({
  create: () => new IncomeWalletLogic(),
  view: ({ logic }) => (
    <main class={frame.page} data-key="income_wallet_page">
      <CommonAppBar
        title="收入"
        actions={
          <BarEntryButton
            text="收支记录"
            dataKey="income_wallet_record_entry"
            onTap={() => void logic.tapRecordEntry()}
          />
        }
      />
      <div class={frame.body}>
        {getPageStateView(
          logic,
          () => (
            <CommonEasyRefresh
              controller={logic.refreshController}
              onRefresh={logic.refreshPage}
              dataKey="income_wallet_easy_refresh"
              scrollKey="income_wallet_scroll_view"
            >
              <IncomeHeroCard logic={logic} />
            </CommonEasyRefresh>
          ),
          { errorActionLabel: '重新加载', errorOnPressed: () => void logic.loadInitial() },
        )}
      </div>
    </main>
  ),
})

function IncomeHeroCard({ logic }: Props) {
  const { availableIncomeAmount, withdrawingIncomeAmount, totalIncomeAmount } = logic.pageInfo
  return (
    <section class={css.card} data-key="income_wallet_available_card">
      <div class={css.available}>
        <span>可提现：</span>
        <b data-key="income_wallet_available_amount">{availableIncomeAmount}</b>
      </div>
      <button
        type="button"
        class={css.withdraw}
        data-ink=""
        data-key="income_wallet_withdraw_button"
        onClick={() => void logic.tapWithdraw()}
      >
        提现
      </button>
      <footer class={css.footer}>
        <p data-key="income_wallet_withdrawing_card">
          提现中：<b>{withdrawingIncomeAmount}</b>
        </p>
        <p data-key="income_wallet_total_card">
          累计总收入：<b>{totalIncomeAmount}</b>
        </p>
      </footer>
    </section>
  )
}
