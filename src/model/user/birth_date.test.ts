import { expect, test } from 'vitest'
import { calculateAge, defaultAdultBirthDate, isAdult } from './birth_date'

const day = (year: number, month: number, date: number) => new Date(year, month - 1, date)

test('who was born on a leap day is a year older on the first of March', () => {
  const leapDay = day(2008, 2, 29)
  const ages = [day(2026, 2, 28), day(2026, 3, 1)].map((now) => calculateAge(leapDay, now.getTime()))
  expect(ages).toEqual([17, 18])
  expect(defaultAdultBirthDate(day(2028, 2, 29).getTime())).toEqual(day(2010, 3, 1))
})

test('whoever was born on the day that the picker begins with is of age', () => {
  const now = day(2026, 12, 31).getTime()
  expect(isAdult(defaultAdultBirthDate(now), now)).toBe(true)
})
