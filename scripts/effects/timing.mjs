import { sparkle } from './drawings.mjs'

/** When and how things move in a scene. */

export const between = (from, to, at) => Math.min(1, Math.max(0, (at - from) / (to - from)))
export const smooth = (t) => t * t * (3 - 2 * t)
/** Goes a little past its end and comes back. */
export const spring = (t) => 1 + 2.7 * (t - 1) ** 3 + 1.7 * (t - 1) ** 2
export const mix = (from, to, t) => from + (to - from) * t
/** In at the start, out at the end. */
export const visible = (at, start, end, fade = 0.3) =>
  smooth(between(start, start + fade, at)) * (1 - smooth(between(end - fade, end, at)))

/** The same numbers at every run. */
export function dice(seed) {
  let state = seed
  return (from = 0, to = 1) => {
    state = (state * 16807) % 2147483647
    return mix(from, to, state / 2147483647)
  }
}

export const many = (count, make) => Array.from({ length: count }, (_, index) => make(index))

export function twinkles(count, { seed, x, y, start, end }) {
  const roll = dice(seed)
  const picture = sparkle()
  return many(count, () => {
    const [px, py, size, phase] = [roll(...x), roll(...y), roll(0.4, 1.1), roll(0, 0.8)]
    return {
      picture,
      at: (s) => {
        const beat = (s - start + phase) % 0.8
        const alpha = visible(s, start, end) * Math.sin((beat / 0.8) * Math.PI)
        return alpha > 0 && { x: px, y: py, scale: size * (0.5 + alpha / 2), angle: 20 * beat, alpha }
      },
    }
  })
}
