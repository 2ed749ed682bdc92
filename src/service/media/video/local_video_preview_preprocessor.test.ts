/*
 * Checks how a picked video gets its cover and its details, with files in memory, a stubbed frame
 * grabber and a fake player. The player either has a value or fails to initialize, which covers
 * readable and broken videos.
 */
import { expect, test } from 'vitest'
import { memoryFileStore } from '../../../platform/files/file_store'
import type { AppVideoPlayerPlatformController } from '../../../platform/video/video_player'
import {
  LocalVideoCoverExtractor,
  LocalVideoPreviewPreprocessor,
  VideoPlayerVideoMetadataReader,
} from './local_video_preview_preprocessor'

function setUp(value: { width: number; height: number; durationMs: number } | undefined) {
  const files = memoryFileStore()
  let disposed = 0
  const player = {
    value,
    initialize: async () => {
      if (!value) throw new Error('broken')
    },
    // Counts the disposals of the metadata player; the stubbed cover step opens none.
    dispose: async () => void disposed++,
  } as unknown as AppVideoPlayerPlatformController
  const preprocessor = new LocalVideoPreviewPreprocessor(
    new LocalVideoCoverExtractor(files, async (path) =>
      path === '/tmp/a.mp4' ? new Blob(['jpeg']) : undefined,
    ),
    new VideoPlayerVideoMetadataReader(() => player),
    files,
  )
  return { files, preprocessor, disposals: () => disposed }
}

// Seconds are cut off, not rounded: 15,700 ms gives 15. A video of 400 ms has 0 seconds, while a
// duration of 0 is unknown and left out.
test.each([
  [
    { width: 1080, height: 1920, durationMs: 15_700 },
    { width: 1080, height: 1920, aspectRatio: 0.5625, durationSeconds: 15 },
  ],
  [
    { width: 640, height: 360, durationMs: 400 },
    { width: 640, height: 360, aspectRatio: 640 / 360, durationSeconds: 0 },
  ],
  [{ width: 0, height: 0, durationMs: 0 }, { aspectRatio: 1 }],
  [undefined, { aspectRatio: 1 }],
])('a video of %j is shown with %j', async (value, shown) => {
  const { preprocessor, disposals } = setUp(value)
  const { cover, ...metadata } = await preprocessor.prepare('/tmp/a.mp4')
  // toEqual ignores keys that are undefined, so unknown sizes match an object without them.
  expect(metadata).toEqual(shown)
  expect(cover).toMatchObject({ mimeType: 'image/jpeg', isGenerated: true })
  // Holds for the broken video too, whose player is disposed although it failed to initialize.
  expect(disposals()).toBe(1)
})

test('the cover is a file that goes when it is not needed any more', async () => {
  const { files, preprocessor } = setUp({ width: 1, height: 1, durationMs: 1 })
  const { cover } = await preprocessor.prepare('/tmp/a.mp4')
  expect(await (await files.read(cover.path))?.text()).toBe('jpeg')
  // A blank path deletes nothing, and the padded one below is trimmed before it is used.
  await preprocessor.cleanupSelectedCover('  ')
  await preprocessor.cleanupSelectedCover(` ${cover.path} `)
  expect(await files.read(cover.path)).toBeUndefined()
  // The stub gives a picture for one path only, so this video has no cover and preparing it fails.
  await expect(preprocessor.prepare('/tmp/sound.mp4')).rejects.toThrow('视频封面提取失败')
})
