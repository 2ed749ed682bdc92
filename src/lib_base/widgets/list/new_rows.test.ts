/*
 * Checks the count of rows added at a list's end, with each letter standing for one row's key.
 */
import { expect, test } from 'vitest'
import { newRows } from './new_rows'

// For `abXd`, `b` is the last known key; one old row followed it, so 4 - 1 - 1 - 1 = 1.
test.each([
  ['new rows', 'abc', 'abcde', 2],
  ['as many as drop off at the front', 'abc', 'cde', 2],
  ['older ones', 'bc', 'abc', 0],
  ['a row with another key', 'abc', 'abX', 0],
  ['a row with another key and a new one', 'abc', 'abXd', 1],
  ['the newest one gone', 'abc', 'ab', 0],
  ['other rows', 'abc', 'xyz', undefined],
  ['the first rows', '', 'abc', undefined],
])('%s', (_, before, now, count) => {
  expect(newRows([...before], [...now])).toBe(count)
})
