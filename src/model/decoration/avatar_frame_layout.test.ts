/*
 * Checks where an avatar lands in a frame 40 wide. Each frame is drawn as raw pixels with round
 * holes, measured by `measureFrame` and laid out by `frameInsets`; when no frame is measured, the
 * fallback insets take over, as they must for the cases expected to be `usual`.
 */
import { expect, test } from 'vitest'
import { measureFrame } from '../../platform/image_edit/frame_hole'
import { fallbackFrameInsets, frameInsets } from './avatar_frame_layout'

interface Disc {
  readonly x: number
  readonly y?: number
  readonly across: number
}

/** A picture of 300 × 300 with an alpha everywhere, but round clear holes. */
function drawing(discs: readonly Disc[], alpha = 255) {
  const data = new Uint8ClampedArray(300 * 300 * 4)
  for (let pixel = 0; pixel < 300 * 300; pixel++) {
    // Half a pixel is added to measure from the pixel's centre.
    const isClear = discs.some(
      ({ x, y = 150, across }) =>
        Math.hypot((pixel % 300) + 0.5 - x, Math.floor(pixel / 300) + 0.5 - y) < across / 2,
    )
    // Only the fourth byte of each pixel, its alpha, is set. Holes get 24 rather than 0, so faint
    // pixels must count as clear; the last test relies on the same value.
    data[pixel * 4 + 3] = isClear ? 24 : alpha
  }
  return { width: 300, height: 300, data }
}

const usual = Object.values(fallbackFrameInsets(40)).map((inset) => inset.toFixed(2))

// The picture shrinks by 300 / 40 = 7.5. The first hole leaves 200 / 7.5 - 0.48 = 26.19 across,
// capped at 40 × 7 × 1.12 / 12 = 26.13, so each inset is 20 - 13.07 = 6.93.
test.each([
  ['in the middle', [{ x: 150, across: 200 }], ['6.93', '6.93', '6.93', '6.93']],
  ['aside, and no smaller than usual', [{ x: 120, across: 200 }], ['2.93', usual[1], usual[2], usual[3]]],
  [
    'in the larger of two, where a large frame has it',
    [
      { x: 60, across: 80 },
      { x: 200, across: 160 },
    ],
    ['16.24', '9.57', '2.91', '9.57'],
  ],
  ['as usual, when the hole is open to a side', [{ x: 50, across: 200 }], usual],
  ['as usual, when there are but small holes', [{ x: 150, across: 60 }], usual],
])('an avatar sits %s', (_, discs, insets) => {
  const frame = measureFrame(drawing(discs))
  const found = frame ? frameInsets(frame, 40) : fallbackFrameInsets(40)
  expect(Object.values(found).map((inset) => inset.toFixed(2))).toEqual(insets)
})

test('a picture with nothing to see is no frame', () => {
  expect(measureFrame(drawing([], 24))).toBeUndefined()
})
