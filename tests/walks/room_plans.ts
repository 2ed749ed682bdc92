import type { Dice } from '../../sandbox/core/dice'
import { moderatorActs, roomActs } from './room_acts'
import { guestNames, type RoomPlan, type RoomStep } from './room_evening'
import { chance } from './walks'

const never = Number.POSITIVE_INFINITY
const talks: readonly RoomStep[1][] = [
  'asks for a seat',
  'lets somebody up',
  'takes a seat',
  'switches the microphone',
  'has lines again',
  'loses the sound’s line for a moment',
]

/** All that can happen, or less of it and that more often. */
const themes: readonly (readonly string[])[] = [
  Object.keys(moderatorActs),
  [
    ...talks,
    'enters a room',
    'enters a room on a shaky line',
    'leaves',
    'mutes or unmutes somebody',
    'loses the sound’s line',
    'hears nothing of the sound’s service',
    'gets no answers for a moment',
    'has a token that is nearly over',
    'has a token that is over',
    'looks at a phone that slept',
  ],
  [
    ...talks,
    'enters a room',
    'leaves and comes back',
    'goes to the other room',
    'loads the app anew',
    'opens another window',
    'turns to the other window',
    'closes the other window',
    'loses the line for a moment',
    'puts somebody out',
    'says something',
  ],
]

/** Who does what, over which lines. */
export function randomPlan(dice: Dice, way: RoomPlan['way']): RoomPlan {
  const theme = dice.pick(themes)
  const [ofModerators, ofListeners] = [moderatorActs, roomActs].map((acts) =>
    Object.fromEntries(Object.entries(acts).filter(([name]) => theme.includes(name))),
  )
  const step = (): RoomStep => {
    const at = dice.roll(0, guestNames.length - 1)
    const [act] = chance(dice, at < 2 ? ofModerators! : ofListeners!)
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
    kicksWindows: dice.roll(0, 1) === 0,
    steps: Array.from({ length: dice.roll(5, 100) }, step),
  }
}
