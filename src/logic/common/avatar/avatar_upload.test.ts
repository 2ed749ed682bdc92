import { expect, test, vi } from 'vitest'
import type { Route } from '../../../lib_base/routers/route'
import { memoryFileStore } from '../../../platform/files/file_store'
import { AvatarUpload } from './avatar_upload'

const limit = 1_048_576

/** Picks a photo, crops it or leaves it as it is, and tells what was uploaded and which files are left. */
async function pick({ bytes, isCropped = true, fails = false }: Record<string, unknown>) {
  const files = memoryFileStore()
  const picked = '/photos/我的 照片.PNG'
  const cropped = isCropped ? '/tmp/crop 1.png' : picked
  await files.write(picked, 'the user’s own')
  await files.write(cropped, new Blob([new Uint8Array(Number(bytes))]))
  const uploadLocalFile = vi.fn(async (path: string) => {
    if (fails) throw new Error('上传失败，请稍后重试')
    return { accessUrl: ` https://cdn.test${path.replace(/\d{10,}/, 'N')} ` }
  })
  const upload = new AvatarUpload({
    files,
    picker: { pickSingleImage: async () => ({ path: picked, mimeType: '', type: 'image' }) },
    cropper: { cropSelectedImage: async () => ({ sourcePath: cropped, kind: 'galleryCropResult' }) },
    compress: async () => ({ image: new Blob(['small']), attemptCount: 1 }),
    upload: { uploadLocalFile },
  })
  const outcome = await upload.run({ isOpen: true } as Route, 't', () => {}).catch((error) => error.message)
  const left = [...(await files.list('/tmp')), ...(await files.list('/photos'))].map(({ path }) => path)
  return { outcome, left, options: uploadLocalFile.mock.calls[0]?.slice(2) }
}

const own = ['/photos/我的 照片.PNG']

test('a picture goes as it is up to 1 MiB, and smaller beyond', async () => {
  expect(await pick({ bytes: limit })).toEqual({
    outcome: { url: 'https://cdn.test/tmp/crop 1.png', isCompressed: false },
    left: own,
    options: [{ mimeType: 'image/png', traceId: 't' }],
  })
  expect(await pick({ bytes: limit + 1 })).toEqual({
    outcome: { url: 'https://cdn.test/tmp/veltrano_avatar_upload_N/crop_1.jpg', isCompressed: true },
    left: own,
    options: [{ mimeType: 'image/jpeg', traceId: 't' }],
  })
})

test('the user’s own picture is never deleted, and nothing made on the way stays', async () => {
  for (const bytes of [1, limit + 1]) {
    for (const fails of [false, true]) {
      expect((await pick({ bytes, fails })).left).toEqual(own)
      expect((await pick({ bytes, fails, isCropped: false })).left).toEqual(own)
    }
  }
})
