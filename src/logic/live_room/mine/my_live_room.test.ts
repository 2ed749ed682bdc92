/*
 * Runs the owner's room logic and the in-room settings logic against a fake HTTP layer and checks
 * requests, toasts and resulting state. Answers are registered by route, and a later registration
 * takes the place of an earlier one, which lets a test change the back end midway. Time moves only
 * through the fake clock, and settle lets pending promises finish.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiClient } from '../../../lib_base/net/api_client'
import { ApiResult } from '../../../lib_base/net/api_result'
import type { Route } from '../../../lib_base/routers/route'
import { FakeClock, settle } from '../../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../../lib_base/testing/fake_http'
import type { JsonMap } from '../../../lib_base/util/record_reader'
import { LiveRoomSettingLogic } from './live_room_setting_logic'
import { MyLiveRoomLogic } from './my_live_room_logic'

/**
 * Hoisted because vi.mock is moved above the imports, where an ordinary constant wouldn't be set
 * yet.
 */
const toast = vi.hoisted(() => vi.fn())
vi.mock('../../../lib_base/widgets/basic/app_toast', () => ({ AppToast: { show: toast } }))

const path = '/api/v1/live-rooms'
const profile = { name: '夜谈', coverUrl: 'c', themeId: 't', themeName: '星夜', announcement: '八点见' }
const published = { id: '1', status: 'CLOSED', reviewStatus: 'APPROVED', publishedProfile: profile }
const forbidden = new ApiResult(400, null, '名称包含敏感词')

let http: FakeHttp
let sent: [route: string, body: JsonMap][]
let clock: FakeClock
const parts = { picker: { pickSingleImage: async () => undefined } }
const route = { isVisible: true, isOpen: true } as Route
const entrance = { letsInto: vi.fn(() => true), open: vi.fn(async () => {}) }
/**
 * Flattens the calls, so the texts can be compared as one list in the order they were shown.
 */
const toasts = () => toast.mock.calls.flat()

beforeEach(() => {
  // Clears recorded calls but leaves the stubs' default behaviour, such as letsInto returning
  // true.
  vi.clearAllMocks()
  for (const method of ['info', 'error'] as const) vi.spyOn(console, method).mockReturnValue()
  sent = []
  clock = new FakeClock()
  http = new FakeHttp()
})

/**
 * Registers an answer and notes the request in sent. 'PATCH /1/settings' becomes a PATCH to the
 * live-rooms path followed by /1/settings.
 */
function accept(route: string, answer: unknown): void {
  const [method, place = ''] = route.split(' ')
  http.on(`${method} ${path}${place}`, ({ body }) => {
    sent.push([route, body])
    return answer
  })
}

async function open(room: unknown): Promise<MyLiveRoomLogic> {
  http.on(`GET ${path}/mine`, () => room)
  const logic = new MyLiveRoomLogic(route, { api: new ApiClient(http), clock, entrance, ...parts })
  logic.open()
  await settle()
  return logic
}

test.each([
  [{ coverUrl: ' ' }, '请上传房间封面'],
  [{ name: ' ' }, '请输入房间名称'],
  [{ name: '👍🏽'.repeat(21) }, '房间名称最多20字'],
  [{ themeId: '' }, '请选择背景主题'],
])('a room with %o isn’t sent for review', async (fault, text) => {
  // One field is spoiled at a time, so the expected toast belongs to that field alone. A rejected
  // room shows the form without beginEdit.
  const rejected = { id: '1', reviewStatus: 'REJECTED', pendingProfile: { ...profile, ...fault } }
  const logic = await open(rejected)
  expect([logic.showForm, logic.submitButtonLabel]).toEqual([true, '提交审核'])
  await logic.submit()
  expect([toasts(), sent]).toEqual([[text], []])
})

test('a new name leaves the announcement, and a forbidden one leaves the form', async () => {
  const logic = await open(published)
  logic.beginEdit()
  // Exactly at the limit of 20; the spaces around it must not count towards it.
  const name = '👍🏽'.repeat(20)
  logic.form.name.text = ` ${name} `
  accept('PATCH /1/settings', forbidden)
  await logic.submit()
  expect([toasts(), logic.showForm]).toEqual([['内容包含违规信息，请修改后再提交'], true])

  accept('PATCH /1/settings', { ...published, publishedProfile: { ...profile, name } })
  await logic.submit()
  const { coverUrl, themeId, announcement } = profile
  // themeName must not be in the body, and the announcement must come back unchanged.
  expect(sent.at(-1)?.[1]).toEqual({ name, coverUrl, themeId, announcement })
  expect([toasts().at(-1), logic.showForm, logic.room?.displayName]).toEqual(['保存成功', false, name])
})

test('a review’s outcome shows by itself', async () => {
  const logic = await open({ id: '1', reviewStatus: 'PENDING_REVIEW', pendingProfile: profile })
  await logic.openCurrentRoom()
  await logic.enterRoom()
  expect(toasts()).toEqual(['语音房审核通过后才可开播', '语音房审核通过后才可进入'])
  http.on(`GET ${path}/mine`, () => published)
  // One review interval; the room has to change without any call from the test.
  await clock.pass(5_000)
  expect(logic.room?.reviewStatus).toBe('approved')
})

test('who goes on the air is in the room already; who can’t go there doesn’t go on the air', async () => {
  const logic = await open(published)
  accept('POST /1/open', { roomId: '1', sessionId: 's' })
  // Applies to the next call only, so the later attempts are let in.
  entrance.letsInto.mockReturnValueOnce(false)
  await logic.openCurrentRoom()
  expect(sent).toEqual([])

  let answerLate = (_: unknown) => {}
  // Holds one refresh open, to be answered after the room has gone on the air.
  http.on(`GET ${path}/mine`, () => new Promise((done) => (answerLate = done)))
  void logic.refresh()
  await settle()
  // Later looks find no room, which must not wipe out the one already known.
  http.on(`GET ${path}/mine`, () => null)
  await logic.openCurrentRoom()
  expect(entrance.open).toHaveBeenCalledWith(
    expect.objectContaining({ roomId: '1' }),
    'mine',
    expect.objectContaining({ sessionId: 's' }),
  )
  // The held answer still says CLOSED. It was asked for before opening, so the room has to stay
  // active.
  answerLate(published)
  await settle()
  expect([logic.room?.status, logic.room?.canEnter]).toEqual(['active', true])
  await logic.openCurrentRoom()
  // The second call only enters: still one request to open, but two entries.
  expect([sent.length, entrance.open.mock.calls.length]).toEqual([1, 2])

  accept('POST /1/close', published)
  // Without confirmation nothing is sent and the room stays active.
  await logic.closeCurrentRoom(false)
  expect(logic.room?.status).toBe('active')
  await logic.closeCurrentRoom(true)
  // By now the room is closed, so this call brings only the last toast.
  await logic.closeCurrentRoom(true)
  expect(toasts()).toEqual(['已开播', '房间已关播', '房间已关播，暂时无法进入'])
})

test('settings are saved whole from inside a room', async () => {
  http.on(`GET ${path}/mine`, () => null)
  const logic = new LiveRoomSettingLogic({ api: new ApiClient(http), ...parts })
  logic.open()
  await settle()
  expect(logic.viewStateError?.message).toBe('未找到语音房')
  // Loading again after the error must recover and fill the form.
  http.on(`GET ${path}/mine`, () => published)
  await logic.loadInitial()
  logic.form.announcement = ''
  accept('PATCH /1/settings', forbidden)
  expect(await logic.save()).toBeUndefined()
  accept('PATCH /1/settings', published)
  expect((await logic.save())?.id).toBe('1')
  expect(sent.at(-1)?.[1]).toMatchObject({ name: '夜谈', announcement: '' })
  expect(toasts()).toEqual(['内容包含违规信息，请修改后再提交', '保存成功'])
})
