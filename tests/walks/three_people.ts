import type { Dice } from '../../sandbox/core/dice'
import { type Acts, chance } from './walks'

/** Three people and whose each of their phones is. */
export const owners = { ann: 'ann', 'ann’s other phone': 'ann', bo: 'bo', cy: 'cy' } as const
export type PhoneName = keyof typeof owners
export type Person = (typeof owners)[PhoneName]

/** On which phone somebody does what, whom it is about, and how many milliseconds pass then. */
export type Step<Act> = readonly [phone: PhoneName, act: Act, other: Person, ms: number]

/** What stands in a list more often is picked more often. */
export function randomStep<Act extends string>(
  dice: Dice,
  acts: Acts<never> & Readonly<Record<Act, unknown>>,
  { phones, pausesMs }: { readonly phones: readonly PhoneName[]; readonly pausesMs: readonly number[] },
): Step<Act> {
  const phone = dice.pick(phones)
  const [act] = chance(dice, acts)
  const other = dice.pick((['ann', 'bo', 'cy'] as const).filter((name) => name !== owners[phone]))
  return [phone, act as Act, other, dice.pick(pausesMs)]
}
