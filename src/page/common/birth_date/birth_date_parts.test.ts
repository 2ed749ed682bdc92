/*
 * Checks which birthdays BirthDateRange allows and where it moves the others, with today fixed so
 * that results don't depend on the clock.
 */
import { expect, test } from 'vitest'
import { BirthDateRange, dateOf, partsOf } from './birth_date_parts'

/**
 * Months count from 1 here, and nothing checks the day, so 2007-02-31 can be given as input.
 */
const parts = (text: string) => {
  const [year = 0, month = 0, day = 0] = text.split('-').map(Number)
  return { year, month, day }
}

// The latest birthday is 2008-03-10. So 2009-05-20 gives way in year, month and day, but
// 2008-12-05 in its month alone.
test.each([
  ['1960-05-20', '1970-05-20'],
  ['2009-05-20', '2008-03-10'],
  ['2008-02-29', '2008-02-29'],
  ['2008-01-31', '2008-01-31'],
  ['2008-12-05', '2008-03-05'],
  ['2007-02-31', '2007-02-28'],
  ['2004-02-31', '2004-02-29'],
  ['2004-04-31', '2004-04-30'],
])('on 10 March 2026, %s becomes %s', (given, expected) => {
  expect(new BirthDateRange(new Date(2026, 2, 10)).clamp(parts(given))).toEqual(parts(expected))
})

test('the wheels end with the youngest adult’s birthday', () => {
  // One minute before midnight, to show that the time of day doesn't move the limit.
  const range = new BirthDateRange(new Date(2026, 2, 10, 23, 59))
  const last = parts('2008-03-10')
  const ends = [range.years, range.monthsOf(last), range.daysOf(last)].map((values) => values.at(-1))
  expect(ends).toEqual([2008, 3, 10])
  expect([range.years[0], range.monthsOf(parts('2007-1-1')).length]).toEqual([1970, 12])
  expect(partsOf(dateOf(last))).toEqual(last)
  // Who was born on 29 February comes of age on 1 March.
  expect(new BirthDateRange(new Date(2024, 1, 29)).clamp(parts('2006-12-31'))).toEqual(parts('2006-03-01'))
})
