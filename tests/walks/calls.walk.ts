import { expect, test } from 'vitest'
import { goodLine } from '../support/bad_line'
import { CallEvening, type CallPlan, type CallStep } from './call_evening'
import { randomPlan } from './call_plans'
import { walks } from './walks'

const thirtySecondsWithoutLine: readonly CallStep[] = [
  ['bo', 'calls', 'ann', 4_000],
  ['bo', 'loses the line', 'ann', 30_000],
]

/** The shortest evenings on which something went wrong once. */
test.each<[string, CallPlan]>([
  ['the caller loses the line', { way: 'sandbox', steps: thirtySecondsWithoutLine }],
  [
    'the caller loses the line to the official services',
    { way: 'official', steps: thirtySecondsWithoutLine },
  ],
  [
    'the callee answers while the caller has no line',
    {
      way: 'official',
      faults: { ...goodLine, delayMs: 800 },
      steps: [
        ['bo', 'calls', 'cy', 20_000],
        ['bo', 'loses the line', 'cy', 4_200],
        ['cy', 'answers or calls', 'bo', 4_000],
      ],
    },
  ],
  [
    'both phones of one ring, one answers, and the other refuses',
    {
      way: 'official',
      ways: { syncs: true },
      steps: [
        ['ann’s other phone', 'signs in', 'cy', 5_000],
        ['cy', 'calls', 'ann', 3_000],
        ['ann’s other phone', 'answers or calls', 'cy', 5_000],
        ['ann', 'hangs up', 'cy', 3_000],
      ],
    },
  ],
])('nobody is left in a call: %s', async (_, plan) => {
  expect(await new CallEvening(plan).live()).toEqual([])
})

test('nobody is left in a call, whatever people do with their calls, phones and lines', {
  timeout: 3_600_000,
}, async () => {
  const wrong = await walks('calls', async (dice) => {
    const plan = randomPlan(dice)
    const found = await new CallEvening(plan).live()
    return found.length === 0 ? [] : [...found, JSON.stringify(plan)]
  })
  expect(wrong).toEqual([])
})
