/** A number as so many bytes, the lowest first. */
const bytes = (number, count) =>
  Uint8Array.from({ length: count }, (_, at) => Math.floor(number / 256 ** at) % 256)

function chunk(name, ...parts) {
  const content = Buffer.concat(parts)
  return Buffer.concat([
    Buffer.from(name),
    bytes(content.length, 4),
    content,
    Buffer.alloc(content.length % 2),
  ])
}

/** A WebP file's picture data, without what else a browser writes into it. */
function dotsOf(picture) {
  const at = picture.indexOf('VP8L')
  const length = picture.readUInt32LE(at + 4)
  return picture.subarray(at, at + 8 + length + (length % 2))
}

/** Puts WebP pictures of one size, without losses, into one that shows them in turn for ever. */
export function movingPicture(pictures, { width, height, frameMs }) {
  const size = [bytes(width - 1, 3), bytes(height - 1, 3)]
  const hasAlphaAndMoves = 0x12
  const replacesTheOneBefore = 0x02
  const frames = pictures.map((picture) =>
    chunk('ANMF', bytes(0, 6), ...size, bytes(frameMs, 3), bytes(replacesTheOneBefore, 1), dotsOf(picture)),
  )
  const head = [chunk('VP8X', bytes(hasAlphaAndMoves, 4), ...size), chunk('ANIM', bytes(0, 6))]
  return chunk('RIFF', Buffer.from('WEBP'), ...head, ...frames)
}
