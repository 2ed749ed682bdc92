import { liveBars } from './app/live_bars.mjs'
import { appIcons } from './app_icons.mjs'
import { appPictures } from './app_pictures.mjs'
import { openPainter } from './painter.mjs'
import { worldPictures } from './world_pictures.mjs'

// Makes the app's pictures and those of the sandbox's world anew: node scripts/pictures/make.mjs [part of a path …]

const wanted = process.argv.slice(2)
const pictures = [...appIcons(), ...appPictures(), ...(await worldPictures())].filter(
  ([path]) => wanted.length === 0 || wanted.some((part) => path.includes(part)),
)

const movingBars = 'src/assets/home/tags/live_white.webp'

const painter = await openPainter()
for (const [path, draw, options] of pictures) await painter.paint(path, draw(), options)
if (wanted.length === 0 || wanted.some((part) => movingBars.includes(part))) {
  await painter.paintMoving(movingBars, liveBars, 30)
}
await painter.close()
