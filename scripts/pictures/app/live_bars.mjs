import { picture } from './picture.mjs'

/** How high each bar stands at each quarter of the time. */
const heights = [
  [35, 100, 50, 80],
  [100, 40, 90, 30],
  [55, 85, 30, 100],
]
const frameCount = 24

/** Three white bars that move with a voice, and begin again where they end. */
export const liveBars = {
  frameMs: 50,
  frames: Array.from({ length: frameCount }, (_, frame) => {
    const quarter = (frame * 4) / frameCount
    const way = (1 - Math.cos((quarter % 1) * Math.PI)) / 2
    const bars = heights.map((bar, at) => {
      const [from, to] = [bar[Math.floor(quarter)], bar[(Math.floor(quarter) + 1) % 4]]
      const height = ((from + (to - from) * way) / 100) * 8
      return `<rect x="${1.5 + at * 2.75}" y="${5 - height / 2}" width="1.5" height="${height}" rx="0.75" fill="#fff"/>`
    })
    return picture(10, 10, bars.join('')).svg
  }),
}
