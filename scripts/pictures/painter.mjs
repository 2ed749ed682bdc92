/*
 * Launches one Chromium page and draws SVG strings on a canvas in it; Node writes the bytes that
 * come back to disk. The two paint methods share that page, so the browser stays open until
 * `close` is called. `draw` runs inside the page, the rest in Node.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { chromium } from 'playwright-core'
import { findChromium } from '../chromium.mjs'
import { movingPicture } from './moving_picture.mjs'

/** Turns SVG into picture files, in a browser. */
export async function openPainter() {
  const browser = await chromium.launch({ executablePath: await findChromium() })
  const page = await browser.newPage()
  return {
    /** Writes a .webp or .png file, `width` pixels wide, or an .svg file. Without a quality nothing is lost. */
    async paint(path, svg, { width, quality = 1 }) {
      mkdirSync(dirname(path), { recursive: true })
      if (path.endsWith('.svg')) return writeFileSync(path, `${svg}\n`)
      const type = path.endsWith('.png') ? 'image/png' : 'image/webp'
      // `draw` is sent to the page as source text, so it can use only its argument and the
      // browser's own globals.
      const data = await page.evaluate(draw, { svg, width, type, quality })
      writeFileSync(path, Buffer.from(data, 'base64'))
    },
    /** Writes a square .webp file that moves. */
    async paintMoving(path, { frames, frameMs }, width) {
      const pictures = []
      for (const svg of frames) {
        // Quality 1 makes Chromium write lossless WebP, whose VP8L chunk `movingPicture` looks
        // for.
        const data = await page.evaluate(draw, { svg, width, type: 'image/webp', quality: 1 })
        pictures.push(Buffer.from(data, 'base64'))
      }
      mkdirSync(dirname(path), { recursive: true })
      writeFileSync(path, movingPicture(pictures, { width, height: width, frameMs }))
    },
    close: () => browser.close(),
  }
}

async function draw({ svg, width, type, quality }) {
  const picture = new Image()
  picture.src = URL.createObjectURL(new Blob([svg], { type: 'image/svg+xml' }))
  await picture.decode()
  // A 640 by 800 SVG asked for at width 320 becomes 400 high.
  const height = Math.round((width * picture.naturalHeight) / picture.naturalWidth)
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  canvas.getContext('2d').drawImage(picture, 0, 0, width, height)
  URL.revokeObjectURL(picture.src)
  return canvas.toDataURL(type, quality).split(',')[1]
}
