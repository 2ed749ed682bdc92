import { drawing, shade, star } from './drawing.mjs'
import { crown, flame, petal, puff, rocket, rose, shine } from './drawings.mjs'
import { whale } from './mount_drawings.mjs'
import { between, dice, many, mix, twinkles } from './timing.mjs'

/** What flies in with somebody who enters a room: an emblem on the left, the name in the empty part on the right. */

const gold = ['#fff2b3', '#ffc53d', '#e08a00']

const evenly = (colors) => colors.map((color, at) => [at / (colors.length - 1), color])
const shades = (ground, metal, along) =>
  shade('ground', evenly(ground), along) + shade('orb', evenly(ground)) + shade('metal', evenly(metal))

function plate(ground, metal = gold) {
  return drawing(
    936,
    `<path d="M-330-74H352L404-46 440 0 404 46 352 74H-330Z" fill="url(#ground)" stroke="url(#metal)" stroke-width="6" stroke-linejoin="round"/>
    <path d="M-230-60H346L390-36 414-6Q200-34-230-14Z" fill="#fff" opacity=".16"/>
    <path d="M-222 58H346L392 36" fill="none" stroke="url(#metal)" stroke-width="2" opacity=".7"/>
    <path d="M430-26 456 0 430 26 404 0Z" fill="url(#metal)" stroke="#fff" stroke-width="2"/><path d="M430-12 442 0 430 12 418 0Z" fill="${ground[0]}"/>
    ${[-40, 60, 160, 260].map((x, at) => `<path d="${star(at % 2 ? 9 : 13, 0.25)}" transform="translate(${x} ${at % 2 ? -58 : 58})" fill="#fff" opacity=".55"/>`).join('')}
    <circle cx="-318" r="108" fill="url(#orb)" stroke="url(#metal)" stroke-width="9"/><circle cx="-318" r="94" fill="none" stroke="#fff" stroke-opacity=".35" stroke-width="2"/>
    ${[-90, -45, 0, 45, 90, 135, 180, 225].map((angle) => `<circle cx="${-318 + 108 * Math.cos((angle * Math.PI) / 180)}" cy="${108 * Math.sin((angle * Math.PI) / 180)}" r="6" fill="#fff" stroke="${metal[2]}" stroke-width="2"/>`).join('')}`,
    shades(ground, metal, 'gradientUnits="userSpaceOnUse" x1="-330" y1="0" x2="440" y2="0"'),
    { height: 280 },
  )
}

/** A ribbon for the mall's shelf, where a banner would be too small to be seen. */
const ribbon = (ground, metal = gold) =>
  drawing(
    240,
    `<path d="M-112-6-88 20-112 46H-54V-6ZM112-6 88 20 112 46H54V-6Z" fill="${ground[2]}" stroke="url(#metal)" stroke-width="4" stroke-linejoin="round"/>
    <path d="M-92-22H92V34Q0 52-92 34Z" fill="url(#ground)" stroke="url(#metal)" stroke-width="4" stroke-linejoin="round"/>
    <circle r="76" fill="url(#orb)" stroke="url(#metal)" stroke-width="7"/><circle r="66" fill="none" stroke="#fff" stroke-opacity=".4" stroke-width="2"/>
    ${[0, 60, 120, 180, 240, 300].map((angle) => `<circle cy="-76" r="5" fill="#fff" stroke="${metal[2]}" stroke-width="2" transform="rotate(${angle})"/>`).join('')}`,
    shades(ground, metal, 'x1="0" x2="1"'),
    { detail: 1 },
  )

const middle = { x: 468, y: 140 }
const emblem = { x: 150, y: 140 }
const SECONDS = 2.4
const sway = (s, times = 1) => Math.sin((s / SECONDS) * Math.PI * 2 * times)

/** Light runs over the plate, and whatever is masked stays on it. */
const banner = (colors, sprites, picture = plate(...colors)) => ({
  width: 936,
  height: 280,
  framesPerSecond: 20,
  seconds: SECONDS,
  sprites: [
    { picture, at: () => middle },
    { picture, isMatte: true, at: () => middle },
    ...sprites,
    {
      picture: shine(),
      isMasked: true,
      at: (s) => ({ x: mix(-100, 1040, between(0.5, 1.6, s)), y: 140, alpha: 0.6 }),
    },
    ...twinkles(5, { seed: 6, x: [260, 900], y: [60, 220], start: -1, end: 6 }),
  ],
})

/** Things that cross the plate, over and over. */
function drifting(picture, count, seed, placeAt) {
  const roll = dice(seed)
  return many(count, (index) => {
    const [phase, place, size] = [index / count, roll(), roll()]
    return { picture, isMasked: true, at: (s) => placeAt((s / SECONDS + phase) % 1, place, size) }
  })
}

const colors = {
  crown: [['#9a6bff', '#5b36d6', '#32149c']],
  whale: [
    ['#5cc8ff', '#2f7bf0', '#1b3fae'],
    ['#f4fdff', '#a9e4ff', '#4aa3e8'],
  ],
  rocket: [['#ff9a4d', '#e8375c', '#7a1f8f']],
  rose: [['#ff9cc0', '#ea4c89', '#a3195b']],
}

const climb = (s) => ({ x: emblem.x + 5 * sway(s), y: emblem.y - 5 * sway(s) })

export const entryBanners = {
  crown: banner(colors.crown, [
    { picture: crown(), at: (s) => ({ ...emblem, scale: 0.4, angle: 5 * sway(s) }) },
  ]),

  whale: banner(colors.whale, [
    ...drifting(puff(), 8, 3, (t, place, size) => ({
      x: mix(280, 880, place),
      y: mix(220, 60, t),
      scale: mix(0.08, 0.2, size),
      alpha: 0.8 * Math.sin(t * Math.PI),
    })),
    {
      picture: whale(),
      at: (s) => ({ x: emblem.x + 4, y: emblem.y + 6 * sway(s), scale: 0.34, angle: 5 * sway(s, 1) }),
    },
  ]),

  rocket: banner(colors.rocket, [
    ...drifting(flame(), 7, 8, (t, place, size) => ({
      x: mix(960, 240, t),
      y: mix(86, 194, place),
      scale: mix(0.14, 0.26, size),
      angle: -90,
      alpha: 0.55 * Math.sin(t * Math.PI),
    })),
    {
      picture: flame(),
      at: (s) => ({ x: climb(s).x - 50, y: climb(s).y + 50, angle: 45, scale: 0.34 + 0.04 * sway(s, 8) }),
    },
    { picture: rocket(), at: (s) => ({ ...climb(s), scale: 0.34, angle: 45 }) },
  ]),

  rose: banner(colors.rose, [
    ...drifting(petal(), 10, 15, (t, place, size) => ({
      x: mix(260, 900, place) - 60 * t,
      y: mix(40, 240, t),
      scale: mix(0.35, 0.7, size),
      stretch: Math.cos(t * 9 + place * 6) || 0.01,
      angle: 300 * t + 360 * place,
      alpha: 0.85 * Math.sin(t * Math.PI),
    })),
    { picture: rose(), at: (s) => ({ ...emblem, scale: 0.42 + 0.015 * sway(s), angle: 8 * sway(s) }) },
  ]),
}

const emblemOf = (name, picture, place) => ({
  width: 240,
  height: 240,
  framesPerSecond: 1,
  sprites: [
    { picture: ribbon(...colors[name]), at: () => ({ x: 120, y: 120 }) },
    { picture, at: () => ({ x: 120, y: 120, ...place }) },
  ],
})

export const emblems = {
  crown: emblemOf('crown', crown(), { scale: 0.3 }),
  whale: emblemOf('whale', whale(), { scale: 0.23, x: 122 }),
  rocket: emblemOf('rocket', rocket(), { scale: 0.26, angle: 45 }),
  rose: emblemOf('rose', rose(), { scale: 0.3 }),
}
