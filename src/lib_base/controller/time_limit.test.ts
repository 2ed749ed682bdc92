/*
 * Tests the limit on a fake clock that moves only when told to.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '../testing/fake_clock'
import { withTimeLimit } from './time_limit'

test('a time limit ends the wait and leaves no timer behind', async () => {
  const clock = new FakeClock()
  expect(await withTimeLimit(Promise.resolve(1), 100, clock)).toBe(1)
  expect(clock.pendingCount).toBe(0)
  // The expectation is attached before the clock moves, so the rejection finds a handler waiting.
  const endless = expect(withTimeLimit(new Promise(() => {}), 100, clock)).rejects.toThrow('100 ms')
  await clock.pass(100)
  await endless
})
