/** The rules of withdrawing, one by one and without the numbers that they may bring along. */
export function withdrawNoticeLines(notice: string): readonly string[] {
  const byLine = linesOf(notice, /\n+/)
  return byLine.length > 1 ? byLine : linesOf(notice, /[;；]+/)
}

const linesOf = (notice: string, separator: RegExp): readonly string[] =>
  notice
    .split(separator)
    .map((line) => line.trim().replace(listNumber, ''))
    .filter((line) => line !== '')

/** The dot of an amount, as in "10.5元起提", makes no list number. */
const listNumber = /^(?:\d+(?:\.(?!\d)|、)|[（(]?\d+[)）])\s*/
