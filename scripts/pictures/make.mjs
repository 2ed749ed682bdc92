import { mkdirSync, writeFileSync } from 'node:fs'
import { appPictures } from './app_pictures.mjs'
import { liveBars } from './live_bars.mjs'
import { openPainter } from './painter.mjs'

// Makes the app's pictures anew: node scripts/pictures/make.mjs [part of a path …]

const wanted = process.argv.slice(2)
const isWanted = (path) => wanted.length === 0 || wanted.some((part) => path.includes(part))
const painter = await openPainter()

for (const [path, { svg, width }] of Object.entries(appPictures).filter(([path]) => isWanted(path))) {
  // Four pixels a point: sharp on every phone.
  await painter.paint(`src/assets/${path}`, svg, { width: width * 4, quality: width > 50 ? 0.9 : 1 })
}
await painter.close()

mkdirSync('src/assets/home/tags', { recursive: true })
writeFileSync('src/assets/home/tags/live_white.json', JSON.stringify(liveBars()))
