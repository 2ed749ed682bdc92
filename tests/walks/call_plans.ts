import type { Dice } from '../../sandbox/core/dice'
import { callActs } from './call_acts'
import type { CallPlan } from './call_evening'
import { owners, randomStep } from './three_people'

const steps = {
  phones: ['ann', 'ann', 'ann', 'ann’s other phone', 'bo', 'bo', 'bo', 'cy', 'cy'],
  pausesMs: [0, 5, 200, 1_000, 1_000, 4_000, 4_000, 20_000, 65_000],
} as const

/** Who does what, over which lines. */
export function randomPlan(dice: Dice): CallPlan {
  const way = dice.pick(['sandbox', 'official'] as const)
  return {
    way,
    ways: { kicksWindows: dice.roll(0, 1) === 0 },
    faults: {
      delayMs: dice.pick([5, 100, 800, 3_000]),
      losesOneIn: dice.pick([10, Number.POSITIVE_INFINITY]),
      // The official kits take in all that comes.
      doublesOneIn: way === 'sandbox' ? 10 : Number.POSITIVE_INFINITY,
    },
    skewsMs: Object.keys(owners).map(() => dice.pick([0, 0, -180_000, 180_000])),
    steps: Array.from({ length: dice.roll(4, 40) }, () => randomStep(dice, callActs, steps)),
  }
}
