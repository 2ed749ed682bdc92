/*
 * Turns scenes into image bytes with the help of a Chromium page. `layOut` works out the matrices
 * here in Node, and `installPainter` runs once in the page and leaves `window.painter` there.
 * Pictures must be loaded before anything is painted, since sprites name them by their index in
 * the list loaded last. A new load replaces that list, so finish or drop one run of `frames`
 * before starting another job, and call `close` at the end.
 */
import { chromium } from 'playwright-core'
import { findChromium } from '../chromium.mjs'

/** Draws scenes in a browser. */
export async function openStudio() {
  const browser = await chromium.launch({ executablePath: await findChromium() })
  const page = await browser.newPage()
  await page.evaluate(installPainter)
  const load = (drawings) => page.evaluate((all) => window.painter.load(all), drawings)
  return {
    /** One drawing as a PNG. */
    async picture(drawing, scale = 1) {
      await load([drawing])
      const { width, height } = drawing
      const matrix = [scale, 0, 0, scale, 0, 0]
      const frame = {
        width: width * scale,
        height: height * scale,
        sprites: [{ picture: 0, matrix, alpha: 1 }],
      }
      return Buffer.from(await page.evaluate((one) => window.painter.paint(one), frame), 'base64')
    },
    /** A scene's frames as PNGs. With `vap` each holds the colours and, half as large beside them, the opacity. */
    async *frames(scene, { vap = false } = {}) {
      // Sprites that share a picture object share one loaded image, because the set compares by
      // identity.
      const drawings = [...new Set(scene.sprites.map((sprite) => sprite.picture))]
      await load(drawings)
      const sprites = layOut(scene)
      for (let index = 0; index < frameCountOf(scene); index++) {
        // Hidden sprites drop out. `picture` becomes an index and `at` is blanked, since a
        // function can't be sent to the page.
        const visible = sprites.flatMap(({ sprite, frames }) =>
          frames[index]
            ? [{ ...frames[index], ...sprite, picture: drawings.indexOf(sprite.picture), at: undefined }]
            : [],
        )
        const frame = { ...scene, sprites: visible, vap }
        yield Buffer.from(await page.evaluate((one) => window.painter.paint(one), frame), 'base64')
      }
    },
    close: () => browser.close(),
  }
}

export const frameCountOf = ({ framesPerSecond, seconds }) => Math.round(framesPerSecond * seconds)

/** Where each sprite is in each frame, as a matrix from its top left corner. */
export function layOut(scene) {
  return scene.sprites.map((sprite) => ({
    sprite,
    frames: Array.from({ length: frameCountOf(scene) }, (_, index) => {
      // The last frame lies one step before `seconds`, so a loop doesn't show its first frame
      // twice.
      const place = sprite.at(index / scene.framesPerSecond)
      if (!place) return undefined
      const { x, y, scale = 1, stretch = 1, angle = 0, alpha = 1 } = place
      if (alpha <= 0.004 || scale <= 0) return undefined
      const [sin, cos] = [Math.sin((angle * Math.PI) / 180), Math.cos((angle * Math.PI) / 180)]
      const [a, b, c, d] = [cos * scale * stretch, sin * scale * stretch, -sin * scale, cos * scale]
      const [w, h] = sprite.dot ? [0, 0] : [sprite.picture.width / 2, sprite.picture.height / 2]
      // The shift puts the picture's middle on x and y. A picture 100 wide at scale 2 and x 200
      // starts at 200 - 2 * 50 = 100 and ends at 300. `stretch` works along the picture's own
      // width, before the turn. A dot has no picture, so its matrix starts at its middle.
      return { alpha: Math.min(1, alpha), matrix: [a, b, c, d, x - a * w - c * h, y - b * w - d * h] }
    }),
  }))
}

/** Runs in the page. */
function installPainter() {
  // Shared by `load` and `put`. The function is sent to the page as text, so it can't use anything
  // from this module.
  let pictures = []
  const canvasOf = (width, height) => {
    const context = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })
    context.imageSmoothingQuality = 'high'
    return context
  }
  const put = (context, { picture, matrix, alpha }) => {
    context.setTransform(...matrix)
    context.globalAlpha = alpha
    context.drawImage(pictures[picture], 0, 0)
    context.setTransform(1, 0, 0, 1, 0, 0)
    context.globalAlpha = 1
  }
  const drawScene = ({ width, height, sprites, background }) => {
    const context = canvasOf(width, height)
    if (background) {
      // The stops are spread evenly, three colours at 0, 0.5 and 1, so a background needs at least
      // two.
      const sky = context.createLinearGradient(0, 0, 0, height)
      for (const [index, color] of background.entries())
        sky.addColorStop(index / (background.length - 1), color)
      context.fillStyle = sky
      context.fillRect(0, 0, width, height)
    }
    const matte = sprites.find((sprite) => sprite.isMatte)
    for (const sprite of sprites) {
      if (sprite.isMatte) continue
      if (!sprite.isMasked) put(context, sprite)
      else if (matte) {
        // `destination-in` wipes whatever lies outside the matte, so the cut is made on a layer of
        // its own to spare what is already painted.
        const layer = canvasOf(width, height)
        put(layer, sprite)
        layer.globalCompositeOperation = 'destination-in'
        put(layer, matte)
        context.drawImage(layer.canvas, 0, 0)
      }
    }
    return context
  }
  /** Colours without their transparency, carried on past every edge, so that no dark seam shows. */
  const separate = (context) => {
    const { width, height } = context.canvas
    // Room for the colours, a gap of 8 and the opacity at half width: 750 becomes 750 + 8 + 375 =
    // 1133.
    const whole = canvasOf(width + width / 2 + 8, height)
    whole.filter = 'blur(6px)'
    // Each pass adds to the faint blurred edge: an opacity of 0.2 grows to about 0.67 after five,
    // enough to read a colour from.
    for (let layer = 0; layer < 5; layer++) whole.drawImage(context.canvas, 0, 0)
    whole.filter = 'none'
    const around = whole.getImageData(0, 0, width, height)
    const frame = context.getImageData(0, 0, width, height)
    const opacity = new ImageData(width, height)
    for (let at = 0; at < frame.data.length; at += 4) {
      const alpha = frame.data[at + 3]
      opacity.data.fill(alpha, at, at + 3)
      opacity.data[at + 3] = 255
      // Nearly transparent pixels hold too little colour of their own, so they take it from the
      // blurred copy.
      const colors = alpha > 24 ? frame.data : around.data
      for (let part = 0; part < 3; part++) frame.data[at + part] = colors[at + part]
      frame.data[at + 3] = 255
    }
    whole.fillStyle = '#000'
    whole.fillRect(0, 0, whole.canvas.width, height)
    whole.putImageData(frame, 0, 0)
    const grey = canvasOf(width, height)
    grey.putImageData(opacity, 0, 0)
    whole.drawImage(grey.canvas, width + 8, 0, width / 2, height / 2)
    return whole
  }
  window.painter = {
    async load(drawings) {
      pictures = await Promise.all(
        drawings.map(async ({ svg }) => {
          const image = new Image()
          image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`
          await image.decode()
          return image
        }),
      )
    },
    async paint(frame) {
      const context = drawScene(frame)
      // JPEG can't hold transparency, so it serves frames that have none; the others use the
      // default, PNG.
      const isOpaque = frame.vap || frame.background
      const blob = await (frame.vap ? separate(context) : context).canvas.convertToBlob(
        isOpaque ? { type: 'image/jpeg', quality: 0.97 } : undefined,
      )
      const bytes = new Uint8Array(await blob.arrayBuffer())
      let text = ''
      // The bytes go over in pieces, because spreading a large image into one call can exceed the
      // limit on arguments.
      for (let at = 0; at < bytes.length; at += 32768)
        text += String.fromCharCode(...bytes.subarray(at, at + 32768))
      return btoa(text)
    },
  }
}
