import { vi } from 'vitest'
import { Dice } from '../../sandbox/core/dice'

type Facts = Readonly<Record<string, unknown>>

/** In the end all agree: an empty list. Else each thing that somebody's phone believes and that isn't so. */
export const disagreements = (who: string, beliefs: Facts, truth: Facts): readonly string[] =>
  Object.entries(beliefs).flatMap(([what, belief]) => {
    const [here, there] = [JSON.stringify(belief), JSON.stringify(truth[what])]
    return here === there ? [] : [`${what}: ${who} believes ${here}, but it is ${there}`]
  })

/** Whom their phones have signed out though they hadn't signed in elsewhere. */
export const putOut = (phones: readonly { readonly name: string; readonly wasPutOut: boolean }[]) =>
  phones.filter(({ wasPutOut }) => wasPutOut).map(({ name }) => `${name} was signed out unasked`)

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
 *   SEED=71 npm test -- measures rooms       that one alone
 *   MINUTES=10 npm test -- measures rooms    many
 *   npm test -- units rooms.walk             a few, always the same
 *
 * A walk answers what is wrong in the end. Those that need no browser stand in files named `…walk.ts`, which run with
 * the units, too.
 */
export async function walks(
  name: string,
  walk: (dice: Dice, seed: number) => Promise<readonly string[]>,
  { few = 12 } = {},
): Promise<readonly string[]> {
  const { SEED, MINUTES } = process.env
  const random = 1 + Math.floor(Math.random() * 1_000_000)
  const first = Number(SEED ?? (MINUTES ? random : 1))
  const end = Date.now() + Number(MINUTES) * 60_000
  const wrong: string[] = []
  let count = 0
  do {
    const seed = first + count++
    // Through a text, since dice with neighbouring seeds begin alike.
    const found = await walk(Dice.for(name, String(seed)), seed)
    // The spies on the console keep all that they hear.
    vi.clearAllMocks()
    if (found.length === 0) continue
    wrong.push(`SEED=${seed}: ${found.join('\n  ')}`)
    console.log(wrong.at(-1))
  } while (SEED === undefined && (MINUTES ? Date.now() < end : count < few))
  console.log(`${name}: ${count} from SEED=${first} on, ${wrong.length} of them went wrong`)
  return wrong
}

/** The fewest of a walk's steps with which it still goes wrong, found in at most so many tries. */
export async function fewestSteps<Step>(
  steps: readonly Step[],
  goesWrong: (steps: readonly Step[]) => Promise<boolean>,
  tries = 200,
): Promise<readonly Step[]> {
  let fewest = steps
  for (let size = Math.ceil(steps.length / 2), left = tries; size > 0 && left > 0; ) {
    const before = fewest.length
    for (let at = 0; at < fewest.length && left > 0; left--) {
      const fewer = fewest.toSpliced(at, size)
      if (await goesWrong(fewer)) fewest = fewer
      else at += size
    }
    if (size > 1) size = Math.ceil(size / 2)
    else if (fewest.length === before) break
  }
  return fewest
}
