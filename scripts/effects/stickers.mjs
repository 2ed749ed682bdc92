import { emoji } from '../pictures/emoji.mjs'
import { drawing } from './drawing.mjs'

/**
 * What moves in the corner of a chat bubble: a third of its picture is enough, for text begins beside it. The first
 * picture decides where the corner is.
 */
const sticker = (code, at) => ({
  width: 96,
  height: 96,
  framesPerSecond: 12,
  seconds: 2,
  sprites: [
    {
      picture: drawing(64, `<image href="${emoji(code)}" x="-32" y="-32" width="64" height="64"/>`),
      at: (s) => ({ x: 48, y: 48, ...at(Math.sin(s * Math.PI), s) }),
    },
  ],
})

export const stickers = {
  star: sticker('2b50', (sway) => ({ scale: 0.8 - 0.14 * sway ** 2, angle: 14 * sway })),
  cat: sticker('1f431', (sway) => ({ scale: 0.98, angle: 9 * sway, y: 48 + 2 * sway ** 2 })),
  lantern: sticker('1f3ee', (sway) => ({ x: 48 - 6 * sway, scale: 0.95, angle: 11 * sway })),
}
