/*
 * Composes two pictures of a person: a portrait in a scene that goes with their skill, and a plain
 * avatar. The skill id leads to places and props, dice seeded from number and `take` pick among
 * them, and `lookOf` and `figure` supply the person. Portrait layers run from blurred backdrop to
 * figure, dusk and prop, so the prop is sharp and undimmed. `portrait` fails on a skill id that
 * `settings` lacks.
 */
import { backdrops } from '../backdrops.mjs'
import { dice, linear, svg } from '../svg.mjs'
import { thing } from '../things.mjs'
import { figure } from './figure.mjs'
import { lookOf } from './looks.mjs'

/** Where somebody offers a skill, and with what in hand. */
const settings = {
  canyon: [
    ['desk', 'party'],
    ['1f3ae', '1f3c6', '2694-fe0f'],
  ],
  island: [
    ['desk', 'mountain'],
    ['1f3af', '1fa82', '1f3ae'],
  ],
  party: [
    ['party', 'flowers'],
    ['1f389', '1f388', '1f3ae'],
  ],
  starchess: [
    ['desk', 'cafe'],
    ['1f48e', '1f3b2'],
  ],
  racing: [
    ['skyline', 'desk'],
    ['1f3ce-fe0f', '1f3c1'],
  ],
  hide: [
    ['party', 'park'],
    ['1f47b', '1f436'],
  ],
  towers: [
    ['desk', 'skyline'],
    ['1f5e1-fe0f', '1f451', '1f6e1-fe0f'],
  ],
  squad: [
    ['desk', 'skyline'],
    ['1f3a7', '1f3af'],
  ],
  blocks: [
    ['flowers', 'study'],
    ['1f9f1', '1f3e0'],
  ],
  raid: [
    ['mountain', 'desk'],
    ['1f680', '1f3f9'],
  ],
  cabin: [
    ['mountain', 'snow'],
    ['1f3d5-fe0f', '1f525', '26fa'],
  ],
  wolf: [
    ['bedroom', 'mountain'],
    ['1f43a', '1f315'],
  ],
  script: [
    ['cinema', 'rain'],
    ['1f50d', '1f4dc'],
  ],
  draw: [
    ['study', 'cafe'],
    ['1f3a8', '270f-fe0f'],
  ],
  gomoku: [
    ['cafe', 'study'],
    ['1f3b2', '1f375'],
  ],
  talk: [
    ['cafe', 'sofa'],
    ['1f9cb', '2615', '1f4ac'],
  ],
  sing: [
    ['stage', 'sea'],
    ['1f3a4', '1f3b8'],
  ],
  sleep: [
    ['bedroom', 'skyline'],
    ['1f9f8', '1f319'],
  ],
  wake: [
    ['park', 'bedroom'],
    ['23f0', '2600-fe0f'],
  ],
  listen: [
    ['rain', 'sea'],
    ['1f375', '1f49a'],
  ],
  film: [
    ['cinema', 'sofa'],
    ['1f37f', '1f3ac'],
  ],
  study: [
    ['study', 'cafe'],
    ['1f4da', '1f4bb'],
  ],
  sport: [
    ['park', 'sea'],
    ['1f3c0', '1f45f'],
  ],
  language: [
    ['cafe', 'map'],
    ['1f4ac', '1f30f'],
  ],
}
/**
 * Rim light and shade for `figure`, by place; places not listed get the same pair that `figure`
 * has as its defaults.
 */
const lights = {
  desk: ['#d9c9ff', '#2a1a6b'],
  stage: ['#ffd3e6', '#43106b'],
  skyline: ['#ffd0c2', '#231a5c'],
  bedroom: ['#ffe6b5', '#2b2666'],
  cinema: ['#ffd7ea', '#23153f'],
  rain: ['#d6ecff', '#2a3c66'],
}
/**
 * Skills whose people may wear a headset.
 */
const games = [
  'canyon',
  'island',
  'party',
  'starchess',
  'racing',
  'hide',
  'towers',
  'squad',
  'blocks',
  'raid',
  'cabin',
]

const [width, height] = [640, 800]

/** Near, at the table, or with room around; `prop` is the thing beside. */
const framings = [
  { scale: 1.2, x: 30, y: 304, prop: { x: 206, floor: 628, size: 178 } },
  { scale: 1.5, x: 12, y: 330, prop: { x: 226, floor: 640, size: 150 } },
  { scale: 1.02, x: 84, y: 330, prop: { x: 170, floor: 636, size: 236 } },
  { scale: 1.32, x: 58, y: 318, prop: { x: 210, floor: 250, size: 140 } },
  { scale: 1.1, x: -6, y: 316, prop: { x: 4, floor: 660, size: 190 } },
]

/** Somebody where they offer a skill. `take` 0 and 1 show them on two days. */
export function portrait({ number, isFemale, skillId }, take) {
  const [places, things] = settings[skillId]
  // Place, backdrop, side, tilt and prop draw from the same dice in turn, so a backdrop that rolls
  // once more changes what follows it.
  const d = dice(number * 101 + take * 17)
  const name = d.pick(places)
  const { behind, front } = backdrops[name](width, height, d)
  const [light, shade] = lights[name] ?? ['#ffffff', '#6b5bd6']
  // Mirrors the whole scene. In the first framing the person stands at x 290 and the prop at 526,
  // or at 350 and 114 when `side` is -1.
  const side = d.roll() < 0.5 ? -1 : 1
  const look = lookOf(number, isFemale, games.includes(skillId), take)
  // Two successive takes get neighbouring framings: number 2 gives 6 % 5 = 1, then 2.
  const { scale, x, y, prop } = framings[(number * 3 + take) % framings.length]
  // Men, whose clothes are drawn wider, are held to a scale of 1.3, so the framing of 1.5 shrinks
  // to that.
  const near = isFemale ? scale : Math.min(scale, 1.3)
  // The backdrop is enlarged by 1.12 around 320 320, so one of full size reaches 38 past the left,
  // right and upper edges and the faded rim of the blur stays out of sight.
  return svg(
    width,
    height,
    `<defs><filter id="soft" x="-5%" y="-5%" width="110%" height="110%"><feGaussianBlur stdDeviation="4.5"/></filter>${linear(
      'dusk',
      [
        ['#1a1036', 0],
        ['#1a1036', 0, 0.6],
        ['#1a1036', 0.34],
      ],
    )}</defs>
<g filter="url(#soft)" transform="translate(${width / 2} ${height * 0.4}) scale(${side * 1.12} 1.12) translate(${-width / 2} ${-height * 0.4})">${behind}${front}</g>
<g transform="translate(${width / 2 - side * x} ${y}) rotate(${side * d.roll(1, 6)} 0 120) scale(${side * near} ${near})">${figure(look, { light, shade })}</g>
<rect width="${width}" height="${height}" fill="url(#dusk)"/>
${thing(d.pick(things), { ...prop, x: width / 2 + side * prop.x, angle: side * d.roll(6, 16), isFlat: false })}`,
  )
}

/**
 * Number 9 takes 9 % 7 = 2, the third pair.
 */
const grounds = [
  ['#ffe0e8', '#ffa9bd'],
  ['#d9efff', '#8fc6f5'],
  ['#dbf7e4', '#86d9a4'],
  ['#ebe4ff', '#b7a3f2'],
  ['#fff1cf', '#f9c866'],
  ['#d8f6f3', '#7fd3cc'],
  ['#ffe6d6', '#ffab85'],
]

/** The same person's avatar. */
export function face({ number, isFemale, skillId }) {
  // Without a `take` the look is that of portrait 0, so clothes and mouth match it.
  const look = lookOf(number, isFemale, games.includes(skillId))
  // At scale 0.6 the hem of the clothes falls near y 407, well below the picture's 256, so no
  // lower edge shows.
  return svg(
    256,
    256,
    `<defs>${linear('ground', grounds[number % grounds.length])}</defs><rect width="256" height="256" fill="url(#ground)"/><circle cx="128" cy="112" r="104" fill="#fff" opacity=".3"/>
<g transform="translate(128 128) scale(.6)">${figure(look)}</g>`,
  )
}
