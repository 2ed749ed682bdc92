import type { PictureSize } from './picture_edit'
import { isSeen, type PixelBounds, type Pixels, visibleBounds } from './picture_pixels'

/** A frame's picture, what can be seen of it, and the hole that something is to sit in. */
export interface FrameMetrics {
  readonly size: PictureSize
  readonly hole: PixelBounds
  readonly visible: PixelBounds
}

/** Alpha up to this counts as clear. */
const clear = 24
/** A smaller hole, as a share of the picture, belongs to the drawing. */
const leastHole = 0.04

export function measureFrame(pixels: Pixels): FrameMetrics | undefined {
  const hole = largestHole(pixels)
  const visible = visibleBounds(pixels, clear)
  return hole && visible && { size: { width: pixels.width, height: pixels.height }, hole, visible }
}

/** Around the largest clear part that the drawing closes in; of equal ones the first from the top. */
function largestHole(pixels: Pixels): PixelBounds | undefined {
  const { width, height } = pixels
  const isDone = new Uint8Array(width * height)
  const waiting = new Uint32Array(width * height)
  let best: PixelBounds | undefined
  let most = Math.max(1, Math.round(width * height * leastHole)) - 1
  for (let start = 0; start < isDone.length; start++) {
    let count = 0
    const reach = (pixel: number) => {
      if (isDone[pixel] || isSeen(pixels, pixel, clear)) return
      isDone[pixel] = 1
      waiting[count++] = pixel
    }
    reach(start)
    let [left, top, right, bottom] = [width, height, 0, 0]
    for (let next = 0; next < count; next++) {
      const pixel = waiting[next]!
      const x = pixel % width
      const y = (pixel - x) / width
      left = Math.min(left, x)
      right = Math.max(right, x + 1)
      top = Math.min(top, y)
      bottom = Math.max(bottom, y + 1)
      if (x + 1 < width) reach(pixel + 1)
      if (x > 0) reach(pixel - 1)
      if (y + 1 < height) reach(pixel + width)
      if (y > 0) reach(pixel - width)
    }
    const isClosedIn = left > 0 && top > 0 && right < width && bottom < height
    if (count <= most || !isClosedIn) continue
    most = count
    best = { left, top, right, bottom }
  }
  return best
}
