import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { digitsOf } from '../../../lib_base/util/characters'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import { WithdrawLogic } from '../../../logic/wallet/withdraw_logic'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { BarEntryButton } from '../../common/buttons/bar_entry_button'
import { SelectionMark } from '../selection_mark'
import { WithdrawAccountSection } from './withdraw_account_section'
import css from './withdraw_page.module.css'

export const withdrawPage = definePage({
  create: (route) => new WithdrawLogic(route),
  view: ({ logic, route }) => <WithdrawPage logic={logic} route={route} />,
})

interface Props {
  readonly logic: WithdrawLogic
  readonly route: Route
}

const WithdrawPage = ({ logic, route }: Props) => (
  <main class={css.page} data-key="withdraw_page">
    <CommonAppBar
      title="提现"
      actions={
        <BarEntryButton
          text="提现记录"
          dataKey="withdraw_record_entry"
          onTap={() => void logic.tapRecordEntry()}
        />
      }
    />
    {getPageStateView(
      logic,
      () => (
        <WithdrawContent logic={logic} route={route} />
      ),
      {
        errorActionLabel: '重新加载',
        errorOnPressed: () => void logic.loadInitial(),
      },
    )}
  </main>
)

const WithdrawContent = ({ logic, route }: Props) => (
  <>
    <div class={css.content} data-key="withdraw_scroll_view">
      <p class={css.summary} data-key="withdraw_summary_card">
        可提现金额：
        <b data-key="withdraw_available_amount">{logic.availableIncomeLabel}</b>
        <small>{logic.remainingLimitLabel}</small>
      </p>
      <div class={css.amount} data-key="withdraw_amount_card">
        <XTextField
          controller={logic.amount}
          class={css.field}
          inputMode="numeric"
          filter={digitsOf}
          maxLength={9}
          placeholder="请点这里输入提现金额"
          enterKeyHint="done"
          dataKey="withdraw_amount_input"
        />
      </div>
      <p class={css.notice} data-key="withdraw_notice_banner">
        ※ 特别注意：实际到账金额以三方平台按照劳务规则扣除税费后为准。
      </p>
      <WithdrawAccountSection logic={logic} page={route} />
      {logic.noticeLines.length > 0 && (
        <section class={css.rules} data-key="withdraw_rule_card">
          {logic.noticeLines.map((line, at) => (
            <p key={line}>{`${at + 1}. ${line}`}</p>
          ))}
        </section>
      )}
    </div>
    <WithdrawBottomBar logic={logic} />
  </>
)

const WithdrawBottomBar = ({ logic }: Pick<Props, 'logic'>) => (
  <footer class={css.bottom} data-key="withdraw_bottom_bar">
    <p class={css.agreement} data-key="withdraw_agreement_row">
      <button
        type="button"
        class={css.tick}
        aria-label="同意用户提现规则"
        aria-pressed={logic.agreementAccepted}
        data-key="withdraw_agreement_toggle"
        onClick={() => logic.toggleAgreementAccepted()}
      >
        <SelectionMark isSelected={logic.agreementAccepted} />
      </button>
      我已阅读并同意
      <button
        type="button"
        class={css.link}
        data-key="withdraw_agreement_link"
        onClick={() => void logic.openAgreement()}
      >
        《用户提现规则》
      </button>
    </p>
    <XButton
      variant="primaryGradient"
      width="100%"
      text={logic.submitting ? '提交中...' : '提交提现申请'}
      disabled={!logic.canSubmit}
      dataKey="withdraw_submit_button"
      onPressed={() => void logic.submitWithdraw()}
    />
  </footer>
)
