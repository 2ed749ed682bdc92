/*
 * Puts one sign on a square with a slanting gradient, for skills and for accounts without a
 * picture. `disc` draws them all, and `badge` fixes its size and share for skills. Everything
 * exported is drawn once, when the module loads, so the helpers and tables must stand above the
 * exports that use them.
 */
import { lighter, linear, svg } from './svg.mjs'
import { thing } from './things.mjs'

/** Each skill's sign and colours. */
const skills = {
  canyon: ['2694-fe0f', '#ffb457', '#f0573f'],
  island: ['1fa82', '#7fd6f5', '#2f86e0'],
  party: ['1f388', '#ffd36b', '#ff7ab0'],
  starchess: ['2b50', '#8fa2ff', '#5a3fd0'],
  racing: ['1f3ce-fe0f', '#9fe6ff', '#1fa3c9'],
  hide: ['1f47b', '#c9b6ff', '#7a5fe0'],
  towers: ['1f3f0', '#a8e6c9', '#1f9f86'],
  squad: ['1f3af', '#ffc1a0', '#e0523f'],
  blocks: ['1f9f1', '#c6f08a', '#3fae5a'],
  raid: ['1f680', '#8f9cf5', '#2b2f8c'],
  cabin: ['26fa', '#d9e88a', '#5f9f4a'],
  wolf: ['1f43a', '#a9b8e6', '#3f4a8c'],
  script: ['1f50d', '#f0d2a0', '#b5743f'],
  draw: ['1f3a8', '#ffe08a', '#ff9a4a'],
  gomoku: ['1f3b2', '#c9f0e6', '#3fb59f'],
  talk: ['1f4ac', '#a8f0c0', '#23c562'],
  sing: ['1f3a4', '#ffb3d1', '#e8488a'],
  sleep: ['1f319', '#7f8cf0', '#2f2f7a'],
  wake: ['23f0', '#fff0a8', '#ffb02e'],
  listen: ['1f49a', '#d8f7c9', '#5fc46a'],
  film: ['1f37f', '#ffb0a0', '#d83f5a'],
  study: ['1f4da', '#b8dcff', '#3f7fe0'],
  sport: ['1f45f', '#c9f58a', '#23b58a'],
  language: ['1f30f', '#bfe6ff', '#3f9fe0'],
}

/**
 * `share` is the sign's part of the side, and `floor` is set so that the sign sits in the middle:
 * 176 with 0.66 gives a size of 116.16 and a floor of 146.08, leaving 29.92 above and below.
 */
const disc = (size, [light, deep], code, share) =>
  svg(
    size,
    size,
    `<defs>${linear('g', [light, deep], 'x2="1" y2="1"')}</defs><rect width="${size}" height="${size}" fill="url(#g)"/><circle cx="${size * 0.26}" cy="${size * 0.2}" r="${size * 0.5}" fill="${lighter(light, 0.5)}" opacity=".35"/>
${thing(code, { x: size / 2, floor: size * (0.5 + share / 2), size: size * share, isFlat: false })}`,
  )

/**
 * Takes a row of the table as it is: the code first, then the light and the deep colour.
 */
const badge = ([code, ...colours]) => disc(176, colours, code, 0.66)

export const skillBadges = Object.entries(skills).map(([id, look]) => [id, badge(look)])

/** For skills without a picture of their own, known by a word in their name. */
export const spareBadges = Object.fromEntries(
  Object.entries({
    delta: ['1fa96', '#c9d3b0', '#5b6f45'],
    valorant: ['1f3af', '#ffc1a0', '#e0523f'],
    lol: ['1f6e1-fe0f', '#b8dcff', '#3f6fd0'],
    clash: ['1f3f0', '#a8e6c9', '#1f9f86'],
  }).map(([name, look]) => [`home/categories/${name}.webp`, { width: 48, svg: badge(look) }]),
)

/**
 * Given out in turn, so neighbours in the list of animals differ and the sixth animal has the
 * first ground again.
 */
const grounds = [
  ['#ffe3ea', '#ffb0c3'],
  ['#dff2ff', '#9bcdf7'],
  ['#e0f9e8', '#8fdcab'],
  ['#efe8ff', '#bfadf5'],
  ['#fff4d8', '#fbd07a'],
]
/**
 * Parted by single spaces, since a double one would make an empty code. A new code in the middle
 * moves the later animals to other places and grounds.
 */
const animals =
  '1f431 1f436 1f98a 1f43c 1f428 1f430 1f439 1f981 1f42f 1f427 1f43b 1f438 1f437 1f43a 1f984 1f99d 1f433 1f419 1f989 1f9a6'

/** For who has no picture of their own. */
export const animalAvatars = animals
  .split(' ')
  .map((code, at) => disc(256, grounds[at % grounds.length], code, 0.7))

/** The account that notices come from. */
export const systemAvatar = disc(256, ['#b9f5a0', '#1fbf6b'], '1f514', 0.64)
