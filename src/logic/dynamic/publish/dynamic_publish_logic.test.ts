import { expect, test, vi } from 'vitest'
import { ApiClient } from '../../../lib_base/net/api_client'
import { ApiResult } from '../../../lib_base/net/api_result'
import type { Route } from '../../../lib_base/routers/route'
import { settle } from '../../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../../lib_base/testing/fake_http'
import { toasts } from '../../../lib_base/testing/toasts'
import { UserManager } from '../../../manager/user/user_manager'
import { UserStore } from '../../../manager/user/user_store'
import { UserResp } from '../../../model/user/user_resp'
import { memoryPreferences } from '../../../platform/preferences/preferences'
import { memorySecureStore } from '../../../platform/secure_store/secure_store'
import { AppDynamicPublishMediaHelper } from './app_dynamic_publish_media_helper'
import { DynamicPublishLogic } from './dynamic_publish_logic'
import { SelectedDynamicVideo } from './selected_dynamic_media'

const page = { isOpen: true } as Route
const publishPath = 'POST /api/v1/dynamics'

/** The page of a user whose library hands out what the test says. */
function open({ roles = ['PLAYER'], picked = [] as readonly string[] } = {}) {
  const sent: unknown[] = []
  const http = new FakeHttp().on(publishPath, ({ body }) => {
    sent.push(body)
    return { postId: 'p', feedVisible: 'y', reviewMessage: ' 已发布 ' }
  })
  const userManager = new UserManager({
    store: new UserStore({ preferences: memoryPreferences(), secrets: memorySecureStore() }),
  })
  userManager.user = UserResp.fromJson({ userId: 'ann', token: 'token', roles })
  const media = (path: string) => ({ path, mimeType: 'image/png', type: 'image' as const })
  const parts = {
    picker: {
      pickImages: vi.fn(async () => picked.map(media)),
      pickVideos: vi.fn(async () => picked.map(media)),
    },
    uploads: { uploadLocalFile: vi.fn(async (path: string) => ({ accessUrl: `https://cdn.test${path}` })) },
    videoUploads: {
      uploadVideoWithCover: vi.fn(async () => ({
        videoUrl: 'V',
        coverUrl: 'C',
        aspectRatio: 1,
        duration: 75,
      })),
    },
    previews: {
      prepare: vi.fn(async () => ({
        cover: { path: '/cover.jpg', mimeType: 'image/jpeg', isGenerated: true },
        aspectRatio: 0.5,
        durationSeconds: 75,
      })),
      cleanupSelectedCover: vi.fn(async () => {}),
    },
    files: { read: async (path: string) => (path === '/gone.png' ? undefined : new Blob([path])) },
    measure: async () => ({ width: 30, height: 20 }),
  }
  const route = { close: vi.fn(() => logic.close()) }
  const logic: DynamicPublishLogic = new DynamicPublishLogic(route, {
    api: new ApiClient(http),
    userManager,
    mediaHelper: new AppDynamicPublishMediaHelper(parts),
  })
  logic.open()
  return { logic, http, parts, route, sent }
}
const pathsOf = ({ media }: DynamicPublishLogic) => media.selectedImages.map(({ localPath }) => localPath)

test('pictures are added once, up to nine, and go out in the order that they were dragged to', async () => {
  const names = [
    '/gone.png',
    ' ',
    '/2.png',
    '/2.png',
    ...Array.from({ length: 9 }, (_, at) => `/${at + 3}.png`),
  ]
  const { logic, parts, route, sent } = open({ picked: names })
  await logic.media.pickImages(page)
  await logic.media.pickImages(page)
  expect(parts.picker.pickImages).toHaveBeenCalledOnce()
  expect(pathsOf(logic)).toHaveLength(9)
  logic.media.removeImageAt(8)
  logic.media.reorderImage(7, 0)
  logic.media.reorderImage(1, 8)
  const order = ['/8.png', '/gone.png', '/2.png', '/3.png', '/4.png', '/5.png', '/6.png', '/7.png']
  expect([pathsOf(logic).slice(0, 8), logic.media.canPickImages]).toEqual([order, true])
  await logic.publish()
  const image = { width: 30, height: 20, aspectRatio: 1.5 }
  const missing = { width: 0, height: 0, aspectRatio: 0 }
  expect(sent).toEqual([
    {
      content: '',
      images: order.map((path) => ({
        url: `https://cdn.test${path}`,
        ...(path === '/gone.png' ? missing : image),
      })),
      relatedCompanionSkillId: null,
    },
  ])
  expect(route.close).toHaveBeenCalledWith(expect.objectContaining({ postId: 'p', feedVisible: true }))
  expect(toasts).toEqual(['已发布'])
})

test('a video goes out without pictures beside it, and its cover is deleted however it leaves', async () => {
  const { logic, parts, sent } = open({ picked: ['/v.mp4'] })
  await logic.media.pickVideo(page)
  await logic.media.pickImages(page)
  expect([toasts, parts.picker.pickImages.mock.calls.length]).toEqual([['图片和视频不能同时发布'], 0])
  await logic.media.removeVideo()
  expect([logic.media.isEmpty, parts.previews.cleanupSelectedCover.mock.calls]).toEqual([
    true,
    [['/cover.jpg']],
  ])
  await logic.media.pickVideo(page)
  await logic.publish()
  expect(sent).toEqual([
    {
      content: '',
      images: [],
      video: { videoUrl: 'V', coverUrl: 'C', aspectRatio: 1, durationSeconds: 75 },
      relatedCompanionSkillId: null,
    },
  ])
  expect(parts.previews.cleanupSelectedCover).toHaveBeenCalledTimes(2)

  // The video was still being prepared when the page closed.
  const late = open({ picked: ['/v.mp4'] })
  const picking = late.logic.media.pickVideo(page)
  late.logic.close()
  await picking
  expect(late.parts.previews.cleanupSelectedCover).toHaveBeenCalledOnce()
})

test('nothing is sent that says nothing, says too much, or lacks what was just picked', async () => {
  const { logic, sent } = open({ picked: ['/1.png'] })
  await logic.publish()
  logic.contentController.text = '👨‍👩‍👧'.repeat(141)
  await logic.publish()
  const picking = logic.media.pickImages(page)
  await logic.publish()
  await picking
  expect([toasts, sent]).toEqual([
    ['请输入动态内容或选择图片/视频', '动态正文最多140字', '图片或视频还在处理，请稍候'],
    [],
  ])
  logic.contentController.text = ` ${'👨‍👩‍👧'.repeat(140)} `
  await Promise.all([logic.publish(), logic.publish()])
  expect(sent).toHaveLength(1)
})

test('after a failure the draft is still there; a page that has closed sends and says nothing', async () => {
  const { logic, http, parts, route, sent } = open({ picked: ['/1.png'] })
  await logic.media.pickImages(page)
  parts.uploads.uploadLocalFile.mockRejectedValueOnce(new Error('上传失败，请稍后重试'))
  await logic.publish()
  http.on(publishPath, () => new ApiResult(400, undefined, ' '))
  await logic.publish()
  expect([toasts, pathsOf(logic), logic.isPublishing]).toEqual([
    ['上传失败，请稍后重试', '发布动态失败'],
    ['/1.png'],
    false,
  ])
  const publishing = logic.publish()
  logic.media.removeImageAt(0)
  expect(pathsOf(logic)).toEqual(['/1.png'])
  logic.close()
  await publishing
  expect([toasts.length, sent, route.close.mock.calls]).toEqual([2, [], []])
})

test('a post that came out although the answer was lost isn’t published again', async () => {
  const { logic, http, route } = open({ picked: ['/1.png'] })
  await logic.media.pickImages(page)
  logic.contentController.text = '早安'
  const posts = [{ id: 'yesterday', excerpt: '早安', publishedAt: '2026-01-01T08:00:00' }]
  http.on('GET /api/v1/dynamics/users/ann', () => ({ items: posts }))
  http.on(publishPath, () => new ApiResult(502))
  await logic.publish()
  expect([toasts, route.close.mock.calls]).toEqual([['发布动态失败'], []])
  posts.unshift({ id: 'now', excerpt: '早安', publishedAt: new Date().toISOString() })
  http.on(publishPath, () => expect.fail('sent twice'))
  await logic.publish()
  expect(route.close).toHaveBeenCalledWith(expect.objectContaining({ postId: 'now', feedVisible: true }))
})

test('companions link a skill of their own; what could not be loaded is asked for again', async () => {
  const path = 'GET /api/v1/dynamics/publish-skill-options'
  expect(open().http.requests).toEqual([])
  const { logic, http, sent } = open({ roles: ['PLAYER', 'COMPANION'] })
  http.on(path, () => new ApiResult(500))
  await settle()
  expect([logic.isCompanionPublisher, toasts]).toEqual([true, ['加载关联技能失败']])
  const skill = { id: ' s1 ', skillName: '云峡争锋', priceText: '25钻/局' }
  http.on(path, () => [skill, 'x', { id: 's2', skillName: ' ' }, { id: '', skillName: '无' }])
  await logic.skills.ensureLoaded()
  await logic.skills.ensureLoaded()
  expect([logic.skills.options.length, http.requests.length]).toEqual([1, 2])
  expect(logic.skills.selectedSkillDisplayText).toBe('关联技能')
  logic.skills.selected = logic.skills.options[0]
  expect(logic.skills.selectedSkillDisplayText).toBe('云峡争锋 25钻/局')
  logic.contentController.text = '来玩'
  await logic.publish()
  expect(sent).toMatchObject([{ content: '来玩', relatedCompanionSkillId: 's1' }])
})

test.each([
  ['/photos/1-2/夜景.mp4', 0.5, 75, ['夜景.mp4', 0.65, '1:15']],
  ['C:\\videos\\a.mov', 2, 600, ['a.mov', 1.45, '10:00']],
  ['/', 0, undefined, ['已选择视频', 1, '']],
])('the video %s is shown as %o', (localPath, aspectRatio, durationSeconds, shown) => {
  const more = { mimeType: 'video/mp4', coverLocalPath: '/c.jpg' }
  const video = new SelectedDynamicVideo({ localPath, aspectRatio, durationSeconds, ...more })
  expect([video.fileName, video.safeAspectRatio, video.durationText]).toEqual(shown)
})
