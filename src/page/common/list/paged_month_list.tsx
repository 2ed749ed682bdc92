import { useMemo, useRef } from 'preact/hooks'
import type { PagedList } from '../../../lib_base/controller/paged_list'
import { groupByMonth } from '../../../lib_base/util/months'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { CommonEasyRefresh } from './common_easy_refresh'
import { MonthList, type MonthListProps, type MonthRecord } from './month_list'

type DatedRecord = MonthRecord & { readonly monthKey: string }

interface PagedMonthListProps<Item extends DatedRecord>
  extends Omit<MonthListProps<Item>, 'groups' | 'scroller'> {
  readonly list: PagedList<Item>
  readonly emptyMessage: string
  /** Whether it can be pulled down. */
  readonly canRefresh?: boolean
  readonly dataKey: string
}

/** Records by month that come page by page, or what there is to say instead. */
export function PagedMonthList<Item extends DatedRecord>(props: PagedMonthListProps<Item>) {
  const { list, canRefresh, dataKey } = props
  const scroller = useRef<HTMLElement | null>(null)
  const groups = useMemo(() => groupByMonth(list.items), [list.items])
  const reload = () => void list.load()
  return getPageStateView(
    list,
    () => (
      <CommonEasyRefresh
        controller={list.refreshController}
        onRefresh={canRefresh ? list.refresh : undefined}
        onLoad={list.loadMore}
        scrollerRef={(element) => {
          scroller.current = element
        }}
        dataKey={dataKey}
      >
        <MonthList
          groups={groups}
          itemHeight={props.itemHeight}
          scroller={() => scroller.current}
          keyPrefix={props.keyPrefix}
          render={props.render}
        />
      </CommonEasyRefresh>
    ),
    {
      emptyMessage: props.emptyMessage,
      emptyOnPressed: reload,
      errorActionLabel: '重新加载',
      errorOnPressed: reload,
    },
  )
}
