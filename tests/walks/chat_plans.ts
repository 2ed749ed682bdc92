import type { Dice } from '../../sandbox/core/dice'
import { chatActs } from './chat_acts'
import type { ChatPlan } from './chat_evening'
import { randomStep } from './three_people'

const steps = {
  phones: ['ann', 'ann', 'ann', 'ann’s other phone', 'ann’s other phone', 'bo', 'bo', 'cy'],
  pausesMs: [0, 5, 50, 400, 3_000, 20_000],
} as const

/** Who does what, over which lines. */
export function randomPlan(messaging: ChatPlan['messaging'], dice: Dice): ChatPlan {
  return {
    messaging,
    ways: { kicksWindows: dice.roll(0, 1) === 0 },
    delayMs: dice.pick([5, 100, 800, 3_000]),
    storageMs: dice.pick([0, 0, 2, 10]),
    steps: Array.from({ length: dice.roll(5, 60) }, () => randomStep(dice, chatActs, steps)),
  }
}
