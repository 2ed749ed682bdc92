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
