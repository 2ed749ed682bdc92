/*
 * Encodes a movie as protobuf by hand and compresses it with zlib. Small helpers each return a
 * Buffer for one field, and messages are built by nesting them, so a length is known before it is
 * written. Zero numbers are left out, since a reader takes a missing field as zero.
 */
import { deflateSync } from 'node:zlib'

/**
 * A varint: seven bits a byte, lowest first, with the high bit set while more follow. 300 gives
 * 172, 2.
 */
const integer = (value) => {
  const bytes = []
  for (let rest = value >>> 0; ; rest >>>= 7) {
    if (rest < 128) return Buffer.from([...bytes, rest])
    bytes.push((rest & 127) | 128)
  }
}
/**
 * The tag holds number and wire type: field 2 with type 2 gives 18.
 */
const field = (number, wireType, value) => Buffer.concat([integer((number << 3) | wireType), value])
const bytes = (number, content) => {
  const value = Buffer.isBuffer(content) ? content : Buffer.from(content)
  return field(number, 2, Buffer.concat([integer(value.length), value]))
}
const message = (number, ...fields) => bytes(number, Buffer.concat(fields))
const int = (number, value) => (value === 0 ? Buffer.alloc(0) : field(number, 0, integer(value)))
const float = (number, value) => {
  const four = Buffer.alloc(4)
  // Digits that nobody sees would only make the file larger.
  four.writeFloatLE(Math.round(value * 1000) / 1000)
  return value === 0 ? Buffer.alloc(0) : field(number, 5, four)
}
const floats = (number, ...values) =>
  message(number, ...values.map((value, index) => float(index + 1, value)))

/** A movie in the SVGA format. The sprites' pictures are PNG files, the sound an MP3 file. */
export function writeSvga({ width, height, framesPerSecond, frameCount, sprites, pictures, sound }) {
  const media = [...pictures].map(([key, png]) => message(3, bytes(1, key), bytes(2, png)))
  const movie = [
    bytes(1, '2.0'),
    message(2, float(1, width), float(2, height), int(3, framesPerSecond), int(4, frameCount)),
    ...media,
    ...sprites.map(writeSprite),
  ]
  // The sound lies among the pictures under the key 'sound', so no picture may have that key.
  if (sound) {
    movie.push(message(3, bytes(1, 'sound'), bytes(2, sound)))
    movie.push(message(5, bytes(1, 'sound'), int(3, frameCount)))
  }
  return deflateSync(Buffer.concat(movie), { level: 9 })
}

/**
 * A falsy frame still writes an empty message, which keeps later frames at their index.
 */
const writeSprite = ({ imageKey, matteKey = '', width, height, dot, frames }) =>
  message(
    4,
    bytes(1, imageKey),
    ...frames.map((frame, index) =>
      frame
        ? message(
            2,
            float(1, frame.alpha),
            floats(2, 0, 0, width, height),
            floats(3, ...frame.matrix),
            ...(dot ? [writeDot(dot, index > 0 && frames[index - 1])] : []),
          )
        : message(2),
    ),
    ...(matteKey ? [bytes(3, matteKey)] : []),
  )

/**
 * A dot right after a drawn frame only says "keep the shape"; after an empty frame it is written
 * whole again.
 */
function writeDot({ radius, color, isSquare }, isSameAsBefore) {
  if (isSameAsBefore) return message(5, int(1, 3))
  const outline = isSquare
    ? [int(1, 1), floats(3, -radius, -radius, radius * 2, radius * 2, radius / 3)]
    : [int(1, 2), floats(4, 0, 0, radius, radius)]
  return message(5, ...outline, message(10, floats(1, ...color, 1)))
}
