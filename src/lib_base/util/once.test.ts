import { expect, test, vi } from 'vitest'
import { FakeClock } from '../testing/fake_clock'
import { Once } from './once'
import { withTimeLimit } from './time_limit'

test('work that succeeded is not done again, work that failed is', async () => {
  const once = new Once<number>()
  const work = vi.fn(async () => 7).mockRejectedValueOnce(new Error('first'))
  const [one, other] = [once.run(work), once.run(work)]
  await expect(one).rejects.toThrow('first')
  await expect(other).rejects.toThrow('first')
  expect([await once.run(work), await once.run(work)]).toEqual([7, 7])
  expect(work).toHaveBeenCalledTimes(2)
})

test('a time limit ends the wait and leaves no timer behind', async () => {
  const clock = new FakeClock()
  expect(await withTimeLimit(Promise.resolve(1), 100, clock)).toBe(1)
  expect(clock.pendingCount).toBe(0)
  const endless = expect(withTimeLimit(new Promise(() => {}), 100, clock)).rejects.toThrow('100 ms')
  await clock.pass(100)
  await endless
})
