import { firstPlace } from './ordered_rows'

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
  list: Pick<readonly T[], 'length' | 'slice'>,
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

/** The first few that are wanted. Looks no further than it must. */
export function firstFew<T>(list: Iterable<T>, count: number, isWanted: (each: T) => boolean): readonly T[] {
  const few: T[] = []
  if (count <= 0) return few
  for (const each of list) {
    if (isWanted(each)) few.push(each)
    if (few.length === count) break
  }
  return few
}

function* from<T>(list: readonly T[], place: number): Iterable<T> {
  for (let at = place; at < list.length; at++) yield list[at]!
}

/** A page of a list, the newest first. The cursor names the last one shown, which may be gone since. */
export function cursorPage<T extends Published>(
  list: readonly T[],
  query: Readonly<Record<string, string>>,
  isShown: (each: T) => boolean = () => true,
) {
  const size = Math.min(50, Math.max(1, Math.trunc(Number(query.pageSize)) || 10))
  const [, time, id = ''] = /^(\d+)_(.+)$/.exec(query.cursor ?? '') ?? []
  const isLeft = (each: T) => newestFirst({ publishedAt: Number(time), id }, each) < 0
  const left = firstFew(from(list, time ? firstPlace(list, isLeft) : 0), size + 1, isShown)
  const items = left.slice(0, size)
  const last = items.at(-1)
  const hasMore = left.length > size
  return { items, hasMore, nextCursor: hasMore && last ? `${last.publishedAt}_${last.id}` : '' }
}
