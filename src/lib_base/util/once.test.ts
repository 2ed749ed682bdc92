/*
 * Calls `run` twice before the first outcome is in, then twice more, so that sharing, retrying and
 * keeping a result show in one count.
 */
import { expect, test, vi } from 'vitest'
import { Once } from './once'

test('work that succeeded is not done again, work that failed is', async () => {
  const once = new Once<number>()
  const work = vi.fn(async () => 7).mockRejectedValueOnce(new Error('first'))
  const [one, other] = [once.run(work), once.run(work)]
  await expect(one).rejects.toThrow('first')
  await expect(other).rejects.toThrow('first')
  expect([await once.run(work), await once.run(work)]).toEqual([7, 7])
  expect(work).toHaveBeenCalledTimes(2)
})
