import { sizeOf } from './picture_size'

/** Edges in pixels. Right and bottom lie one past the last pixel. */
export interface PixelBounds {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

export type Pixels = Pick<ImageData, 'width' | 'height' | 'data'>

/** Whether a pixel counts as seen when its alpha, up to 255, is above that. */
export const isSeen = ({ data }: Pixels, pixel: number, above: number): boolean =>
  data[pixel * 4 + 3]! > above

/** Around all that can be seen of a picture; undefined when that is nothing. */
export function visibleBounds(pixels: Pixels, above = 0): PixelBounds | undefined {
  const { width, height } = pixels
  let [left, top, right, bottom] = [width, height, 0, 0]
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      if (!isSeen(pixels, y * width + x, above)) continue
      left = Math.min(left, x)
      right = Math.max(right, x + 1)
      top = Math.min(top, y)
      bottom = y + 1
    }
  }
  return bottom > 0 ? { left, top, right, bottom } : undefined
}

/** Undefined for a picture whose host lets pages show it but not read it. */
export function pixelsOf(picture: HTMLImageElement): Pixels | undefined {
  const { width, height } = sizeOf(picture)
  try {
    return drawn(picture, { left: 0, top: 0, right: width, bottom: height })?.getImageData(
      0,
      0,
      width,
      height,
    )
  } catch {
    return undefined
  }
}

/** The address of a picture that is a part of another one. Throws when that can't be read. */
export async function cutOut(picture: HTMLImageElement, part: PixelBounds): Promise<string> {
  const canvas = drawn(picture, part)!.canvas
  const blob = await new Promise<Blob | null>((done) => canvas.toBlob(done))
  return URL.createObjectURL(blob!)
}

function drawn(picture: HTMLImageElement, { left, top, right, bottom }: PixelBounds) {
  const canvas = document.createElement('canvas')
  canvas.width = right - left
  canvas.height = bottom - top
  const context = canvas.getContext('2d', { willReadFrequently: true })
  context?.drawImage(picture, -left, -top)
  return context
}
