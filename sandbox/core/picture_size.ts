/** A phone's browser needs four bytes for each pixel, however small the file is. */
const MOST_PIXELS = 50_000_000
/** A phone draws a moving picture anew many times a second. */
const MOST_MOVING_PIXELS = 4_000_000
/** A JPEG may come in several goes, each of which takes the time of a whole picture. Cameras and editors make ten. */
const MOST_SCANS = 100

/** Whether phones can draw a file, as its head tells. What is no picture doesn't matter to them. */
export function isDrawable(file: Buffer): boolean {
  if (isBmp(file) || isAvif(file)) return false
  const [width, height] = sizeIn(file) ?? [0, 0]
  if (isJpeg(file) && file.toString('latin1').split('\xff\xda').length > MOST_SCANS) return false
  return width * height <= (mayMove(file) ? MOST_MOVING_PIXELS : MOST_PIXELS)
}

const isJpeg = (file: Buffer): boolean => file.toString('latin1', 0, 2) === '\xff\xd8'

/** The app never sends BMP or AVIF: it turns them into JPEG. */
const isBmp = (file: Buffer): boolean => file.toString('latin1', 0, 2) === 'BM'

/** Voices are of the same family of files; its first part lists the kinds that a file is. */
function isAvif(file: Buffer): boolean {
  if (file.toString('latin1', 4, 8) !== 'ftyp') return false
  const end = file.readUInt32BE(0)
  return /avi[fs]/.test(file.toString('latin1', 8, end > 8 ? end : file.length))
}

/** GIFs are there to move. The other kinds say so. */
const mayMove = (file: Buffer): boolean =>
  file.toString('latin1', 0, 3) === 'GIF' ||
  (file.toString('latin1', 8, 16) === 'WEBPVP8X' && ((file[20] ?? 0) & 2) > 0) ||
  file.includes('\0\0\0\bacTL', 0, 'latin1')

/** Browsers go by the first bytes, whatever the file's name says. */
function sizeIn(file: Buffer): readonly [width: number, height: number] | undefined {
  if (file.length < 30) return undefined
  const name = (from: number, to: number) => file.toString('latin1', from, to)
  if (name(1, 4) === 'PNG') return [file.readUInt32BE(16), file.readUInt32BE(20)]
  if (name(0, 3) === 'GIF') return sizeInGif(file)
  if (isJpeg(file)) return sizeInJpeg(file)
  if (name(8, 12) === 'WEBP') return sizeInWebp(file, name(12, 16))
  return undefined
}

/** Browsers enlarge the screen that a GIF names to its first frame; later frames are cut. */
function sizeInGif(file: Buffer): readonly [number, number] {
  const byte = (at: number) => file[at] ?? 0
  const afterColours = (flags: number, at: number) => at + (flags & 0x80 ? 3 * 2 ** ((flags & 7) + 1) : 0)
  let at = afterColours(byte(10), 13)
  // Extensions come before the first frame, each in blocks that begin with their length, up to an empty one.
  while (byte(at) === 0x21) {
    at += 2
    while (byte(at) > 0) at += byte(at) + 1
    at++
  }
  const [width, height] = [file.readUInt16LE(6), file.readUInt16LE(8)]
  if (byte(at) !== 0x2c || at + 9 > file.length) return [width, height]
  const [left, top, frameWidth, frameHeight] = [1, 3, 5, 7].map((field) => file.readUInt16LE(at + field))
  return [Math.max(width, left! + frameWidth!), Math.max(height, top! + frameHeight!)]
}

function sizeInWebp(file: Buffer, kind: string): readonly [number, number] {
  if (kind === 'VP8X') return [file.readUIntLE(24, 3) + 1, file.readUIntLE(27, 3) + 1]
  const bits = file.readUInt32LE(21)
  if (kind === 'VP8L') return [(bits & 0x3fff) + 1, ((bits >>> 14) & 0x3fff) + 1]
  return [file.readUInt16LE(26) & 0x3fff, file.readUInt16LE(28) & 0x3fff]
}

/** The largest size that a file names behind `mark`: a thumbnail inside it may have one of its own. */
function largestAfter(
  file: Buffer,
  mark: RegExp,
  read: (at: number) => readonly [width: number, height: number],
): readonly [number, number] | undefined {
  const sizes = [...file.toString('latin1').matchAll(mark)]
    .map(({ index, 0: { length } }) => index + length)
    .filter((at) => at + 8 <= file.length)
    .map(read)
  return sizes.sort(([w1, h1], [w2, h2]) => w2 * h2 - w1 * h1)[0]
}

// biome-ignore lint/suspicious/noControlCharactersInRegex: these are bytes
const jpegFrame = /\xff[\xc0-\xcf]\0[\x0b\x11\x14]\x08/g
const sizeInJpeg = (file: Buffer) =>
  largestAfter(file, jpegFrame, (at) => [file.readUInt16BE(at + 2), file.readUInt16BE(at)])
