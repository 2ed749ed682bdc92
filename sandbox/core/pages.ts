export interface NumberedPage<T> {
  readonly items: readonly T[]
  /** From 1. */
  readonly page: number
  readonly size: number
  readonly total: number
  readonly hasMore: boolean
}

/** One page of a list, as asked for by texts or numbers that may be anything. */
export function numberedPage<T>(
  list: readonly T[],
  page: unknown,
  size: unknown,
  usualSize = 20,
): NumberedPage<T> {
  const [number, length] = [wholeFrom1(page, 1), Math.min(100, wholeFrom1(size, usualSize))]
  const end = number * length
  return {
    items: list.slice(end - length, end),
    page: number,
    size: length,
    total: list.length,
    hasMore: end < list.length,
  }
}

function wholeFrom1(value: unknown, fallback: number): number {
  const number = Math.trunc(Number(value))
  return number >= 1 && Number.isSafeInteger(number) ? number : fallback
}

interface Published {
  readonly id: string
  /** Epoch milliseconds. */
  readonly publishedAt: number
}

export const newestFirst = (a: Published, b: Published): number =>
  b.publishedAt - a.publishedAt || Number(a.id < b.id) - Number(a.id > b.id)

/** Some of a list with the newest first. The cursor tells the place after one, which may be gone since. */
export function cursorPage<T extends Published>(list: readonly T[], query: Readonly<Record<string, string>>) {
  const size = Math.min(50, Math.max(1, Math.trunc(Number(query.pageSize)) || 10))
  const [, time, id = ''] = /^(\d+)_(.+)$/.exec(query.cursor ?? '') ?? []
  const left = time ? list.filter((each) => newestFirst({ publishedAt: Number(time), id }, each) < 0) : list
  const items = left.slice(0, size)
  const last = items.at(-1)
  const hasMore = left.length > size
  return { items, hasMore, nextCursor: hasMore && last ? `${last.publishedAt}_${last.id}` : '' }
}
