/*
 * Checks which id a paid order goes out with after its answer was lost. The id maker counts up, so
 * a number seen twice is a repetition and a fresh number is a new order. Time is either a variable
 * or a FakeClock, so that no test waits for real.
 */
import { expect, test } from 'vitest'
import { systemClock } from '../../platform/clock/clock'
import { FakeClock } from '../testing/fake_clock'
import { LostAnswer } from './api_result'
import { PaidRequests } from './paid_requests'

test('an order without an answer is the same one for a while, and a new one when it is wanted again later', async () => {
  let now = 0
  let made = 0
  const clock = { ...systemClock, now: () => now }
  const payments = new PaidRequests(([gift]) => `${gift}${++made}`, clock)
  const ids: string[] = []
  const order = () =>
    payments.send('me', ['rose'], async (id) => {
      ids.push(id)
      throw new LostAnswer(1006, '')
    })
  // Each lost try restarts the ten minutes: 18 is nine after the try at 9, so "rose1" stays,
  // though its first try was 18 minutes ago. 40 is 22 after the last one, and the three cars took
  // the numbers 2 to 4, hence "rose5".
  for (const minutes of [0, 9, 18, 40]) {
    now = minutes * 60_000
    await order().catch(() => {})
    // What else one orders meanwhile changes nothing.
    await payments.send('me', ['car'], async () => {})
  }
  expect(ids).toEqual(['rose1', 'rose1', 'rose1', 'rose5'])
})

test('only a repeat that finds its order ended is another order; a new one is never sent twice', async () => {
  let made = 0
  const payments = new PaidRequests(() => `${++made}`)
  // The first call loses its answer. The second repeats id 1, hears "ended" and goes out once more
  // as 2, which gets "open". The third has no lost try behind it, so its "ended" is handed back as
  // it is.
  const answers = ['lost', 'ended', 'open', 'ended']
  const ids: string[] = []
  const order = () =>
    payments.send(
      'me',
      ['rose'],
      async (id) => {
        ids.push(id)
        const answer = answers.shift()
        if (answer === 'lost') throw new LostAnswer(1006, '')
        return answer
      },
      { hasEnded: (answer) => answer === 'ended' },
    )
  await order().catch(() => {})
  expect(await order()).toBe('open')
  expect(await order()).toBe('ended')
  expect(ids).toEqual(['1', '1', '2', '3'])
})

test('who signs in on the same phone never gets the order of the one before, who finds it again', async () => {
  let made = 0
  const payments = new PaidRequests(() => `${++made}`)
  const order = (payer: string, answer: (id: string) => Promise<string>) =>
    payments.send(payer, ['rose'], answer).catch(() => 'lost')
  // Keeps the first payer's order open until the other one's is through, so the loss is noted only
  // after that.
  let lose = () => {}
  const first = order(
    'ann',
    () =>
      new Promise((_, fail) => {
        lose = () => fail(new LostAnswer(1006, ''))
      }),
  )
  expect(await order('bo', async (id) => id)).toBe('2')
  lose()
  expect(await first).toBe('lost')
  expect(await order('ann', async (id) => id)).toBe('1')
})

test('what is told of an order by another way stands in for its answer, before that is lost and after', async () => {
  const clock = new FakeClock()
  let made = 0
  const payments = new PaidRequests(() => `${++made}`, clock, 2_000)
  const order = (whileItIsOnItsWay = (_: string) => {}) =>
    payments
      .send('me', ['rose'], async (id) => {
        whileItIsOnItsWay(id)
        throw new LostAnswer(1006, id)
      })
      .catch((error: LostAnswer) => `lost ${error.message}`)
  // Word that comes before the loss is kept, and the wait for it ends at once.
  expect(await order((id) => payments.hear(id, 'arrived'))).toBe('arrived')
  const second = order()
  await clock.pass(1_000)
  // False, because the order is still waiting for word and isn't yet noted as lost; the word
  // becomes its answer all the same.
  expect(payments.hear('2', 'arrived late')).toBe(false)
  expect(await second).toBe('arrived late')
  const third = order()
  await clock.pass(2_000)
  expect(await third).toBe('lost 3')
  // The wait is over and the loss noted, so the first word removes it and the second finds
  // nothing. That is why the next order gets id 4 instead of 3.
  expect([payments.hear('3', 'too late'), payments.hear('3', 'too late')]).toEqual([true, false])
  const fourth = order()
  await clock.pass(2_000)
  expect(await fourth).toBe('lost 4')
})
