import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { readVapLayout } from './vap_layout'

const info = { videoW: 968, videoH: 1384, rgbFrame: [0, 0, 640, 1384], aFrame: [648, 0, 320, 692] }
const layout = {
  videoWidth: 968,
  videoHeight: 1384,
  colors: { x: 0, y: 0, width: 640, height: 1384 },
  opacity: { x: 648, y: 0, width: 320, height: 692 },
}

/** One box of an MP4 file. A long one gives its size after its name. */
function box(name: string, content: string, { isLong = false, size = 0 } = {}): BlobPart {
  const bytes = Buffer.from(`\0\0\0\0${name}${isLong ? '\0'.repeat(8) : ''}${content}`)
  const length = size || bytes.length
  if (isLong) {
    bytes.writeUInt32BE(1, 0)
    bytes.writeBigUInt64BE(BigInt(length), 8)
  } else bytes.writeUInt32BE(length, 0)
  return bytes
}

test('finds the layout wherever it stands in the file', async () => {
  const vapc = box('vapc', JSON.stringify({ info }))
  expect(await readVapLayout(new Blob([box('ftyp', 'isom'), vapc, box('mdat', 'x')]))).toEqual(layout)
  expect(await readVapLayout(new Blob([box('mdat', 'vapc'.repeat(9), { isLong: true }), vapc]))).toEqual(
    layout,
  )
  const rocket = readFileSync('sandbox/effects/assets/rocket.vap.mp4')
  expect(await readVapLayout(new Blob([rocket]))).toEqual(layout)
})

test.each([
  ['a plain video', [box('ftyp', 'isom'), box('mdat', 'x')]],
  ['a broken size', [box('ftyp', 'isom', { size: 3 })]],
  ['a page that says sorry', ['<!doctype html><title>404</title>']],
  ['half a layout', [box('vapc', JSON.stringify({ info: { ...info, aFrame: [0, 0] } }))]],
])('refuses %s', async (_, parts) => {
  await expect(readVapLayout(new Blob(parts))).rejects.toThrow()
})
