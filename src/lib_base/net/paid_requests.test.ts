import { expect, test } from 'vitest'
import { LostAnswer } from './api_result'
import { PaidRequests } from './paid_requests'

test('an order without an answer is the same one for a while, and a new one when it is wanted again later', async () => {
  let now = 0
  let made = 0
  const payments = new PaidRequests(([gift]) => `${gift}${++made}`, { now: () => now })
  const ids: string[] = []
  const order = () =>
    payments.send(['rose'], async (id) => {
      ids.push(id)
      throw new LostAnswer(1006, '')
    })
  for (const minutes of [0, 9, 18, 40]) {
    now = minutes * 60_000
    await order().catch(() => {})
  }
  expect(ids).toEqual(['rose1', 'rose1', 'rose1', 'rose2'])
})
