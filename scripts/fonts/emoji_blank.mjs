import { writeFileSync } from 'node:fs'

// Makes the blank font in which a text field holds emoji: node scripts/fonts/emoji_blank.mjs
// The app's 142 emoji are the private characters from U+E001; each is an empty space of 1.45 em.

const em = 1000
const advance = 1450
const [ascent, descent] = [880, -120]
const [first, last] = [0xe001, 0xe001 + 141]

const u16 = (...values) =>
  Buffer.concat(values.map((value) => Buffer.from([(value >> 8) & 255, value & 255])))
const u32 = (...values) => Buffer.concat(values.map((value) => u16(value >>> 16, value & 0xffff)))
const words = (text) => Buffer.from(text, 'utf16le').swap16()

const emojiGlyphs = Array.from({ length: last - first + 1 }, () => 1)
// One segment for the emoji and the closing one, then the glyph of each emoji.
const segments = u16(
  4,
  16 + 16 + emojiGlyphs.length * 2,
  0,
  4,
  4,
  1,
  0,
  last,
  0xffff,
  0,
  first,
  0xffff,
  0,
  1,
  4,
  0,
)
const names = [
  [1, 'App Emoji Blank'],
  [2, 'Regular'],
  [4, 'App Emoji Blank'],
  [6, 'AppEmojiBlank'],
]
const nameText = Buffer.concat(names.map(([, text]) => words(text)))
let nameAt = 0
const nameRecords = names.map(([id, text]) => {
  const record = u16(3, 1, 0x409, id, text.length * 2, nameAt)
  nameAt += text.length * 2
  return record
})

const tables = {
  'OS/2': Buffer.concat([
    u16(4, advance, 400, 5, 0, 650, 600, 0, 75, 650, 600, 0, 350, 50, 300, 0),
    Buffer.alloc(10),
    u32(0, 1 << 28, 0, 0),
    Buffer.from('NONE'),
    u16(0x40, first, last, ascent, descent, 0, ascent, -descent),
    u32(1, 0),
    u16(500, 700, 0, 32, 1),
  ]),
  cmap: Buffer.concat([u16(0, 1, 3, 1), u32(12), segments, u16(...emojiGlyphs)]),
  glyf: Buffer.alloc(4),
  head: Buffer.concat([
    u32(0x10000, 0x10000, 0, 0x5f0f3cf5),
    u16(0b1011, em),
    Buffer.alloc(16),
    u16(0, 0, 0, 0, 0, 8, 2, 0, 0),
  ]),
  hhea: Buffer.concat([u32(0x10000), u16(ascent, descent, 0, advance, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 2)]),
  hmtx: u16(500, 0, advance, 0),
  loca: u16(0, 0, 0),
  maxp: Buffer.concat([u32(0x10000), u16(2, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0)]),
  name: Buffer.concat([u16(0, names.length, 6 + names.length * 12), ...nameRecords, nameText]),
  post: Buffer.concat([u32(0x30000), Buffer.alloc(28)]),
}

const padded = (table) => Buffer.concat([table, Buffer.alloc((4 - (table.length % 4)) % 4)])

function checksum(table) {
  let sum = 0
  for (let at = 0; at < table.length; at += 4) sum = (sum + table.readUInt32BE(at)) >>> 0
  return sum
}

function build() {
  const entries = Object.entries(tables)
  let offset = 12 + entries.length * 16
  const directory = entries.map(([tag, table]) => {
    const entry = Buffer.concat([Buffer.from(tag), u32(checksum(padded(table)), offset, table.length)])
    offset += padded(table).length
    return entry
  })
  const searchRange = 16 * 2 ** Math.floor(Math.log2(entries.length))
  return Buffer.concat([
    u32(0x10000),
    u16(entries.length, searchRange, Math.log2(searchRange / 16), entries.length * 16 - searchRange),
    ...directory,
    ...entries.map(([, table]) => padded(table)),
  ])
}

// The whole file's checksum stands in one of its tables, and counts with that place empty.
tables.head.writeUInt32BE((0xb1b0afba - checksum(build())) >>> 0, 8)
writeFileSync('src/assets/emoji/blank.ttf', build())
