import { AppApiConfig } from '../../config/app_api_config'
import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { TextController } from '../../lib_base/controller/text_controller'
import { errorDetails } from '../../lib_base/log/error_details'
import { logger } from '../../lib_base/log/x_log'
import { LostAnswer } from '../../lib_base/net/api_result'
import { briefly } from '../../lib_base/net/send_or_find'
import { openPage } from '../../lib_base/routers/open_page'
import { openWebPage } from '../../lib_base/routers/open_web_page'
import type { Route } from '../../lib_base/routers/route'
import { Attempts } from '../../lib_base/util/attempts'
import { readOptionalReal, readOptionalWhole } from '../../lib_base/util/record_reader'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { UserManager } from '../../manager/user/user_manager'
import type { WithdrawAccountItem, WithdrawPageResp } from '../../model/wallet/withdraw_models'
import { AppWithdrawApiService } from '../../service/wallet/withdraw_api_service'
import { WithdrawAccounts } from './withdraw_accounts'
import { withdrawNoticeLines } from './withdraw_notice_lines'

export interface WithdrawLogicOptions extends BaseLogicOptions {
  readonly users?: Pick<UserManager, 'user'>
}

/** How much income goes to which of the user's accounts. */
export class WithdrawLogic extends BaseLogic {
  /** Whole yuan, as typed. */
  readonly amount = new TextController()
  readonly accounts: WithdrawAccounts
  @reactive accessor pageInfo: WithdrawPageResp | undefined
  @reactive accessor agreementAccepted = false
  @reactive accessor submitting = false
  @reactive accessor selectedAccountId: string | undefined
  readonly #route: Route
  readonly #users: Pick<UserManager, 'user'>
  readonly #service = new AppWithdrawApiService(this.api)
  readonly #loads = new SingleFlight<void>()
  readonly #looks = new Attempts(this)

  constructor(route: Route, options: WithdrawLogicOptions = {}) {
    super(options)
    this.#route = route
    this.#users = options.users ?? registry.find(UserManager)
    this.accounts = new WithdrawAccounts(this, this.#service)
  }

  protected override onInit(): void {
    void this.loadInitial()
  }

  get parsedAmount(): number | undefined {
    return readOptionalWhole(this.amount.text)
  }

  get selectedAccount(): WithdrawAccountItem | undefined {
    return this.pageInfo?.findAccount(this.selectedAccountId)
  }

  get canSubmit(): boolean {
    const isReady = !this.submitting && this.agreementAccepted && this.selectedAccount?.isActive === true
    return isReady && (this.parsedAmount ?? 0) >= 1
  }

  get initialMobile(): string {
    return this.pageInfo?.identitySnapshot?.mobile ?? this.#users.user.mobile.trim()
  }

  get availableIncomeLabel(): string {
    return `¥${this.pageInfo?.availableIncomeAmount ?? '0'}`
  }

  get remainingLimitLabel(): string {
    const left = readOptionalReal(this.pageInfo?.remainingMonthlyWithdrawalAmount) ?? 1
    return left <= 0 ? '本月提现额度已达上限' : '本月提现尚未到达限额'
  }

  get noticeLines(): readonly string[] {
    return withdrawNoticeLines(this.pageInfo?.withdrawNotice ?? '')
  }

  // Loading

  loadInitial = (): Promise<void> =>
    this.#loads.run(async () => {
      this.setBusy()
      try {
        this.#show(await this.#service.fetchWithdrawPageInfo())
        this.setIdle()
      } catch (error) {
        logger.error('提现页初始加载失败', { error })
        this.setFailed(error, '提现页加载失败')
      }
    })

  /** After something was done, which holds whether this succeeds or not. */
  async reload(preferredAccountId?: string): Promise<void> {
    const look = this.#looks.begin()
    const load = async () => {
      const page = await this.#service.fetchWithdrawPageInfo()
      // One that nobody waited for any more may not know of what was done since.
      if (look.isCurrent) this.#show(page, preferredAccountId)
    }
    try {
      await briefly(load(), this.clock)
    } catch (error) {
      logger.warning(`提现页刷新失败: ${errorDetails(error)}`)
    }
  }

  #show(page: WithdrawPageResp, preferredAccountId?: string): void {
    this.pageInfo = page
    // Nothing can be paid to one that is still under review.
    const preferred = page.findAccount(preferredAccountId)
    const account = preferred?.isActive ? preferred : page.findAccount(this.selectedAccountId)
    this.selectedAccountId = account?.id ?? page.defaultAccountId
  }

  // Withdrawing

  selectAccount(id: string): void {
    if (id !== this.accounts.busyAccountId) this.selectedAccountId = id
  }

  toggleAgreementAccepted(): void {
    this.agreementAccepted = !this.agreementAccepted
  }

  async submitWithdraw(): Promise<void> {
    if (this.submitting) return
    const { selectedAccount, parsedAmount } = this
    const fault = this.#fault
    if (fault || !selectedAccount || !parsedAmount) return AppToast.show(fault ?? '')
    this.submitting = true
    try {
      await this.#service.submitWithdraw(parsedAmount, selectedAccount.id)
    } catch (error) {
      await this.reload()
      // Only one withdrawal a day is possible: so the page tells whether one without an answer is done.
      if (!(error instanceof LostAnswer && this.pageInfo?.hasWithdrawToday)) {
        logger.error('提现申请提交失败', { error })
        if (this.isAlive) this.toastError(error, '提现申请提交失败')
        return
      }
    } finally {
      this.submitting = false
    }
    if (!this.isAlive) return
    this.amount.text = ''
    this.agreementAccepted = false
    AppToast.show('提现申请已提交')
    this.#route.close(true)
    // A page that is the only one can't close, and stays.
    if (this.isAlive) await this.reload()
  }

  /** Why nothing can be withdrawn like this. */
  get #fault(): string | undefined {
    const { selectedAccount: account, parsedAmount: amount = 0, pageInfo: page } = this
    if (!page || !account) return '请先选择提现账户'
    if (!account.isActive) return '当前账户暂不可用于提现'
    if (!this.agreementAccepted) return '请先阅读并同意用户提现规则'
    if (page.hasWithdrawToday) return '每天仅限提现一次'
    if (amount <= 0) return '请输入提现金额'
    const { availableIncomeAmount, minWithdrawalAmount, remainingMonthlyWithdrawalAmount } = page
    if ((readOptionalReal(availableIncomeAmount) ?? amount) < amount) return '提现金额不能超过可提现金额'
    if ((readOptionalReal(minWithdrawalAmount) ?? amount) > amount) {
      return `提现金额不能低于${minWithdrawalAmount}元`
    }
    if ((readOptionalReal(remainingMonthlyWithdrawalAmount) ?? amount) < amount) return '本月提现额度不足'
    return undefined
  }

  // Other pages

  openAgreement = (): Promise<void> => openWebPage(AppApiConfig.payAgreementUrl, '用户提现规则')

  tapRecordEntry = async (): Promise<void> => {
    await openPage('/wallet/income/records', { initialFilter: 'withdraw' })
  }
}
