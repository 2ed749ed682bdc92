import type { Dice } from '../core/dice'
import type { Manner } from './manners'
import { shopWords } from './shop_words'
import { smallTalk } from './small_talk'

export type Words = Readonly<Record<Manner, readonly string[]>>

const words = { ...smallTalk, ...shopWords }

export type Situation = keyof typeof words

/** What goes into the gaps of a line. */
export type Values = Readonly<Record<string, string>>

/** Of the lines that fit, one that the listener has never heard from anybody, or else not for the longest time. */
export function lineFor(
  situation: Situation,
  manner: Manner,
  values: Values,
  dice: Dice,
  heard: readonly string[],
): string {
  const lastHeard = (line: string) => heard.findLastIndex((text) => isMadeFrom(line, text))
  const lines = dice.shuffle<string>(words[situation][manner])
  const [line = ''] = lines.sort((a, b) => lastHeard(a) - lastHeard(b))
  return line.replace(gap, (_, name: string) => values[name] ?? '')
}

const gap = /\{(\w+)\}/g

function isMadeFrom(line: string, text: string): boolean {
  const parts = line.split(/\{\w+\}/)
  return text.startsWith(parts[0] ?? '') && text.endsWith(parts.at(-1) ?? '')
}
