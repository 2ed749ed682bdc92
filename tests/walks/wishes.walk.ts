import { expect, test } from 'vitest'
import { Dice } from '../../sandbox/core/dice'
import { goodLine } from '../support/bad_line'
import { chance, walks } from './walks'
import { actsOf } from './wish_acts'
import { WishEvening } from './wish_evening'
import type { WishPhone } from './wish_phone'

const never = Number.POSITIVE_INFINITY

/** What leads to each payment, and the payment itself. */
const ways = {
  'a wish': ['wishes for somebody', 'goes on', 'publishes'],
  'an order': ['looks at a companion’s price', 'orders'],
  'a gift': ['looks for a gift', 'gives'],
  'a recharge': ['opens the wallet', 'pays'],
}
/** How many seconds after the payment something happens. */
const moments = [0.5, 1.5, 2.5, 4]
/** What happens to the line, for how long, and when people then try again. */
const troubles = [
  ['loses the line', 1, 0],
  ['loses the line', 15, 20],
  ['hears nothing any more', 70, 0],
] as const

async function withAnn(live: (ann: WishPhone, evening: WishEvening) => Promise<void>): Promise<void> {
  const evening = new WishEvening({ faults: { ...goodLine, delayMs: 1_500 }, purse: 10_000 }, new Dice(1))
  await evening.pass(5)
  await live(evening.phones[0]!, evening)
  expect(await evening.end(), evening.story.join('\n')).toEqual([])
}

test.each(Object.entries(ways))('%s is paid once, whenever the line is lost meanwhile', (_, way) =>
  withAnn(async (ann, evening) => {
    const payment = way.at(-1)!
    for (const [trouble, seconds, hesitation] of troubles)
      for (const moment of moments) {
        for (const step of way) await evening.does(ann, step, step === payment ? moment : 8)
        await evening.does(ann, trouble, seconds)
        await evening.does(ann, 'has a line again', hesitation)
        // Who doesn’t know that it is paid pays once more.
        if (payment in actsOf(ann)) await evening.does(ann, payment, 0)
        await evening.pass(20)
        expect(evening.wrong, evening.story.join('\n')).toEqual([])
        while (ann.window.top.name !== '/home') await evening.does(ann, 'goes back', 1)
      }
  }),
)

test.each(['a wish', 'an order'] as const)('%s is paid once, whenever the app starts anew', (what) =>
  withAnn(async (ann, evening) => {
    for (const moment of moments) {
      for (const step of ways[what]) await evening.does(ann, step, step === ways[what].at(-1) ? moment : 8)
      await evening.does(ann, 'loads the app anew', 1)
      for (const step of ways[what]) await evening.does(ann, step, 8)
      expect(evening.wrong, evening.story.join('\n')).toEqual([])
      await evening.does(ann, 'loads the app anew', 1)
    }
  }),
)

async function randomEvening(dice: Dice): Promise<readonly string[]> {
  const plan = {
    faults: {
      delayMs: dice.pick([5, 100, 800, 3_000]),
      losesOneIn: dice.pick([4, 10, never]),
      doublesOneIn: 10,
    },
    messaging: dice.pick(['sandbox', 'rongcloud'] as const),
    purse: dice.pick([30, 100, 1_000]),
    skewsMs: Array.from({ length: 4 }, () => dice.pick([0, 0, -180_000, 180_000])),
  }
  const evening = new WishEvening(plan, dice)
  const [ann, ...others] = evening.phones
  await evening.pass(5)
  for (let step = dice.roll(10, 90); step > 0; step--) {
    if (dice.roll(1, 40) === 1) evening.sleep(dice.pick([30, 300, 1_000]))
    const phone = dice.pick([ann!, ann!, ann!, ann!, ...others])
    const [what] = chance(dice, actsOf(phone))
    await evening.does(phone, what, dice.pick([0, 0.005, 0.2, 1, 3, 3, 8, 20]))
  }
  const wrong = await evening.end()
  return wrong.length === 0 ? [] : [...wrong, JSON.stringify(plan), ...evening.story]
}

test('whatever people wish for, order, give and pay, nobody pays twice unknowingly, and all agree', {
  timeout: 3_600_000,
}, async () => {
  expect(await walks('wishes', randomEvening)).toEqual([])
})
