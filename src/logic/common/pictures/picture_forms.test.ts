import { beforeEach, expect, test, vi } from 'vitest'
import { ApiClient } from '../../../lib_base/net/api_client'
import { ApiResult } from '../../../lib_base/net/api_result'
import type { Route } from '../../../lib_base/routers/route'
import { FakeHttp } from '../../../lib_base/testing/fake_http'
import { toasts } from '../../../lib_base/testing/toasts'
import { FeedbackLogic } from '../../feedback/feedback_logic'
import { ReportLogic } from '../../report/report_logic'

const page = () => ({ isOpen: true, close: vi.fn() })
let http = new FakeHttp()
const sent = () => http.requests.map(({ body }) => JSON.parse(String(body)))
beforeEach(() => {
  http = new FakeHttp()
})

/** The user picks these next. */
let photos: readonly string[] = []
const uploadLocalFile = vi.fn(async (path: string, ..._: unknown[]) => {
  if (path === 'broken.png') throw new Error('上传失败')
  return { accessUrl: `http://${path}` }
})
const options = () => ({
  api: new ApiClient(http),
  picker: {
    pickImages: async ({ maxAssets }: { maxAssets: number }) =>
      photos.slice(0, maxAssets).map((path) => ({ path, mimeType: 'image/gif', type: 'image' as const })),
  },
  uploads: { uploadLocalFile },
})

const feedback = (route = page()) => new FeedbackLogic(route as unknown as Route, options())
const report = (targetId = '7', route = page()) =>
  new ReportLogic({ targetType: 'user', targetId, scene: 'userSpace' }, route as unknown as Route, options())

test('feedback takes 140 characters as people see them, and no picture', async () => {
  const route = page()
  const logic = feedback(route)
  http.on('POST /api/v1/feedbacks', () => ({ id: 5 }))
  await logic.submit()
  logic.content.text = '👨‍👩‍👧'.repeat(141)
  await logic.submit()
  expect([toasts.splice(0), sent()]).toEqual([['请输入反馈内容', '反馈内容最多140字'], []])

  const content = '👨‍👩‍👧'.repeat(140)
  logic.content.text = `  ${content}\n`
  await Promise.all([logic.submit(), logic.submit()])
  expect([sent(), toasts.splice(0)]).toEqual([[{ content, imageUrls: [] }], ['反馈已提交，感谢你的建议']])
  expect(route.close.mock.calls).toMatchObject([[{ id: '5' }]])
})

test('a report says first what is missing', async () => {
  const nobody = report(' ')
  nobody.reason = 'falseProfile'
  await nobody.submit()
  const logic = report()
  await logic.submit()
  logic.reason = 'privateOrder'
  await logic.submit()
  expect([toasts.splice(0), sent()]).toEqual([['举报对象不能为空', '请选择举报理由', '请上传图片证据'], []])

  photos = ['a.png']
  await logic.addPictures()
  http.on('POST /api/v1/reports', () => new ApiResult(400, undefined, '动态已删除'))
  await logic.submit()
  http.on('POST /api/v1/reports', () => ({ id: 'r' }))
  await logic.submit()
  const request = { targetType: 'USER', targetId: '7', scene: 'USER_SPACE', reason: 'PRIVATE_ORDER' }
  expect(sent()).toEqual(Array(2).fill({ ...request, evidenceImageUrls: ['http://a.png'] }))
  expect(toasts.splice(0)).toEqual(['动态已删除', '举报已提交'])
})

test('pictures go up one by one as what their names say; one that fails keeps out no other', async () => {
  const logic = report()
  photos = ['PHOTO.PNG', 'broken.png', 'a.heic', 'a.gif', 'a.heic']
  const adding = logic.addPictures()
  logic.pictures.removeAt(0)
  await logic.submit()
  await adding
  expect(logic.pictures.urls).toEqual(['http://PHOTO.PNG', 'http://a.heic', 'http://a.gif'])
  expect(toasts.splice(0)).toEqual(['图片上传失败，请重试'])
  expect(uploadLocalFile.mock.calls.slice(-4).map(([path, scene, how]) => [path, scene, how])).toEqual([
    ['PHOTO.PNG', 'reportImage', { mimeType: 'image/png' }],
    ['broken.png', 'reportImage', { mimeType: 'image/png' }],
    ['a.heic', 'reportImage', { mimeType: 'image/heic' }],
    ['a.gif', 'reportImage', { mimeType: 'image/jpeg' }],
  ])
})

test('who has left the form hears nothing more of it', async () => {
  const route = page()
  const logic = feedback(route)
  logic.content.text = '好'
  const answer = http.late('POST /api/v1/feedbacks', () => ({ id: 5 }))
  const submitting = logic.submit()
  logic.close()
  answer()
  await submitting
  expect([toasts.splice(0), route.close.mock.calls]).toEqual([[], []])
})
