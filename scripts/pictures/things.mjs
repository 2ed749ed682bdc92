import { emoji } from './emoji.mjs'

/** A thing that stands on `floor` with its middle at `x`, and throws a shadow. */
export function thing(code, { x, floor, size, angle = 0, isFlat = true }) {
  const [left, top] = [x - size / 2, floor - size]
  const shadow = isFlat
    ? `<ellipse cx="${x}" cy="${floor - size * 0.04}" rx="${size * 0.4}" ry="${size * 0.075}" fill="#1d1236" opacity=".28"/>`
    : ''
  return `${shadow}<image href="${emoji(code)}" x="${left}" y="${top}" width="${size}" height="${size}" transform="rotate(${angle} ${x} ${floor - size / 2})" style="filter:drop-shadow(0 ${size * 0.03}px ${size * 0.05}px #1d123655)"/>`
}
