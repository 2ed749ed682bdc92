import { emoji } from '../emoji.mjs'
import { svg } from '../svg.mjs'

/** One of the app's own pictures, with its size in design points. */
export const picture = (width, height, content) => ({ width, svg: svg(width, height, content) })

export const font = 'font-family="Noto Sans CJK SC, PingFang SC, Microsoft YaHei, sans-serif"'
export const rounded = 'fill="none" stroke-linecap="round" stroke-linejoin="round"'

/** An emoji by itself, without a shadow. */
export const sign = (code, x, y, size, angle = 0) =>
  `<image href="${emoji(code)}" x="${x}" y="${y}" width="${size}" height="${size}" transform="rotate(${angle} ${x + size / 2} ${y + size / 2})"/>`
