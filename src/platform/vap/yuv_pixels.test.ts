import { expect, test } from 'vitest'
import { cutPixels, toPixels } from './yuv_pixels'

// Two pixels of colour on the left, one of opacity on the right, and one of nothing.
const width = 4
const layout = {
  videoWidth: width,
  videoHeight: 2,
  colors: { x: 0, y: 0, width: 2, height: 2 },
  opacity: { x: 2, y: 0, width: 1, height: 2 },
}

test('colours come from one part of the frame and their opacity from the other', () => {
  const light = [81, 235, 235, 16, 81, 16, 16, 16]
  // The colour differences of pure red, and of grey.
  const bytes = Uint8Array.from([...light, 90, 128, 240, 128])
  const planes = [
    { offset: 0, stride: width },
    { offset: 8, stride: 2 },
    { offset: 10, stride: 2 },
  ] as const
  const pixels = new Uint8ClampedArray(2 * 2 * 4)
  toPixels(bytes, planes, layout, false, pixels)
  const [red, bright, ...gone] = [0, 1, 2, 3].map((pixel) => [...pixels.slice(pixel * 4, pixel * 4 + 4)])
  expect(red?.map((part) => Math.round(part / 8) * 8)).toEqual([256, 0, 0, 256])
  expect(bright?.[3]).toBe(255)
  expect(gone).toEqual([
    [0, 0, 0, 0],
    [0, 0, 0, 0],
  ])
})

test.each(['red', 'blue'] as const)('the same goes for a frame of pixels that begin with %s', (first) => {
  const pixel = (red: number, green: number, blue: number) =>
    first === 'red' ? [red, green, blue, 255] : [blue, green, red, 255]
  const rows = [
    [pixel(250, 1, 2), pixel(3, 240, 4), pixel(128, 128, 128), pixel(9, 9, 9)],
    [pixel(5, 6, 230), pixel(7, 8, 9), pixel(0, 0, 0), pixel(9, 9, 9)],
  ]
  const pixels = new Uint8ClampedArray(2 * 2 * 4)
  cutPixels(Uint8Array.from(rows.flat(2)), { offset: 0, stride: width * 4 }, layout, first, pixels)
  expect([...pixels]).toEqual([250, 1, 2, 128, 3, 240, 4, 128, 5, 6, 230, 0, 7, 8, 9, 0])
})
