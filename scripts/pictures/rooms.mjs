import { evenings } from './evenings.mjs'
import { dice, lighter, linear, many, radial, svg } from './svg.mjs'
import { thing } from './things.mjs'

/** The colours of each theme's covers. */
const themes = {
  night: ['#2b2f7a', '#7a6ff0'],
  neon: ['#3a1a8c', '#ff5fa8'],
  stage: ['#a3204f', '#ff9a5a'],
  forest: ['#0f5f5c', '#6fdc9a'],
  party: ['#e0528f', '#ffc06a'],
  sea: ['#1f7fc4', '#7fe3dc'],
}

/** Sound that spreads from what the room is about. */
export function roomCover({ themeId, things }, seed) {
  const size = 480
  const d = dice(seed * 13 + 4)
  const [deep, bright] = themes[themeId]
  const [hero, second] = things.split(' ')
  const side = d.roll() < 0.5 ? -1 : 1
  const x = size / 2 - side * 20
  const bars = 24
  return svg(
    size,
    size,
    `<defs>${linear('g', [deep, bright], d.pick(['x2="1" y2="1"', 'x1="1" x2="0" y2="1"', 'x2="0" y2="1"']))}${radial(
      'lamp',
      [
        ['#ffffff', 0.55],
        ['#ffffff', 0],
      ],
    )}</defs><rect width="${size}" height="${size}" fill="url(#g)"/>
${[215, 165, 115].map((r, at) => `<circle cx="${x}" cy="220" r="${r}" fill="#fff" opacity="${0.07 + at * 0.04}"/>`).join('')}<circle cx="${x}" cy="210" r="190" fill="url(#lamp)"/>
${many(26, () => `<circle cx="${d.roll(0, size)}" cy="${d.roll(0, size)}" r="${d.roll(2, 9)}" fill="${d.pick(['#fff', lighter(bright, 0.6), '#ffe9a8'])}" opacity="${d.roll(0.25, 0.85)}"/>`)}
<g fill="#fff">${many(bars, (at) => {
      const height =
        14 + 74 * Math.abs(Math.sin(at * 0.9 + seed)) * (0.5 + 0.5 * Math.sin((at / bars) * Math.PI))
      return `<rect x="${10 + at * 19.4}" y="${size - height}" width="11" height="${height + 10}" rx="5.5" opacity=".38"/>`
    })}</g>
${thing(second, { x: x + side * 150, floor: d.roll(170, 210), size: 120, angle: side * d.roll(8, 20), isFlat: false })}${thing(hero, { x, floor: 370, size: 268, angle: -side * d.roll(2, 9), isFlat: false })}`,
  )
}

/** What lies behind a whole room: calm and dark enough for white words. */
export const roomBackground = (themeId, seed) => svg(750, 1500, evenings[themeId](750, 1500, dice(seed)))
