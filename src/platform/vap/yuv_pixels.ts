import type { VapLayout } from './vap_layout'

export interface Plane {
  readonly offset: number
  readonly stride: number
}

/** How much of the two colour differences red, green and blue hold, in 1/256. */
const weights = {
  bt601: [409, -100, -208, 516],
  bt709: [459, -55, -136, 541],
} as const

const byte = (value: number) => Math.min(255, Math.max(0, value))
/** Brightness goes from 16 to 235 in a video. */
const stretch = (value: number) => (value - 16) * 298 + 128

// Looking a result up takes less time than computing and clamping it. Sums reach a little below 0 and above 255.
const BELOW = 384
const clamped = Uint8Array.from({ length: 1024 }, (_, sum) => byte(sum - BELOW))
const lights = Int32Array.from({ length: 256 }, (_, value) => stretch(value) + (BELOW << 8))
const alphas = Uint32Array.from({ length: 256 }, (_, value) => byte(stretch(value) >> 8) << 24)

interface Row {
  readonly light: number
  readonly blue: number
  readonly red: number
  readonly opacity: number
  readonly target: number
}

/**
 * Turns a frame of brightness and colour differences (the latter at half size) into pixels whose opacity is the
 * brightness of the frame's other part. It does so for a million pixels sixty times a second.
 */
export function toPixels(
  bytes: Uint8Array,
  [light, blue, red]: readonly [Plane, Plane, Plane],
  { colors, opacity }: VapLayout,
  isBt709: boolean,
  pixels: Uint8ClampedArray,
): void {
  const target = new Uint32Array(pixels.buffer)
  const opacityColumns = Uint16Array.from({ length: colors.width }, (_, x) =>
    Math.floor(opacity.x + ((x + 0.5) * opacity.width) / colors.width),
  )
  for (let y = 0; y < colors.height; y++) {
    const opacityY = Math.floor(opacity.y + ((y + 0.5) * opacity.height) / colors.height)
    const row: Row = {
      light: light.offset + (colors.y + y) * light.stride + colors.x,
      blue: blue.offset + ((colors.y + y) >> 1) * blue.stride,
      red: red.offset + ((colors.y + y) >> 1) * red.stride,
      opacity: light.offset + opacityY * light.stride,
      target: y * colors.width,
    }
    paintRow(bytes, row, colors.x, opacityColumns, isBt709 ? weights.bt709 : weights.bt601, target)
  }
}

/** A function of its own, because the browser makes fast what is called often: so already the first frame is. */
function paintRow(
  bytes: Uint8Array,
  row: Row,
  left: number,
  opacityColumns: Uint16Array,
  [redByRed, greenByBlue, greenByRed, blueByBlue]: readonly [number, number, number, number],
  target: Uint32Array,
): void {
  let r = 0
  let g = 0
  let b = 0
  for (let x = 0; x < opacityColumns.length; x++) {
    // Two neighbours share their colour differences.
    if (x === 0 || ((left + x) & 1) === 0) {
      const u = bytes[row.blue + ((left + x) >> 1)]! - 128
      const v = bytes[row.red + ((left + x) >> 1)]! - 128
      r = redByRed * v
      g = greenByBlue * u + greenByRed * v
      b = blueByBlue * u
    }
    const alpha = alphas[bytes[row.opacity + opacityColumns[x]!]!]!
    const base = lights[bytes[row.light + x]!]!
    target[row.target + x] =
      alpha === 0
        ? 0
        : alpha |
          (clamped[(base + b) >> 8]! << 16) |
          (clamped[(base + g) >> 8]! << 8) |
          clamped[(base + r) >> 8]!
  }
}

/** The same for a frame that is made of pixels, four bytes each. */
export function cutPixels(
  bytes: Uint8Array,
  { offset, stride }: Plane,
  { colors, opacity }: VapLayout,
  first: 'red' | 'blue',
  pixels: Uint8ClampedArray,
): void {
  const [red, blue] = first === 'red' ? [0, 2] : [2, 0]
  let target = 0
  for (let y = 0; y < colors.height; y++) {
    const opacityY = Math.floor(opacity.y + ((y + 0.5) * opacity.height) / colors.height)
    let from = offset + (colors.y + y) * stride + colors.x * 4
    for (let x = 0; x < colors.width; x++, from += 4, target += 4) {
      const opacityX = Math.floor(opacity.x + ((x + 0.5) * opacity.width) / colors.width)
      pixels[target] = bytes[from + red]!
      pixels[target + 1] = bytes[from + 1]!
      pixels[target + 2] = bytes[from + blue]!
      pixels[target + 3] = bytes[offset + opacityY * stride + opacityX * 4]!
    }
  }
}
