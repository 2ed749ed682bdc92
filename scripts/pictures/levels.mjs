/*
 * Makes the certificate for a level from its id and name. The id is split into a kind and a place,
 * which choose the sign and the two colours, and the place also sets how many stars are drawn.
 */
import { rays, title } from './posters.mjs'
import { linear, many, svg } from './svg.mjs'
import { thing } from './things.mjs'

/** The sign and colours of each level, by what it is a level of. */
const looks = {
  rank: [
    ['1f947', '#ffd976', '#c9791f'],
    ['1f6e1-fe0f', '#bfe9e3', '#2f8f8c'],
    ['1f48e', '#a9d4ff', '#3d5fd6'],
    ['1f3c6', '#e0b3ff', '#7a2fc0'],
    ['1f451', '#ffb08a', '#c02f4a'],
  ],
  'female-voice': [
    ['1f33c', '#ffe3a8', '#f08fa0'],
    ['1f36c', '#ffc4dc', '#e0609a'],
    ['1f378', '#d9b8ff', '#7a3fb5'],
  ],
  'male-voice': [
    ['1f343', '#c9f5b8', '#3fa36f'],
    ['1f9f2', '#a8d0ff', '#3060b5'],
    ['1f50a', '#9aa5c9', '#2a2f5a'],
  ],
  voice: [['1f33f', '#c4f0da', '#2f9e82']],
  grade: [
    ['1f331', '#d8f7c0', '#4fae5a'],
    ['1f31f', '#bfe0ff', '#4a7fe0'],
    ['1f396-fe0f', '#ffe08a', '#e08a2f'],
  ],
}

/** What a companion shows to prove a level, such as the picture of a result. */
export function certificate({ id, name }) {
  // The split falls at the last hyphen, so "female-voice-2" gives "female-voice" and "2". An id
  // without a number at its end matches nothing and throws here.
  const [, kind, place] = /^(.+)-(\d+)$/.exec(id)
  // The place is text counted from 1, and the subtraction turns it into an index: "2" becomes 1. A
  // place beyond the list throws.
  const [code, light, deep] = looks[kind][place - 1]
  const stars = many(
    Number(place),
    (at) => `<text x="${250 + at * 34}" y="262" font-size="32" fill="#fff3b8">★</text>`,
  )
  return svg(
    690,
    360,
    `<defs>${linear('g', [light, deep], 'x2="1" y2="1"')}</defs><rect width="690" height="360" fill="url(#g)"/>${rays(140, 180, '#ffffff', 0.14)}
<rect x="18" y="18" width="654" height="324" rx="24" fill="none" stroke="#ffffff" stroke-opacity=".45" stroke-width="3"/>
${thing(code, { x: 140, floor: 262, size: 160, isFlat: false })}
<text x="252" y="122" font-family="Noto Sans CJK SC, PingFang SC, Microsoft YaHei, sans-serif" font-size="28" font-weight="700" fill="#fff" opacity=".9">${kind.endsWith('voice') ? '声音测评' : '当前等级'}</text>
${title(name, 252, 206, 74, { anchor: 'start', edge: deep })}${stars}`,
  )
}
