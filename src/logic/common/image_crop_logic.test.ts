import { expect, test, vi } from 'vitest'
import { appNavigator } from '../../lib_base/routers/navigator'
import type { CommonImageCropResult } from '../../service/media/crop/crop_records'
import type { EditedPicture } from '../../service/media/crop/edited_picture'
import { ImageCropLogic } from './image_crop_logic'

const size = { width: 4, height: 3 }
const picture: EditedPicture = { source: new Blob(), sourceSize: size, shown: new Blob(), shownSize: size }
const cropped = { outputPath: '/c.jpg' } as CommonImageCropResult

function openPage(steps: {
  open?: () => Promise<EditedPicture>
  export?: () => Promise<CommonImageCropResult>
}) {
  void appNavigator.replaceAll('/page')
  const result = appNavigator.push('/crop', { sourcePath: '/a.jpg', scene: 'onboardingAvatar', traceId: 't' })
  const route = appNavigator.top!
  const exporting = vi.fn(steps.export ?? (async () => cropped))
  const logic = route.own(
    new ImageCropLogic(route, { open: steps.open ?? (async () => picture), export: exporting }),
  )
  logic.open()
  const begin = () => logic.begin(() => ({ left: 0, top: 0, width: 3, height: 3 }))
  return { logic, result, exporting, begin }
}
const pages = () => appNavigator.routes.length

test('two taps crop once; meanwhile nobody leaves', async () => {
  const { logic, result, exporting, begin } = openPage({})
  await logic.confirm()
  expect(exporting).not.toHaveBeenCalled()
  appNavigator.back()
  expect(pages()).toBe(2)
  await vi.waitFor(() => expect(logic.picture).toBe(picture))
  begin()
  void logic.confirm()
  void logic.confirm()
  logic.cancel()
  appNavigator.back()
  expect(pages()).toBe(2)
  expect(await result).toBe(cropped)
  expect(exporting).toHaveBeenCalledOnce()
})

test('after a failed crop the user can try again or leave; a picture that does not load leaves the way back', async () => {
  const failing = openPage({ export: () => Promise.reject(new Error('图片裁剪失败，请重新选择')) })
  await vi.waitFor(() => expect(failing.logic.picture).toBe(picture))
  failing.begin()
  await failing.logic.confirm()
  expect([failing.logic.isReady, failing.logic.isExporting]).toEqual([true, false])
  failing.logic.cancel()
  expect(await failing.result).toBeUndefined()

  const broken = openPage({ open: () => Promise.reject(new Error('HEIC')) })
  await vi.waitFor(() => expect(broken.logic.hasFailed).toBe(true))
  appNavigator.back()
  expect(pages()).toBe(1)
})
