/*
 * Holds each piece of work open until the test ends it by hand, so that the order of starts and
 * the moment of failure can be seen.
 */
import { expect, test } from 'vitest'
import { settle } from '../testing/fake_clock'
import { mapTogether } from './run_together'

test('so many at a time; when one fails, the rest is still done before the failure is told', async () => {
  const ends: (() => void)[] = []
  const begun: number[] = []
  const done: number[] = []
  let outcome = 'open'
  const work = async (item: number) => {
    begun.push(item)
    await new Promise<void>((end) => ends.push(end))
    if (item === 1) throw new Error('one failed')
    done.push(item)
    return item * 10
  }
  const all = mapTogether([1, 2, 3, 4], 2, work)
  all.catch((error) => (outcome = error.message))
  expect(begun).toEqual([1, 2])
  // Item 1 fails in the first round and its worker stops; the other worker takes 3 and 4 from the
  // shared iterator, and `outcome` stays open until 4 has ended.
  for (const _ of [1, 2, 3, 4]) {
    expect(outcome).toBe('open')
    ends.shift()?.()
    await settle()
  }
  expect([begun, done, outcome]).toEqual([[1, 2, 3, 4], [2, 3, 4], 'one failed'])
  expect(await mapTogether([1, 2, 3], 2, async (item) => item * 10)).toEqual([10, 20, 30])
})
