import { afterAll, beforeAll, expect, test } from 'vitest'
import { useWorkbench, type Window } from './support/workbench'

const workbench = useWorkbench()
let bench: Window
beforeAll(async () => {
  bench = await workbench.open()
})
afterAll(() => bench?.page.close())

test('a photo is made smaller until it fits, and keeps its shape', async () => {
  await bench.use<typeof import('../src/platform/files/browser_file_store'), void>(
    '/src/platform/files/browser_file_store.ts',
    async ({ fileStore }) => {
      const canvas = new OffscreenCanvas(1200, 800)
      const noise = new ImageData(1200, 800)
      noise.data.forEach((_, at) => {
        noise.data[at] = at % 4 === 3 ? 255 : Math.random() * 256
      })
      canvas.getContext('2d')?.putImageData(noise, 0, 0)
      await fileStore.write('/tmp/photo.png', await canvas.convertToBlob())
    },
  )
  const result = await bench.use<typeof import('../src/service/image/recursive_image_compress_util'), object>(
    '/src/service/image/recursive_image_compress_util.ts',
    async ({ RecursiveImageCompressUtil }) => {
      const { image, attemptCount } = await RecursiveImageCompressUtil.compressFileRecursively({
        path: '/tmp/photo.png',
        recipe: {
          outputExtension: 'jpg',
          attempts: [
            { longestSide: 1600, quality: 95 },
            { longestSide: 600, quality: 60 },
          ],
        },
        targetBytes: 300_000,
        imageSize: { width: 1200, height: 800 },
        oversizeErrorMessage: 'too large',
        processingErrorMessage: 'no picture',
      })
      const { width, height } = await createImageBitmap(image)
      return { attemptCount, type: image.type, width, height }
    },
  )
  expect(result).toEqual({ attemptCount: 2, type: 'image/jpeg', width: 600, height: 400 })
})

test('the phone lends its camera and microphone, and stays awake', async () => {
  const statuses = await bench.use<
    typeof import('../src/platform/permissions/browser_permission_adapter'),
    unknown
  >('/src/platform/permissions/browser_permission_adapter.ts', async ({ browserPermissionAdapter }) =>
    Object.fromEntries(await browserPermissionAdapter.request(['camera', 'microphone'])),
  )
  expect(statuses).toEqual({ camera: 'granted', microphone: 'granted' })
  await bench.use<typeof import('../src/platform/wake_lock/screen_awake_platform_gateway'), void>(
    '/src/platform/wake_lock/screen_awake_platform_gateway.ts',
    async ({ browserWakeLock }) => {
      for (const enabled of [true, true, false]) await browserWakeLock.setEnabled(enabled)
    },
  )
})

test('the camera takes a photo as soon as it is on, and not a black one', async () => {
  const green = await bench.use<typeof import('../src/platform/camera/camera'), number | undefined>(
    '/src/platform/camera/camera.ts',
    async ({ Camera }) => {
      const camera = await Camera.open('environment')
      camera.show(document.body)
      const photo = await camera.takePhoto()
      camera.close()
      const canvas = new OffscreenCanvas(1, 1).getContext('2d')
      canvas?.drawImage(await createImageBitmap(photo), 0, 0)
      return canvas?.getImageData(0, 0, 1, 1).data[1]
    },
  )
  // That of the picture that the browser makes up.
  expect(green).toBeGreaterThan(100)
})
