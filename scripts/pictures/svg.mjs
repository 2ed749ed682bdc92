/** Small words for drawing. */

export const svg = (width, height, content) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`

const stops = (colours) =>
  colours
    .map((colour, at) => {
      const [value, opacity = 1, offset = at / Math.max(1, colours.length - 1)] = [colour].flat()
      return `<stop offset="${offset}" stop-color="${value}" stop-opacity="${opacity}"/>`
    })
    .join('')

/** Colours are "#rrggbb" or ["#rrggbb", opacity, offset]. */
export const linear = (id, colours, vector = 'x2="0" y2="1"') =>
  `<linearGradient id="${id}" ${vector}>${stops(colours)}</linearGradient>`

export const radial = (id, colours, vector = '') =>
  `<radialGradient id="${id}" ${vector}>${stops(colours)}</radialGradient>`

const channels = (colour) => [1, 3, 5].map((at) => Number.parseInt(colour.slice(at, at + 2), 16))

/** A colour between two others. */
export function mix(from, to, share) {
  const [a, b] = [channels(from), channels(to)]
  const value = a.map((channel, at) => Math.round(channel + (b[at] - channel) * share))
  return `#${value.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`
}

export const darker = (colour, share) => mix(colour, '#1b1033', share)
export const lighter = (colour, share) => mix(colour, '#ffffff', share)

/** Throws that come out the same for the same seed. */
export function dice(seed) {
  let state = Math.imul(seed, 0x9e3779b1)
  const next = () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296
  }
  return {
    roll: (from = 0, to = 1) => from + (to - from) * next(),
    pick: (list) => list[Math.floor(next() * list.length)],
  }
}

export const many = (count, make) => Array.from({ length: count }, (_, at) => make(at)).join('')
