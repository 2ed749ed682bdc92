/*
 * Queues three pieces of work at once, the second of which fails, and logs their begins and ends.
 * Work that overlapped would log 'b begins' before 'a ends'.
 */
import { expect, test } from 'vitest'
import { settle } from '../testing/fake_clock'
import { Turns } from './turns'

test('work runs one after another, and a failure holds up nothing', async () => {
  const turns = new Turns()
  const events: string[] = []
  const work = (name: string) => async () => {
    events.push(`${name} begins`)
    await settle()
    events.push(`${name} ends`)
    // Only b's own promise rejects; the queue chains on a caught copy, so c still runs.
    if (name === 'b') throw new Error('b failed')
    return name
  }
  const outcomes = await Promise.allSettled(['a', 'b', 'c'].map((name) => turns.run(work(name))))
  expect(outcomes.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled'])
  expect(events).toEqual(['a begins', 'a ends', 'b begins', 'b ends', 'c begins', 'c ends'])
})
