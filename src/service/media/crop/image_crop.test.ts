import { expect, test } from 'vitest'
import { memoryFileStore } from '../../../platform/files/file_store'
import type { PictureEdit } from '../../../platform/image_edit/picture_edit'
import { exportCroppedImage } from './image_crop_export'
import { validateImageFile } from './image_file_validator'

/**
 * Four bytes come before 'ftyp', which puts the brand at bytes 8 to 11, where the validator reads
 * it.
 */
const ftyp = (brand: string) => `\0\0\0\x18ftyp${brand}`
test.each([
  ['a', '\xff\xd8\xff\xe0', true],
  ['a.txt', 'GIF89a', true],
  ['a', 'RIFF\0\0\0\0WEBP', true],
  ['a', ftyp('mif1'), true],
  ['a.heic', 'unknown', true],
  ['a.png', 'a text', false],
  ['a.mp4', ftyp('isom'), false],
  ['a.wav', 'RIFF\0\0\0\0WAVE', false],
  ['a.heic', '', false],
])('%s that begins with %j is a picture: %s', async (path, content, isPicture) => {
  const files = memoryFileStore()
  // Makes one byte of each letter. A Blob made from the string itself would hold UTF-8, where
  // '\xff' takes two bytes, and the signatures would no longer match.
  await files.write(path, new Blob([Uint8Array.from(content, (letter) => letter.charCodeAt(0))]))
  // Undefined when the validator accepts the file, as it resolves with nothing.
  const message = await validateImageFile(path, files).catch((error) => error.message)
  expect(message).toBe(isPicture ? undefined : '请选择正确的图片文件')
})

/** A photo of 4000 × 3000, of which the user moves a copy of 1000 × 750. */
async function crop(area: { left: number; top: number; width: number; height: number }, isBroken = false) {
  // With `isBroken` the first editor gives nothing, so the export has to turn to `editInPage`.
  const files = memoryFileStore()
  const edits: PictureEdit[] = []
  const result = await exportCroppedImage(
    {
      picture: {
        source: new Blob(['photo']),
        sourceSize: { width: 4000, height: 3000 },
        shown: new Blob(),
        shownSize: { width: 1000, height: 750 },
      },
      area,
      maxOutputSide: 1280,
      sourcePath: '/photo.png',
      traceId: 't',
    },
    {
      files,
      edit: async (_, edit) => {
        edits.push(edit)
        return isBroken ? undefined : new Blob(['cropped'])
      },
      editInPage: async () => new Blob(['cropped in the page']),
    },
  )
  return { result, edits, written: await (await files.read(result.outputPath))?.text() }
}

test('what lies in the frame is cut from the photo itself, and made no larger than it may be', async () => {
  const { result, edits, written } = await crop({ left: 100, top: 50, width: 800, height: 600 })
  // The photo is 4 times the copy, so left 100 becomes 400 and 800 × 600 becomes 3200 × 2400. The
  // longest side is then limited to 1280, which gives 1280 × 960.
  expect(edits).toEqual([
    {
      area: { left: 400, top: 200, width: 3200, height: 2400 },
      size: { width: 1280, height: 960 },
      quality: 88,
    },
  ])
  expect(result.outputPath).toMatch(/^\/tmp\/selected_crop_\d+\.jpg$/)
  expect([written, result.didCrop]).toEqual(['cropped', true])
  const small = await crop({ left: 0, top: 0, width: 100, height: 100 }, true)
  // 100 pixels of the copy are 400 of the photo. That is below 1280, and the result isn't enlarged
  // to reach it.
  expect(small.edits[0]?.size).toEqual({ width: 400, height: 400 })
  expect(small.written).toBe('cropped in the page')
})

test('a photo that fills its frame stays the file it is', async () => {
  // A height of 749.9999 is still more than 750 - 1, so a rounding error in the frame doesn't
  // cause a new encoding.
  const { result, written } = await crop({ left: 0, top: 0, width: 1000, height: 749.9999 })
  expect(result).toMatchObject({ outputPath: '/photo.png', reusedSourcePath: true, didCrop: false })
  expect(written).toBeUndefined()
})
