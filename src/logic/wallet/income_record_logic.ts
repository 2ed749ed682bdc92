import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { PagedList, pageAfter } from '../../lib_base/controller/paged_list'
import { reactive } from '../../lib_base/controller/reactive'
import { type IncomeRecordPageReq, recentMonths } from '../../model/wallet/income_record_models'
import { type IncomeRecordFilter, IncomeRecordRouteArgs } from '../../model/wallet/income_record_route_args'
import { WalletRecordApiService } from '../../service/wallet/wallet_record_api_service'
import { AppWithdrawApiService } from '../../service/wallet/withdraw_api_service'

/** A companion's income and withdrawals, of all times or of one month. Each list is loaded when it is first looked at. */
export class IncomeRecordLogic extends BaseLogic {
  @reactive accessor selectedFilter: IncomeRecordFilter
  /** Such as "2024-03"; undefined for all times. */
  @reactive accessor selectedMonthKey: string | undefined
  readonly monthOptions: readonly string[]
  readonly #records = new WalletRecordApiService(this.api)
  readonly #withdrawals = new AppWithdrawApiService(this.api)

  readonly lists = {
    all: this.#incomeList('all'),
    income: this.#incomeList('income'),
    withdraw: new PagedList(
      this,
      async (page = 1) => {
        const answer = await this.#withdrawals.fetchWithdrawRecords({ page, monthKey: this.selectedMonthKey })
        return { items: answer.list, next: answer.noMore ? undefined : answer.page + 1 }
      },
      { idOf: (record) => record.id || record, name: '提现记录', fallback: '提现记录加载失败' },
    ),
  }

  constructor(args: unknown, options: BaseLogicOptions = {}) {
    super({ viewState: 'idle', ...options })
    this.selectedFilter = IncomeRecordRouteArgs.tryParse(args).initialFilter
    this.monthOptions = recentMonths(new Date(this.clock.now()))
  }

  protected override onInit(): void {
    this.selectFilter(this.selectedFilter)
  }

  selectFilter(filter: IncomeRecordFilter): void {
    this.selectedFilter = filter
    void this.lists[filter].loadIfNeeded()
  }

  selectMonth(monthKey: string | undefined): void {
    if (monthKey === this.selectedMonthKey) return
    this.selectedMonthKey = monthKey
    for (const list of Object.values(this.lists)) list.clear()
    void this.lists[this.selectedFilter].load()
  }

  #incomeList(filter: IncomeRecordPageReq['filter']) {
    return new PagedList(
      this,
      async (page = 1, held) => {
        const monthKey = this.selectedMonthKey
        const answer = await this.#records.fetchIncomeRecords({ filter, page, monthKey })
        return { items: answer.list, next: pageAfter(answer, held + answer.list.length) }
      },
      {
        idOf: (record) => record.id || record,
        name: '收入记录',
        about: () => `filter=${filter} month=${this.selectedMonthKey ?? ''}`,
        fallback: { first: '收支记录加载失败', refresh: '收支记录刷新失败', more: '更多记录加载失败' },
      },
    )
  }
}
