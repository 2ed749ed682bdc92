import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { readVapLayout } from './vap_layout'

const info = { videoW: 1088, videoH: 1280, rgbFrame: [0, 0, 720, 1280], aFrame: [728, 0, 360, 640] }
const layout = {
  videoWidth: 1088,
  videoHeight: 1280,
  colors: { x: 0, y: 0, width: 720, height: 1280 },
  opacity: { x: 728, y: 0, width: 360, height: 640 },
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
