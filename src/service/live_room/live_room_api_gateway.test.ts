/*
 * Runs the gateway over a fake HTTP layer and checks both directions: what body a call sends, and
 * what it makes of odd, empty or refused answers. One helper records the request body, the other
 * builds a gateway that gives a fixed answer on one route.
 */
import { expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { type FakeCall, FakeHttp } from '../../lib_base/testing/fake_http'
import { LiveRoomApiGateway } from './live_room_api_gateway'

const rooms = '/api/v1/live-rooms'

/** The body that a call sends; nothing when it sends none. */
async function sent(route: string, call: (gateway: LiveRoomApiGateway) => Promise<unknown>) {
  let body: unknown
  const answer = ({ request }: FakeCall) => {
    // The && keeps a missing body undefined; without it JSON.parse would throw on the text
    // "undefined".
    body = request.body && JSON.parse(String(request.body))
    return { roomId: '7', success: true }
  }
  await call(new LiveRoomApiGateway(new ApiClient(new FakeHttp().on(`POST ${rooms}/${route}`, answer))))
  return body
}

const answering = (route: string, answer: unknown) =>
  new LiveRoomApiGateway(new ApiClient(new FakeHttp().on(route, () => answer)))

test('a command says no more than it has to', async () => {
  expect(await sent('7/mic/apply/cancel', (room) => room.cancelMicApply('7', { clientTraceId: ' ' }))).toBe(
    undefined,
  )
  // Seat 0 must survive: only undefined and empty text are dropped, not every falsy value. The
  // padded room id must still end up as a plain 7 in the path.
  expect(await sent('7/seat/up', (room) => room.upSeat(' 7 ', { seatIndex: 0, reason: ' x ' }))).toEqual({
    seatIndex: 0,
    reason: 'x',
  })
  const gift = { clientRequestId: 'r', giftId: ' rose ', quantity: 12_000, receiverUserIds: [' u ', ''] }
  expect(await sent('7/gifts/send', (room) => room.sendGift('7', gift))).toEqual({
    clientRequestId: 'r',
    giftId: 'rose',
    quantity: 9999,
    receiverUserIds: ['u'],
  })
})

test('who is let in with hardly a word is in; a look at the room must show it', async () => {
  const snapshot = await answering(`POST ${rooms}/7/join`, 'welcome').joinRoom('7', 'audio11Seat')
  expect(snapshot.roomId).toBe('7')
  const look = answering(`GET ${rooms}/7`, 'welcome').fetchSnapshot('7', 'audio11Seat')
  await expect(look).rejects.toThrow('解析业务响应失败')
  // There is nothing to compare here: a rejection would fail the test by itself.
  await answering(`POST ${rooms}/7/leave`, null).leaveRoom('7')
})

// The first two answers are refusals, with the fallback text stepping in where the reason is
// empty. The third is a reply that arrives but can't be read as a command's result.
test.each([
  ['a reason of its own', new ApiResult(403, null, '房间已关播'), '房间已关播'],
  ['no reason', new ApiResult(403, null, ''), '上麦失败'],
  ['a reply that names no room', {}, '解析业务响应失败'],
])('a refused command: %s', async (_, answer, message) => {
  const refused = answering(`POST ${rooms}/7/seat/up`, answer).upSeat('7', { seatIndex: 1 })
  await expect(refused).rejects.toThrow(message)
})

test('who has no room yet is told so; a new one without an answer has failed', async () => {
  // The same empty answer means two things: fetchMyRoom supplies a value for it, createMyRoom
  // doesn't and so fails with its fallback text.
  expect(await answering(`GET ${rooms}/mine`, null).fetchMyRoom()).toBeUndefined()
  const created = answering(`POST ${rooms}/mine`, null).createMyRoom({
    coverUrl: 'c',
    name: 'n',
    themeId: 't',
  })
  await expect(created).rejects.toThrow('提交语音房审核失败')
})

// With a total of 45 and 20 rooms a page, page 1 leaves 25 to come and page 3 none. Without a
// total, a full page of 20 counts as a sign of more, even when its rooms can't be read.
test.each([
  [{ list: Array(20).fill({ roomId: 'r' }), page: 1, total: 45 }, false],
  [{ list: [], page: 3, total: 45 }, true],
  [{ list: Array(20).fill({}) }, false],
  [{ noMore: 'yes' }, false],
  ['nothing', true],
])('the last page of rooms: %#', async (answer, noMore) => {
  expect((await answering(`GET ${rooms}`, answer).fetchPartyRoomPage(0)).noMore).toBe(noMore)
})
