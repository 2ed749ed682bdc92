import { useState } from 'preact/hooks'
import { definePage } from '../../../lib_base/routers/page_entry'
import { Tab, Tabs } from '../../../lib_base/widgets/basic/choices'
import { PageScroll } from '../../../lib_base/widgets/pager/page_scroll'
import { SnapPager } from '../../../lib_base/widgets/pager/snap_pager'
import { IncomeRecordLogic } from '../../../logic/wallet/income_record_logic'
import type { IncomeRecordItem } from '../../../model/wallet/income_record_models'
import { IncomeRecordFilter } from '../../../model/wallet/income_record_route_args'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { LineIcon } from '../../common/icons/line_icon'
import { PagedMonthList } from '../../common/list/paged_month_list'
import { showIncomeRecordMonthSheet } from './income_record_month_sheet'
import css from './income_record_page.module.css'
import { MoneyBadge, MoneyRecordRow } from './money_record_row'
import frame from './record_page.module.css'
import { WithdrawRecordCard } from './withdraw_record_card'

interface Props {
  readonly logic: IncomeRecordLogic
}

export const incomeRecordPage = definePage<IncomeRecordLogic>({
  create: (route) => new IncomeRecordLogic(route.args),
  view: IncomeRecordPage,
})

/** The same page, starting with the withdrawals. */
export const withdrawRecordPage = definePage<IncomeRecordLogic>({
  create: () => new IncomeRecordLogic({ initialFilter: 'withdraw' }),
  view: IncomeRecordPage,
})

const filters: readonly IncomeRecordFilter[] = ['all', 'income', 'withdraw']
const labels: Readonly<Record<IncomeRecordFilter, string>> = { all: '全部', income: '收入', withdraw: '提现' }

function IncomeRecordPage({ logic }: Props) {
  const [pages] = useState(
    () =>
      new PageScroll(filters.indexOf(logic.selectedFilter), {
        onTurn: (index) => logic.selectFilter(filters[index] ?? 'all'),
      }),
  )
  return (
    <main class={frame.page} data-key="income_record_page">
      <CommonAppBar title="收支记录" />
      <div class={css.toolbar} data-key="income_record_toolbar">
        <Tabs class={css.filters}>
          {filters.map((filter, index) => (
            <Tab
              key={filter}
              class={css.filter}
              data-ink=""
              isSelected={filter === logic.selectedFilter}
              data-key={`income_record_filter_${IncomeRecordFilter[filter]}`}
              onClick={() => {
                if (filter !== logic.selectedFilter) logic.selectFilter(filter)
                pages.goTo(index, 220)
              }}
            >
              {labels[filter]}
            </Tab>
          ))}
        </Tabs>
        <button
          type="button"
          class={css.month}
          data-ink=""
          data-key="income_record_month_button"
          onClick={async () => logic.selectMonth(await showIncomeRecordMonthSheet(logic))}
        >
          <LineIcon path="M4 6.5h16V20H4zM4 10.5h16M8 4v4M16 4v4" size={16} />
          {logic.selectedMonthKey ?? '全部时间'}
        </button>
      </div>
      <SnapPager scroll={pages} class={css.panes} dataKey="income_record_page_view">
        <IncomePane logic={logic} filter="all" />
        <IncomePane logic={logic} filter="income" />
        <section class={css.pane}>
          <PagedMonthList
            list={logic.lists.withdraw}
            emptyMessage="暂无提现记录"
            canRefresh
            dataKey="income_record_easy_refresh_withdraw"
            keyPrefix="withdraw_record"
            itemHeight={150}
            render={(record) => <WithdrawRecordCard record={record} />}
          />
        </section>
      </SnapPager>
    </main>
  )
}

const IncomePane = ({ logic, filter }: Props & { readonly filter: 'all' | 'income' }) => (
  <section class={css.pane}>
    <PagedMonthList
      list={logic.lists[filter]}
      emptyMessage="暂无收支记录"
      canRefresh
      dataKey={`income_record_easy_refresh_${filter}`}
      keyPrefix="income_record"
      itemHeight={77}
      render={(record) => <IncomeRecordTile record={record} />}
    />
  </section>
)

const IncomeRecordTile = ({ record }: { readonly record: IncomeRecordItem }) => (
  <MoneyRecordRow
    dataKey={`income_record_item_${record.id}`}
    icon={<MoneyBadge isGreen={record.isIncome} />}
    title={record.displayTitle}
    time={record.occurredAt}
    amount={record.displayAmount}
    color={record.isIncome ? '#23c562' : '#17181a'}
  />
)
