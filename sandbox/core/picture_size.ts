/** A phone's browser needs four bytes for each pixel, however small the file is. */
const MOST_PIXELS = 50_000_000
/** It draws a moving picture anew many times a second. */
const MOST_MOVING_PIXELS = 4_000_000
/** A JPEG may come in several goes, each of which takes the time of a whole picture. Cameras and editors make ten. */
const MOST_SCANS = 100

/** Whether phones can draw a file, as its head tells. What is no picture doesn't matter to them. */
export function isDrawable(file: Buffer): boolean {
  const [width, height] = sizeIn(file) ?? [0, 0]
  if (isJpeg(file) && file.toString('latin1').split('\xff\xda').length > MOST_SCANS) return false
  return width * height <= (mayMove(file) ? MOST_MOVING_PIXELS : MOST_PIXELS)
}

const isJpeg = (file: Buffer): boolean => file.toString('latin1', 0, 2) === '\xff\xd8'

/** GIFs are there to move. The other kinds say so. */
const mayMove = (file: Buffer): boolean =>
  file.toString('latin1', 0, 3) === 'GIF' ||
  file.toString('latin1', 8, 12) === 'avis' ||
  (file.toString('latin1', 8, 16) === 'WEBPVP8X' && ((file[20] ?? 0) & 2) > 0) ||
  file.includes('\0\0\0\bacTL', 0, 'latin1')

/** Browsers go by the first bytes, whatever the file's name says. */
function sizeIn(file: Buffer): readonly [width: number, height: number] | undefined {
  if (file.length < 30) return undefined
  const name = (from: number, to: number) => file.toString('latin1', from, to)
  if (name(1, 4) === 'PNG') return [file.readUInt32BE(16), file.readUInt32BE(20)]
  if (name(0, 3) === 'GIF') return [file.readUInt16LE(6), file.readUInt16LE(8)]
  if (name(0, 2) === 'BM') return [file.readInt32LE(18), Math.abs(file.readInt32LE(22))]
  if (isJpeg(file)) return sizeInJpeg(file)
  if (name(8, 12) === 'WEBP') return sizeInWebp(file, name(12, 16))
  if (name(4, 8) === 'ftyp') return sizeInAvif(file)
  return undefined
}

function sizeInWebp(file: Buffer, kind: string): readonly [number, number] {
  if (kind === 'VP8X') return [file.readUIntLE(24, 3) + 1, file.readUIntLE(27, 3) + 1]
  const bits = file.readUInt32LE(21)
  if (kind === 'VP8L') return [(bits & 0x3fff) + 1, ((bits >>> 14) & 0x3fff) + 1]
  return [file.readUInt16LE(26) & 0x3fff, file.readUInt16LE(28) & 0x3fff]
}

/** The largest of the sizes that stand in a file after such bytes: a thumbnail may have one of its own. */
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

const sizeInAvif = (file: Buffer) =>
  largestAfter(file, /ispe\0{4}/g, (at) => [file.readUInt32BE(at), file.readUInt32BE(at + 4)])
