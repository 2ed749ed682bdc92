/*
 * Draws from the dice a random plan for an evening in a voice room: how the lines behave, how the
 * room is set up, and 5 to 100 steps by named guests.
 */
import type { Dice } from '../../sandbox/core/dice'
import { moderatorActs, roomActs } from './room_acts'
import { guestNames, type RoomPlan, type RoomStep } from './room_evening'
import { chance } from './walks'

const never = Number.POSITIVE_INFINITY

/** Who does what, over which lines. */
export function randomPlan(dice: Dice, way: RoomPlan['way']): RoomPlan {
  const step = (): RoomStep => {
    const at = dice.roll(0, guestNames.length - 1)
    // The first two names draw from the moderators' acts, the others from the room's: a roll of 1
    // still moderates, a roll of 2 doesn't.
    const [act] = chance(dice, at < 2 ? moderatorActs : roomActs)
    return [guestNames[at]!, act as RoomStep[1], dice.roll(0, 999), dice.pick([0, 0, 50, 400, 3_000, 10_000])]
  }
  return {
    way,
    delayMs: dice.pick([20, 200, 1_500, 6_000]),
    losesOneIn: dice.pick([10, 30, never]),
    microphoneMs: dice.pick([0, 300, 4_000]),
    isFull: dice.roll(0, 2) > 0,
    tellsEntriesFirst: dice.roll(0, 1) === 0,
    blocks: dice.roll(0, 1) === 0,
    steps: Array.from({ length: dice.roll(5, 100) }, step),
  }
}
