import { backdrops } from './backdrops.mjs'
import { dice, svg } from './svg.mjs'
import { thing } from './things.mjs'

const size = 640

/** How large the first thing is, where that isn't half the picture. */
const heroes = { skyline: 0.34, map: 0.44, sofa: 0.56, table: 0.58, cafe: 0.5, bedroom: 0.4, cinema: 0.5 }

/** Small things that happen to lie about. */
const around = {
  table: ['1f375', '1f952', '1f34a', '1f95b', '1f9c2'],
  cafe: ['1f36a', '1f95b', '1f4f1', '1f33c'],
  sofa: ['1f9f6', '1f3be', '1f4d6', '1f3ae'],
  desk: ['1f964', '1f3a7', '1f36b', '1f47e'],
  stage: ['1f3b6', '1f339', '1f4a1'],
  sea: ['1f41a', '1f576-fe0f', '1f3d0'],
  map: ['1f3ab', '1f4f7', '1f9e2'],
  mountain: ['1f33f', '1f525', '1f97e'],
  rain: ['1f56f-fe0f', '1f4d6', '1fab4'],
  park: ['1f43f-fe0f', '1f9fa', '1f343'],
  study: ['2615', '1f34e', '1f58a-fe0f'],
  party: ['1f381', '1f9c1', '1f389'],
  snow: ['26f8-fe0f', '1f9e4', '1f98a'],
  flowers: ['1f98b', '1f41d', '1f407'],
  bedroom: ['1f9e6', '1f4d6', '1f95b'],
}

/** A picture for a post: "sea 1f334 1f41a" is a palm and a shell at the sea. */
export function scene(words, seed) {
  const d = dice(seed)
  const [name, ...given] = words.split(' ')
  const extra =
    given.length === 1 && around[name] && d.roll() < 0.62
      ? [d.pick(around[name].filter((code) => !given.includes(code)))]
      : []
  const codes = [...given, ...extra]
  const { behind, front, floor } = backdrops[name](size, size, d)
  const isTurned = d.roll() < 0.5 && name !== 'desk' && name !== 'study'
  const zoom = d.roll() < 0.3 ? d.roll(1.2, 1.36) : d.roll(1, 1.14)
  const hero = size * (heroes[name] ?? 0.48) * d.roll(0.92, 1.1)
  const side = d.roll() < 0.5 ? -1 : 1
  const x = size * (0.5 - side * (codes.length > 1 ? d.roll(0.08, 0.13) : d.roll(0, 0.05)))
  const isFlat = name !== 'map'
  const things = codes.map((code, at) => {
    const angle = d.roll(-8, 8)
    if (at === 0) return thing(code, { x, floor, size: hero, angle, isFlat })
    const share = extra.length > 0 ? 0.4 : 0.55
    return thing(code, {
      x: x + side * hero * 0.72,
      floor: floor + size * 0.025,
      size: hero * share,
      angle,
      isFlat,
    })
  })
  return svg(
    size,
    size,
    `<g transform="translate(${size / 2} ${floor}) scale(${zoom}) translate(${-size / 2} ${-floor})"><g ${isTurned ? `transform="translate(${size} 0) scale(-1 1)"` : ''}>${behind}</g>${things.join('')}${front}</g>`,
  )
}
