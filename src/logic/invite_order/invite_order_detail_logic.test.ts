/*
 * Drives the detail logic of invite order 7 with a fake clock and a fake back end, and checks what
 * it shows, sends and says. A test opens a page through setUp, swaps the answer to GET, lets time
 * pass until a poll fetches it, then reads the detail, the requests or the toasts. Notices come in
 * through an event stream in the registry. Recordings that couldn't be sent are kept outside the
 * logic, so two pages of one test share them. The table at the end needs no page: it tries the
 * outcome functions on parsed details.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { registry } from '../../lib_base/controller/registry'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { appNavigator } from '../../lib_base/routers/navigator'
import type { Route } from '../../lib_base/routers/route'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { toasts } from '../../lib_base/testing/toasts'
import { EventStream } from '../../lib_base/util/event_stream'
import {
  InviteOrderImNotificationCoordinator,
  type InviteOrderRealtimeEvent,
} from '../../manager/invite_order/invite_order_im_notification_coordinator'
import { ProfileVoiceDraft } from '../../model/auth/profile_voice_draft'
import { InviteOrderBidResp, InviteOrderDetailResp } from '../../model/invite_order/invite_order_models'
import { UserResp } from '../../model/user/user_resp'
import { fileStore } from '../../platform/files/browser_file_store'
import { HttpError } from '../../platform/http/http_engine'
import type { ProfileVoiceSheetArgs } from '../../service/media/voice/profile_voice_sheet'
import { InviteOrderDetailLogic } from './invite_order_detail_logic'
import { isChosen, matchedBidOf } from './invite_outcome'

const path = '/api/v1/invite-orders/7'
const open = { summary: { id: '7', status: 'PUBLISHED' }, remainingSeconds: 60 }
let events = new EventStream<InviteOrderRealtimeEvent>()

// A new stream for each test cuts off logics of earlier tests that were left open and would go on
// listening. It must be registered before a logic opens, since onInit looks it up.
beforeEach(() => {
  vi.clearAllMocks()
  events = new EventStream()
  registry.delete(InviteOrderImNotificationCoordinator)
  registry.put(InviteOrderImNotificationCoordinator, { events } as InviteOrderImNotificationCoordinator)
})

async function setUp(detail: object = open, user = UserResp.anonymous) {
  // The mock names logic before its declaration, which works because it is called only once setUp
  // has built it. Closing the route closes the logic too.
  const [clock, http, close] = [new FakeClock(), new FakeHttp(), vi.fn(() => logic.close())]
  const upload = vi.fn(async () => ({ accessUrl: '/uploads/a.m4a' }))
  // Read at each request, so answerWith changes what the next poll gets.
  let answer = (): unknown => detail
  http.on(`GET ${path}`, () => answer())
  // The blanks around the id have to be trimmed off before the path is built, or no request would
  // match the handler for order 7.
  const logic = new InviteOrderDetailLogic({ inviteOrderId: ' 7 ' }, { close } as unknown as Route, {
    clock,
    api: new ApiClient(http, clock),
    users: { user },
    uploads: { uploadLocalFile: upload },
  })
  logic.open()
  await clock.pass(0)
  return {
    ...{ logic, clock, http, close, upload },
    answerWith: (next: () => unknown) => {
      answer = next
    },
    asked: (method = 'GET') => http.requests.filter((request) => request.method === method).length,
  }
}

test('an open order is asked after every 5 seconds; a closed one no more, and a lost network hides nothing', async () => {
  const { logic, clock, answerWith, asked } = await setUp()
  answerWith(() => Promise.reject(new Error('offline')))
  // Requests at 0, 5 and 10 seconds make 3. The two polls fail, but silently, so the state stays
  // idle.
  await clock.pass(10_000)
  expect([asked(), logic.state]).toEqual([3, 'idle'])
  answerWith(() => ({ summary: { id: '7', status: 'EXPIRED' } }))
  // The poll at 15 seconds brings the end and is the last one. Showing a closed order stops the
  // polling and cancels the end timer, which was due at 60 seconds.
  await clock.pass(60_000)
  expect([asked(), logic.detail?.summary.status, logic.isIdle]).toEqual([4, 'expired', true])
})

test('when the time is over the page goes, but not while a companion is being chosen', async () => {
  const { logic, clock, http, close, answerWith } = await setUp({ ...open, remainingSeconds: 3 })
  await clock.pass(2_999)
  expect(close).not.toHaveBeenCalled()
  let finish = (_: unknown) => {}
  http.on(`POST ${path}/select-companion`, () => new Promise((done) => (finish = done)))
  const choosing = logic.selectBid(InviteOrderBidResp.fromJson({ id: 'b', nickname: '小北' }))
  answerWith(() => ({ ...open, remainingSeconds: 1 }))
  // At 3 seconds the end timer goes off, finds selectingBidId set and leaves the page open.
  await clock.pass(9_000)
  expect(close).not.toHaveBeenCalled()
  answerWith(() => ({ ...open, remainingSeconds: 0 }))
  // The refusal is toasted and selectingBidId cleared. #keepTime then sets the end timer anew,
  // because the one that went off during the choice did nothing.
  finish(new ApiResult(409, undefined, '约单状态已更新'))
  await choosing
  await clock.pass(6_000)
  expect(close).toHaveBeenCalledOnce()
  expect(toasts).toEqual(['约单状态已更新', '抢单时间已结束'])
})

test('bids stay where the publisher has seen them, whatever comes before them, and whatever goes', async () => {
  // Unless bidCount is higher than the number of bids listed, a bid missing from the answer counts
  // as taken back.
  const withBids = (...ids: readonly string[]) => ({ ...open, bids: ids.map((id) => ({ id })) })
  const { logic, clock, answerWith } = await setUp(withBids('b', 'a'))
  const seenAfter = async (answer: object) => {
    answerWith(() => answer)
    await clock.pass(5_000)
    return logic.detail?.bids.map(({ id, status }) => `${id} ${status}`)
  }
  // The known bids go into a Map before those of the answer, and a key that is set again keeps its
  // place: b and a stay in front, c comes last.
  expect(await seenAfter(withBids('c', 'b', 'a'))).toEqual(['b unknown', 'a unknown', 'c unknown'])
  // A bidCount of 3 against 2 listed bids means that a may only have found no room, so it isn't
  // marked as canceled.
  const fullPage = { ...withBids('c', 'b'), summary: { ...open.summary, bidCount: 3 } }
  expect(await seenAfter(fullPage)).toEqual(['b unknown', 'a unknown', 'c unknown'])
  // Here the list counts as complete: b is missing and turns canceled in its old place, c is
  // canceled by the answer itself, and d joins at the end.
  const next = { ...open, bids: [{ id: 'd' }, { id: 'c', status: 'CANCELED' }, { id: 'a' }] }
  expect(await seenAfter(next)).toEqual(['b canceled', 'a unknown', 'c canceled', 'd unknown'])
  // A closed order takes over the bids just as the answer lists them, so b is gone.
  const ended = { ...next, summary: { id: '7', status: 'SELECTED' } }
  expect(await seenAfter(ended)).toEqual(['d unknown', 'c canceled', 'a unknown'])
})

test('the notice of a choice shows at once, and no older answer takes it back', async () => {
  const myBid = { id: 'b', status: 'PENDING' }
  const { logic, clock, answerWith, asked } = await setUp({ ...open, myBid, bids: [myBid], canBid: true })
  let finish = (_: unknown) => {}
  // The poll at 5 seconds hangs, so the notice finds an older answer still on its way.
  answerWith(() => new Promise((done) => (finish = done)))
  await clock.pass(5_000)
  events.emit({ type: 'bidSelected', inviteOrderId: ' 7 ', serviceOrderId: '9' })
  const seen = () => [
    logic.detail?.summary.status,
    logic.detail?.normalizedServiceOrderId,
    logic.detail?.canBid,
  ]
  expect(seen()).toEqual(['selected', '9', false])
  // The hanging answer still says open, but the notice has cancelled its attempt and it is
  // dropped. The fresh load waits for it and then asks again, which makes 3 requests; that one
  // fails silently and the choice stays on show.
  answerWith(() => Promise.reject(new Error('offline')))
  finish({ ...open, myBid })
  await clock.pass(0)
  expect([seen(), asked(), logic.isIdle]).toEqual([['selected', '9', false], 3, true])
})

test('who was chosen reads so, also where their bid stands only among the others', async () => {
  // The answer has no myBid, so only companionUserId tells which bid is the viewer's own.
  const pageOf = async (userId: string, status: string, [bo, cy]: readonly string[]) => {
    const bids = [
      { id: 'b', companionUserId: 'bo', status: bo },
      { id: 'c', companionUserId: 'cy', status: cy },
    ]
    const detail = { ...open, summary: { id: '7', status }, viewerRole: 'COMPANION', canBid: true, bids }
    return (await setUp(detail, UserResp.fromJson({ userId }))).logic
  }
  const decided = ['SELECTED', 'REJECTED']
  expect(isChosen((await pageOf('bo', 'SELECTED', decided)).detail!)).toBe(true)
  expect(isChosen((await pageOf('cy', 'SELECTED', decided)).detail!)).toBe(false)

  const logic = await pageOf('bo', 'PUBLISHED', ['PENDING', 'PENDING'])
  // As long as it is open, the back end says who has bid and who may.
  expect(logic.detail).toMatchObject({ myBid: undefined, canBid: true })
  // The notice closes the order on this page, and #show then looks for the viewer's bid in the
  // list. Both bids are still PENDING, yet b is the match because it is their own.
  events.emit({ type: 'bidSelected', inviteOrderId: '7', serviceOrderId: '9' })
  expect(matchedBidOf(logic.detail!)?.id).toBe('b')
})

test('one bid is sent at a time, also while its voice is being uploaded, and a lost voice is told of', async () => {
  const { logic, http, upload, asked } = await setUp()
  http.on(`POST ${path}/bids`, () => ({ id: 'b' }))
  const voice = ProfileVoiceDraft.local('/clips/a.m4a', 8_000)
  upload.mockRejectedValueOnce(new HttpError('connectionError'))
  await logic.bidding.submitVoice(voice)
  await logic.bidding.submitText('  ')
  // Neither the failed upload nor the blank text gets as far as a POST.
  expect([toasts, asked('POST')]).toEqual([['网络异常，请检查网络后重试', '请输入抢单内容'], 0])
  // Both start in the same tick. The voice comes first and is still uploading, so the quick bid is
  // dropped, not queued. The 8,000 ms go out as 8 seconds.
  await Promise.all([logic.bidding.submitVoice(voice), logic.bidding.submitQuick()])
  const bids = http.requests.flatMap(({ method, body }) =>
    method === 'POST' ? [JSON.parse(String(body))] : [],
  )
  expect(bids).toEqual([{ bidType: 'VOICE', voiceUrl: '/uploads/a.m4a', voiceDurationSeconds: 8 }])

  // Who has left the page believes that they have bid, so they are told of the failure, too.
  http.on(`POST ${path}/bids`, () => Promise.reject(new Error('名额已满')))
  const left = logic.bidding.submitQuick()
  logic.close()
  await left
  expect(toasts.at(-1)).toBe('名额已满')
})

test('a recording that couldn’t be sent is there again, also on a new page, until nobody needs it', async () => {
  const [first, second] = ['a', 'b'].map((name) => ProfileVoiceDraft.local(`/clips/${name}.m4a`, 8_000))
  // Forgetting a draft deletes its recording, so the stored file shows whether the draft is still
  // kept.
  const isKept = async ({ localPath }: ProfileVoiceDraft) => (await fileStore.read(localPath)) !== undefined
  for (const { localPath } of [first!, second!]) await fileStore.write(localPath, 'voice')
  // No sheet opens: the mocked navigator answers as if the user had confirmed the given draft.
  const show = vi.spyOn(appNavigator, 'show')
  /** Gives what was on the sheet when it opened. */
  const bid = async ({ logic }: Awaited<ReturnType<typeof setUp>>, draft: ProfileVoiceDraft | undefined) => {
    show.mockReturnValueOnce({ result: Promise.resolve({ confirmed: true, draft }) } as never)
    await logic.bidByVoice()
    const { draft: before } = show.mock.lastCall![0].args as ProfileVoiceSheetArgs
    return before
  }
  const here = await setUp()
  // The page closes during the upload, so the draft has to outlive its logic.
  here.upload.mockImplementationOnce(async () => {
    here.logic.close()
    throw new HttpError('connectionError')
  })
  await bid(here, first)
  // User and order are the same as before, and the two make up the key under which the recording
  // is found again.
  const later = await setUp()
  later.http.on(`POST ${path}/bids`, () => ({ id: 'b' }))
  // The file must still be there while it is uploaded; it may go only after the bid has been
  // accepted.
  later.upload.mockImplementationOnce(async () => {
    await settle()
    expect(await isKept(first!)).toBe(true)
    return { accessUrl: '/uploads/a.m4a' }
  })
  expect([await bid(later, first), await isKept(first!)]).toEqual([first, false])

  later.http.on(`POST ${path}/bids`, () => new ApiResult(409, undefined, '名额已满'))
  // The sheet opens empty because the first draft was forgotten with its success, while the
  // refusal keeps the second.
  expect([await bid(later, second), await isKept(second!)]).toEqual([undefined, true])
  // Nobody can bid on a closed order, so the poll that brings EXPIRED forgets the recording.
  later.answerWith(() => ({ summary: { id: '7', status: 'EXPIRED' } }))
  await later.clock.pass(5_000)
  expect([await bid(later, undefined), await isKept(second!)]).toEqual([undefined, false])
  show.mockRestore()
})

const mine = (status: string) => ({ id: 'b', status })
const other = (status: string) => ({ id: 'c', status })
// The columns are the case, the viewer's bid, the listed bids, whether the viewer was chosen, and
// the id of the matched bid. With nobody marked SELECTED the viewer's waiting bid counts as the
// match; a SELECTED one of somebody else outweighs it.
test.each([
  ['who was chosen', mine('SELECTED'), [mine('SELECTED')], true, 'b'],
  ['whose notice came first', mine('PENDING'), [mine('PENDING'), other('PENDING')], true, 'b'],
  ['who was passed over', mine('REJECTED'), [mine('REJECTED')], false, undefined],
  ['who waits beside the chosen one', mine('PENDING'), [mine('PENDING'), other('SELECTED')], false, 'c'],
  ['who never bid', undefined, [], false, undefined],
])('of a chosen companion reads %s', (_, myBid, bids, isMine, matched) => {
  const summary = { id: '7', status: 'SELECTED' }
  const detail = InviteOrderDetailResp.fromJson({ summary, myBid, bids, viewerRole: 'COMPANION' })
  expect([isChosen(detail), matchedBidOf(detail)?.id]).toEqual([isMine, matched])
})
