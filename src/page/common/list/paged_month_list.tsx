import { useMemo } from 'preact/hooks'
import type { PagedList } from '../../../lib_base/controller/paged_list'
import { groupByMonth } from '../../../lib_base/util/months'
import { MonthList, type MonthListProps, type MonthRecord } from './month_list'
import { PagedListView, type PagedListViewProps } from './paged_list_view'

type DatedRecord = MonthRecord & { readonly monthKey: string }

interface PagedMonthListProps<Item extends DatedRecord>
  extends Omit<MonthListProps<Item>, 'groups' | 'scroller'>,
    Omit<PagedListViewProps, 'list'> {
  readonly list: PagedList<Item>
}

/** Records by month that come page by page, or what there is to say instead. */
export function PagedMonthList<Item extends DatedRecord>(props: PagedMonthListProps<Item>) {
  const { itemHeight, keyPrefix, cardKey, render, ...view } = props
  const { list } = view
  const groups = useMemo(() => groupByMonth(list.items), [list.items])
  return (
    <PagedListView {...view}>
      {(scroller) => <MonthList {...{ groups, itemHeight, scroller, keyPrefix, cardKey, render }} />}
    </PagedListView>
  )
}
