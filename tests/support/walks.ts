import { Dice } from '../../sandbox/core/dice'

type Facts = Readonly<Record<string, unknown>>

/** In the end all agree: an empty list. Else each thing that somebody's phone believes and that isn't so. */
export const disagreements = (who: string, beliefs: Facts, truth: Facts): readonly string[] =>
  Object.entries(beliefs).flatMap(([what, belief]) => {
    const [here, there] = [JSON.stringify(belief), JSON.stringify(truth[what])]
    return here === there ? [] : [`${what}: ${who} believes ${here}, but it is ${there}`]
  })

/** What people do, each with how often. */
export type Acts<On> = Readonly<Record<string, readonly [weight: number, act: (on: On) => unknown]>>

/** Picks one of the acts, each as often as its weight says. */
export function chance<On>(dice: Dice, acts: Acts<On>): readonly [name: string, act: (on: On) => unknown] {
  const all = Object.entries(acts).flatMap(([name, [weight, act]]) =>
    Array.from({ length: weight }, () => [name, act] as const),
  )
  return dice.pick(all)
}

/**
 * Goes on random walks until the time is up, and tells what went wrong on each, with the seed that repeats it:
 *
 *   SEED=71 npm test -- measures room_evenings       that one alone
 *   MINUTES=10 npm test -- measures room_evenings    many
 *
 * A walk answers what is wrong in the end.
 */
export async function walks(
  name: string,
  walk: (dice: Dice, seed: number) => Promise<readonly string[]>,
): Promise<readonly string[]> {
  const { SEED, MINUTES = 1 } = process.env
  const first = Number(SEED ?? 1 + Math.floor(Math.random() * 1_000_000))
  const end = Date.now() + Number(MINUTES) * 60_000
  const wrong: string[] = []
  let count = 0
  do {
    const seed = first + count++
    // Through a text, since dice with neighbouring seeds begin alike.
    const found = await walk(Dice.for(name, String(seed)), seed)
    if (found.length === 0) continue
    wrong.push(`SEED=${seed}: ${found.join('\n  ')}`)
    console.log(wrong.at(-1))
  } while (SEED === undefined && Date.now() < end)
  console.log(`${name}: ${count} from SEED=${first} on, ${wrong.length} of them went wrong`)
  return wrong
}
