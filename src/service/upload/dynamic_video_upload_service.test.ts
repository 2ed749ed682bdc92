import { expect, test, vi } from 'vitest'
import { memoryFileStore } from '../../platform/files/file_store'
import { type DynamicVideoUpload, DynamicVideoUploadService } from './dynamic_video_upload_service'

const cover = { path: '/tmp/frame.jpg', mimeType: 'image/jpeg', isGenerated: true }

/**
 * The argument names the scene whose upload is to fail.
 */
async function setUp(failing = '') {
  const files = memoryFileStore()
  await files.write('/own.jpg', 'picture')
  const uploads: string[] = []
  const service = new DynamicVideoUploadService({
    files,
    covers: {
      async extractFirstFrame() {
        await files.write(cover.path, 'frame')
        return cover
      },
    },
    uploader: {
      async uploadLocalFile(path, scene, { mimeType } = {}) {
        // Recorded before the throw, so a failed attempt counts too.
        uploads.push(`${scene} ${path} ${mimeType}`)
        if (scene === failing) throw new Error('上传失败，请稍后重试')
        return { accessUrl: `https://files${path}` }
      },
    },
    // Tells the pictures apart by content: the extracted frame measures 400 by 200, and the user's
    // own cover can't be measured.
    async measure(picture) {
      if ((await picture.text()) === 'frame') return { width: 400, height: 200 }
      throw new Error('no picture')
    },
  })
  const upload = (more: Partial<DynamicVideoUpload> = {}) =>
    service.uploadVideoWithCover({ videoPath: '/v.mp4', mimeType: 'video/mp4', duration: 9, ...more })
  return { files, uploads, upload }
}

test('without a cover the first frame is uploaded, measured and deleted', async () => {
  const { files, uploads, upload } = await setUp()
  // No cover, a blank one and a missing file must all lead to the first frame, which is written
  // anew in each round.
  for (const coverPath of [undefined, ' ', '/gone.jpg']) {
    // The given width of 50 stays while the height is the measured 200. NaN is no usable ratio, so
    // 400 / 200 gives 2; the given width plays no part in it.
    expect(await upload({ coverPath, coverWidth: 50, aspectRatio: Number.NaN })).toEqual({
      videoUrl: 'https://files/v.mp4',
      coverUrl: 'https://files/tmp/frame.jpg',
      coverWidth: 50,
      coverHeight: 200,
      aspectRatio: 2,
      duration: 9,
    })
  }
  expect(uploads.slice(0, 2)).toEqual([
    'dynamicVideo /v.mp4 video/mp4',
    'dynamicVideoCover /tmp/frame.jpg image/jpeg',
  ])
  expect(await files.read(cover.path)).toBeUndefined()
})

test('a given cover stays, even one that cannot be measured', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { files, upload } = await setUp()
  const result = await upload({ coverPath: ' /own.jpg ' })
  // With neither a given ratio nor a measured size, the ratio falls back to 1.
  expect(result).toMatchObject({ coverUrl: 'https://files/own.jpg', coverWidth: undefined, aspectRatio: 1 })
  expect((await upload({ coverPath: '/own.jpg', aspectRatio: 0.5 })).aspectRatio).toBe(0.5)
  expect(await files.read('/own.jpg')).toBeDefined()
})

test('a failed upload ends it, and the first frame is still deleted', async () => {
  // A failed video stops before the cover is tried, hence one call; a failed cover comes second,
  // hence two.
  for (const [failing, count] of [
    ['dynamicVideo', 1],
    ['dynamicVideoCover', 2],
  ] as const) {
    const { files, uploads, upload } = await setUp(failing)
    await expect(upload()).rejects.toThrow('上传失败，请稍后重试')
    expect([uploads.length, await files.read(cover.path)]).toEqual([count, undefined])
  }
})
