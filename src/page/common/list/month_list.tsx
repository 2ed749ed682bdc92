import type { ComponentChild } from 'preact'
import { useMemo } from 'preact/hooks'
import { VirtualMasonry } from '../../../lib_base/widgets/list/virtual_masonry'
import css from './month_list.module.css'

export interface MonthRecord {
  /** Unique in its month. */
  readonly id: string
}

export interface MonthListProps<Item extends MonthRecord> {
  readonly groups: readonly { readonly monthKey: string; readonly records: readonly Item[] }[]
  readonly itemHeight: number
  readonly scroller: () => HTMLElement | null
  /** A record is drawn once. What changes in it must be reactive. */
  readonly render: (record: Item) => ComponentChild
  /** Such as "gift_record": the titles are then found as "gift_record_month_2024-03". */
  readonly keyPrefix: string
  /** Such as "gift_record_group_card": each row that lies on the card of a month is then found by it and the month. */
  readonly cardKey?: string
}

/** Records by month, each month a card with its name above. Only what is near the screen exists. */
export function MonthList<Item extends MonthRecord>(props: MonthListProps<Item>) {
  const { groups, itemHeight, scroller, render, keyPrefix, cardKey } = props
  const rows = useMemo(
    () =>
      groups.flatMap(({ monthKey, records }) => [
        { id: monthKey, monthKey, record: undefined, isFirst: false, isLast: false },
        ...records.map((record, at) => ({
          id: `${monthKey} ${record.id || at}`,
          monthKey,
          record,
          isFirst: at === 0,
          isLast: at === records.length - 1,
        })),
      ]),
    [groups],
  )
  return (
    <div class={css.list} data-key={`${keyPrefix}_list`}>
      <VirtualMasonry
        items={rows}
        columns={1}
        rowGap={0}
        columnGap={0}
        scroller={scroller}
        estimateHeight={({ record, isLast }) => (record ? itemHeight + (isLast ? 20 : 0) : 32)}
        render={({ monthKey, record, isFirst, isLast }) =>
          record ? (
            <div
              class={css.item}
              data-first={isFirst || undefined}
              data-last={isLast || undefined}
              data-key={cardKey && `${cardKey}_${monthKey}`}
            >
              {render(record)}
            </div>
          ) : (
            <h2 class={css.month} data-key={`${keyPrefix}_month_${monthKey}`}>
              {monthKey}
            </h2>
          )
        }
      />
    </div>
  )
}
