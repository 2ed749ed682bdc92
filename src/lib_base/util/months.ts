import { type DateTime, dateTimeText } from './date_time'

interface OfMonth {
  readonly monthKey: string
}

export interface MonthGroup<Item> extends OfMonth {
  readonly records: readonly Item[]
}

/** "2024-03", or that nobody knows. */
export const monthKeyOf = (time: DateTime | undefined): string =>
  time ? dateTimeText(time).slice(0, 7) : '未知月份'

/** The months in the order in which the records come, each with all that are of it. */
export function groupByMonth<Item extends OfMonth>(items: readonly Item[]): readonly MonthGroup<Item>[] {
  const months = new Map<string, Item[]>()
  for (const item of items) {
    const month = months.get(item.monthKey)
    if (month) month.push(item)
    else months.set(item.monthKey, [item])
  }
  return Array.from(months, ([monthKey, records]) => ({ monthKey, records }))
}
