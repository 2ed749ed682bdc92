/*
 * Draws a random evening from the dice: who acts, with which act, towards whom, over what kind of
 * lines, as a plan that the same dice can draw again.
 */
import type { Dice } from '../../sandbox/core/dice'
import { chatActs } from './chat_acts'
import { type ChatPlan, type ChatStep, owners } from './chat_evening'
import { chance } from './walks'

/**
 * Repeats weigh the draw: ann’s two phones hold five of the eight places, cy one.
 */
const phones = ['ann', 'ann', 'ann', 'ann’s other phone', 'ann’s other phone', 'bo', 'bo', 'cy'] as const

/** Who does what, over which lines. */
export function randomEvening(messaging: ChatPlan['messaging'], dice: Dice): ChatPlan {
  const step = (): ChatStep => {
    const phone = dice.pick(phones)
    const [act] = chance(dice, chatActs)
    // Compared by owner, so ann’s other phone doesn’t get ann herself.
    const other = dice.pick((['ann', 'bo', 'cy'] as const).filter((name) => name !== owners[phone]))
    return [phone, act as ChatStep[1], other, dice.pick([0, 5, 50, 400, 3_000, 20_000])]
  }
  return {
    messaging,
    ways: { kicksWindows: dice.roll(0, 1) === 0 },
    delayMs: dice.pick([5, 100, 800, 3_000]),
    storageMs: dice.pick([0, 0, 2, 10]),
    steps: Array.from({ length: dice.roll(5, 60) }, step),
  }
}
