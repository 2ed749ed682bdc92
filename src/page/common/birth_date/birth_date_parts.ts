/** A day of the calendar. */
export interface DateParts {
  readonly year: number
  readonly month: number
  readonly day: number
}

const minimumYear = 1970
const adultAge = 18

export const partsOf = (date: Date): DateParts => ({
  year: date.getFullYear(),
  month: date.getMonth() + 1,
  day: date.getDate(),
})

export const dateOf = ({ year, month, day }: DateParts): Date => new Date(year, month - 1, day)

/** The birthdays that can be chosen today: from 1970 on, of adults only. */
export class BirthDateRange {
  readonly #maximum: DateParts

  constructor(today: Date) {
    this.#maximum = partsOf(new Date(today.getFullYear() - adultAge, today.getMonth(), today.getDate()))
  }

  get years(): readonly number[] {
    return range(minimumYear, this.#maximum.year)
  }

  monthsOf({ year }: DateParts): readonly number[] {
    return range(1, year === this.#maximum.year ? this.#maximum.month : 12)
  }

  daysOf({ year, month }: DateParts): readonly number[] {
    const isLast = year === this.#maximum.year && month === this.#maximum.month
    return range(1, isLast ? this.#maximum.day : new Date(year, month, 0).getDate())
  }

  /** The nearest day that can be chosen, looking at the year first, then the month. */
  clamp({ year, month, day }: DateParts): DateParts {
    const inYear = { year: into(this.years, year), month, day }
    const inMonth = { ...inYear, month: into(this.monthsOf(inYear), month) }
    return { ...inMonth, day: into(this.daysOf(inMonth), day) }
  }
}

const range = (from: number, to: number): readonly number[] =>
  Array.from({ length: to - from + 1 }, (_, index) => from + index)

const into = (values: readonly number[], value: number): number =>
  Math.min(Math.max(value, values[0] ?? value), values.at(-1) ?? value)
