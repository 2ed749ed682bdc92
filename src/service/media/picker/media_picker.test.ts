/*
 * Tests picking from the service down to the library. The service gets a fake permission, sheet
 * and system picker, so the tests can tell which way a request went. The repository reads from a
 * made-up library of 100 assets, which shows how pages end and how file types are found.
 */
import { expect, test, vi } from 'vitest'
import { appNavigator } from '../../../lib_base/routers/navigator'
import type { PhotoAsset, PhotoLibrary } from '../../../platform/photo_library/photo_library'
import { DefaultAppMediaPickerService } from './default_app_media_picker_service'
import { PhotoManagerCommonMediaPickerRepository } from './photo_manager_common_media_picker_repository'

const file = (name: string, type = '') => new File(['x'], name, { type })

function picker(answer: 'granted' | 'denied' = 'granted') {
  const request = vi.fn(async () => answer)
  const bottomSheetPicker = vi.fn(async () => [])
  // One file more than the test asks for, and none with a type, so the MIME types must come from
  // the names.
  const pickFromSystem = vi.fn(async () => [file('a.GIF'), file('b.jpeg'), file('c.png'), file('d.webp')])
  const service = new DefaultAppMediaPickerService({
    permissions: { request },
    bottomSheetPicker,
    pickFromSystem,
  })
  return { service, request, bottomSheetPicker, pickFromSystem }
}
const options = { page: undefined, scene: 'reportImage', confirmLabel: '完成' } as const

test('without a page the system picks, and no more than asked for come back', async () => {
  const { service, request, pickFromSystem } = picker()
  expect(await service.pickImages({ ...options, maxAssets: 0 })).toEqual([])
  // Asking for zero pictures ends before the permission is requested.
  expect(request).not.toHaveBeenCalled()
  const picked = await service.pickImages({ ...options, maxAssets: 3 })
  expect(picked.map(({ mimeType, type }) => [mimeType, type])).toEqual([
    ['image/gif', 'gif'],
    ['image/jpeg', 'image'],
    ['image/png', 'image'],
  ])
  expect(request).toHaveBeenCalledWith('reportImageSelect')
  await service.pickSingleImage(options)
  expect(pickFromSystem).toHaveBeenLastCalledWith({ multiple: false })
})

test('a refusal, or a page that has gone meanwhile, ends the picking', async () => {
  void appNavigator.replaceAll('/a')
  void appNavigator.push('/b')
  // The route on top, with another below it, so that it can be closed later in the test.
  const page = appNavigator.top
  const refused = picker('denied')
  expect(await refused.service.pickImages({ ...options, page, maxAssets: 1 })).toEqual([])
  const { service, bottomSheetPicker } = picker()
  await service.pickImages({ ...options, page, maxAssets: 1 })
  expect(bottomSheetPicker).toHaveBeenCalledOnce()
  page?.close()
  // The permission is still granted here, so it is the closed page that stops the picking and
  // keeps the sheet at one call.
  expect(await service.pickImages({ ...options, page, maxAssets: 1 })).toEqual([])
  expect(bottomSheetPicker).toHaveBeenCalledOnce()
  expect(refused.bottomSheetPicker).not.toHaveBeenCalled()
})

test('the library comes page by page, each asset as what it is', async () => {
  const asset = (title: string, mimeType: string, path: string | undefined, video?: PhotoAsset['video']) => ({
    id: title,
    title,
    mimeType,
    thumbnail: { kind: 'file', path: '/t' } as const,
    video,
    // An undefined path stands for a library that doesn't hand over the file.
    openFile: async () => path,
  })
  const library: PhotoLibrary = {
    getAccess: async () => 'authorized',
    extendAccess: vi.fn(),
    loadPage: async (kind) => ({
      total: 100,
      assets:
        kind === 'image'
          ? [asset('a', 'Image/GIF ', '/a'), asset('b.gif', '', '/b.gif'), asset('c', '', undefined)]
          : [asset('v', '', '/v.MOV', { width: 0, height: 9, durationMs: 7 })],
    }),
  }
  const photos = new PhotoManagerCommonMediaPickerRepository('image', library)
  const { items } = await photos.loadPage(0, 48)
  // The first asset has its type from the library, trimmed and in lower case, though its path has
  // no ending. The second falls back on its name. The third has no file and so gives nothing.
  expect(await Promise.all(items.map((item) => item.loadPickedImage?.()))).toEqual([
    { path: '/a', mimeType: 'image/gif', type: 'gif' },
    { path: '/b.gif', mimeType: 'image/gif', type: 'gif' },
    undefined,
  ])
  // Page 1 ends at asset 96 of 100, so there is more; page 2 would reach 144.
  expect([(await photos.loadPage(1, 48)).hasMore, (await photos.loadPage(2, 48)).hasMore]).toEqual([
    true,
    false,
  ])
  // Two pages of 50 end exactly at 100, and then nothing is left.
  expect((await photos.loadPage(1, 50)).hasMore).toBe(false)
  await photos.presentLimitedAccessPicker()
  // With full access there is nothing to extend, so the library isn't asked.
  expect(library.extendAccess).not.toHaveBeenCalled()

  const [video] = (await new PhotoManagerCommonMediaPickerRepository('video', library).loadPage(0, 48)).items
  // A width of 0 means that the size isn't known, so no ratio is given.
  expect(video).toMatchObject({ isGif: false, durationMs: 7, aspectRatio: undefined })
  expect(await video?.loadPickedVideo?.()).toEqual({ path: '/v.MOV', mimeType: 'video/quicktime' })
})
