import { expect, test } from 'vitest'
import { readSvgaMovie } from './svga_movie'

// A message's field is its number and type in one byte, then its value.
const field = (number: number, type: number, ...value: readonly number[]) => [(number << 3) | type, ...value]
const message = (number: number, ...fields: readonly (readonly number[])[]) => {
  const content = fields.flat()
  // A length above 127 takes a second byte.
  const length = content.length < 128 ? [content.length] : [(content.length & 127) | 128, content.length >> 7]
  return field(number, 2, ...length, ...content)
}
const text = (number: number, value: string) => message(number, [...new TextEncoder().encode(value)])
const float = (number: number, value: number) =>
  field(number, 5, ...new Uint8Array(new Float32Array([value]).buffer))
const floats = (number: number, ...values: readonly number[]) =>
  message(number, ...values.map((value, index) => (value === 0 ? [] : float(index + 1, value))))
const int = (number: number, value: number) => field(number, 0, value)

const params = message(2, float(1, 750), float(2, 500), int(3, 20), int(4, 2))

test('reads sprites, pictures and sounds', () => {
  const rect = message(
    5,
    int(1, 1),
    floats(3, 1, 2, 30, 40, 5),
    message(10, floats(1, 1, 0.5, 0, 0.5), floats(2, 0, 0, 0, 0), float(3, 2), int(5, 1)),
  )
  const movie = readSvgaMovie(
    Uint8Array.from([
      ...text(1, '2.0'),
      ...params,
      ...message(3, text(1, 'flower'), message(2, [7, 8, 9])),
      ...message(
        4,
        text(1, 'flower'),
        message(
          2,
          float(1, 0.5),
          floats(2, 0, 0, 60, 70),
          floats(3, 0, 1, -1, 0, 5, 6),
          text(4, 'M0 0L9 9Z'),
          rect,
        ),
        // The same shapes once more.
        message(2, float(1, 1), message(5, int(1, 3))),
        text(3, 'flower.matte'),
      ),
      ...message(5, text(1, 'bell'), int(2, 1), int(3, 2), int(4, 100)),
      // What this reader doesn't know is passed over.
      ...text(9, 'from a newer editor'),
    ]),
  )
  expect(movie).toMatchObject({ width: 750, height: 500, framesPerSecond: 20, frameCount: 2 })
  expect(movie.media.get('flower')).toEqual(Uint8Array.of(7, 8, 9))
  expect(movie.sounds).toEqual([{ audioKey: 'bell', startFrame: 1, endFrame: 2, startTimeMs: 100 }])
  const [sprite] = movie.sprites
  expect(sprite).toMatchObject({ imageKey: 'flower', matteKey: 'flower.matte' })
  const [first, second] = sprite?.frames ?? []
  // A quarter turn has no scale of its own; its zeros aren't written in the file.
  expect(first).toMatchObject({ alpha: 0.5, transform: [0, 1, -1, 0, 5, 6], clipPath: 'M0 0L9 9Z' })
  expect(first?.layout).toEqual({ x: 0, y: 0, width: 60, height: 70 })
  expect(first?.shapes[0]).toMatchObject({
    outline: { type: 'rect', x: 1, y: 2, width: 30, height: 40, cornerRadius: 5 },
    style: { fill: 'rgb(255 127.5 0 / 0.5)', stroke: undefined, strokeWidth: 2, lineJoin: 'round' },
  })
  expect(second?.shapes).toEqual(first?.shapes)
})

test('refuses what is cut off or no movie', () => {
  expect(() => readSvgaMovie(Uint8Array.from(params.slice(0, -3)))).toThrow()
  expect(() => readSvgaMovie(new Uint8Array())).toThrow('no SVGA movie')
  expect(() => readSvgaMovie(new TextEncoder().encode('<!doctype html><title>404</title>'))).toThrow()
})
