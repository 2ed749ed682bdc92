import { beforeEach, expect, test, vi } from 'vitest'
import { FakeClock, settle } from '../../../lib_base/testing/fake_clock'
import { toasts } from '../../../lib_base/testing/toasts'
import type { LiveRoomMicApplyState } from '../../../model/live_room/session/live_room_session_state'
import type { Clock } from '../../../platform/clock/clock'
import { FakeRoom, quickFrames } from './fake_room'
import { RecentKeys } from './recent_keys'
import { RoomEventNotices } from './room_event_notices'
import { RoomEvents } from './room_events'
import { RoomFeed } from './room_feed'

beforeEach(() => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
})

interface Visit {
  readonly json?: object
  readonly isModerator?: boolean
  readonly apply?: LiveRoomMicApplyState
  readonly knownEverywhere?: RecentKeys
  readonly clock?: Clock
}

function visit({ json, isModerator = false, apply, ...services }: Visit = {}) {
  const { knownEverywhere = new RecentKeys(600), clock = quickFrames } = services
  const room = new FakeRoom({ ...json })
  const previous = room.state.copyWith({ clearSnapshot: true })
  if (apply) room.state = room.state.copyWith({ micApplyState: apply })
  const rights = { canViewMicApplicants: isModerator }
  const feed = new RoomFeed(room)
  const notices = new RoomEventNotices(room, feed, rights)
  const events = new RoomEvents({
    room,
    feed,
    rights,
    followers: [notices, feed],
    knownEverywhere,
    clock,
  })
  events.afterRoom({ previous, next: room.state })
  return { room, notices, [Symbol.dispose]: () => events.close() }
}

const joined = { id: '1', type: 'JOIN_ROOM', userId: 'me', message: '欢迎我' }

test.each([
  ['what is new', {}, 1],
  ['of another chatroom', { chatroomId: 'other' }, 0],
  ['of an earlier opening of the room', { sessionId: 'before' }, 0],
  ['just before one could hear, one’s own entry', { createdAt: 90_000 }, 1],
  ['long before', { createdAt: 89_999 }, 0],
  ['just before, something else', { createdAt: 99_999, type: 'MIC_UP' }, 0],
])('what is told: %s', async (_, event, count) => {
  using here = visit()
  await here.room.tell({ ...joined, ...event })
  expect(here.room.lines).toHaveLength(count)
})

test('an event is told once, also by the next visit to the room', async () => {
  const knownEverywhere = new RecentKeys(600)
  for (const count of [1, 0]) {
    using here = visit({ knownEverywhere })
    await here.room.tell(joined)
    await here.room.tell(joined)
    expect(here.room.lines).toHaveLength(count)
  }
  const few = new RecentKeys(2)
  expect(['a', 'b', 'a', 'c', 'a', ''].map((key) => few.add(key))).toEqual([
    true,
    true,
    false,
    true,
    true,
    true,
  ])
})

test('while one swipes away from a room, and once it has closed, it tells nothing more', async () => {
  using here = visit()
  const { currentRoom } = here.room
  here.room.currentRoom = new FakeRoom({ roomId: 'b' }).currentRoom
  await here.room.tell(joined)
  expect(here.room.lines).toEqual([])
  here.room.currentRoom = currentRoom
  here.room.hasClosed = true
  await here.room.tell({ ...joined, id: '2' })
  expect(here.room.lines).toEqual([])
})

test.each([
  ['the next revision', { revision: 8 }, ['refresh']],
  ['one that the entries brought already', { revision: 7 }, []],
  ['no revision', {}, ['refresh']],
  ['another look of the room, whatever the revision', { revision: 7, type: 'UPDATE_SETTINGS' }, ['refresh']],
  ['about the user, whatever the revision', { revision: 7, targetUserId: 'me' }, ['refresh']],
  [
    'the user may speak anew',
    { revision: 7, targetUserId: 'me', payload: { rtcGrantRequired: true } },
    ['refresh', 'speak'],
  ],
])('the room is looked at again: %s', async (_, event, asked) => {
  using here = visit({ json: { selfSeatIndex: 2 } })
  await here.room.tell({ type: 'MUTE_USER', targetUserId: 'other', ...event })
  await settle()
  expect(here.room.asked).toEqual(asked)
})

const rejected = { type: 'REJECT_APPLY', targetUserId: 'me', message: '你的申请已被拒绝' }

test.each([
  ['a refusal in its own words', rejected, [rejected.message], [rejected.message], 'rejected'],
  ['words that say nothing', { ...rejected, message: '申请已处理' }, [], [], undefined],
  [
    'an approval needs no line',
    { ...rejected, type: 'APPROVE_APPLY', message: '申请已通过' },
    [],
    ['申请已通过'],
    'approved',
  ],
] as const)('the end of one’s own application: %s', async (_, event, lines, texts, told) => {
  using here = visit({ apply: 'pendingApproval' })
  await here.room.tell(event)
  expect(here.room.lines).toEqual(lines)
  expect(toasts).toEqual(texts)
  const outcome = here.room.state.copyWith({ micApplyState: told ?? 'rejected' })
  expect([1, 2].map(() => here.notices.hasToldOutcome(outcome))).toEqual([told !== undefined, false])
})

test('moderators hear of who asks for a seat once, and see at once who doesn’t any more', async () => {
  const micApplicants = [
    { applyId: '5', userId: 'x', nickname: '小北' },
    { userId: 'y', nickname: '阿远' },
  ]
  using here = visit({ isModerator: true, json: { micApplicants } })
  const waiting = () => here.room.state.snapshot!.pendingMicApplicants
  const [north, far] = waiting()
  await here.room.tell({ type: 'APPLY_MIC', applyId: '5', userId: 'x', message: '小北 申请上麦' })
  expect(toasts).toContain('小北 申请上麦')
  expect([north, north, far].map((applicant) => here.notices.hasToldApplicant(applicant!))).toEqual([
    true,
    true,
    false,
  ])
  // The snapshot with the next applicant comes before their event.
  const [next] = new FakeRoom({ micApplicants: [{ applyId: '6', userId: 'z' }] }).state.snapshot!
    .pendingMicApplicants
  expect(here.notices.hasToldApplicant(next!)).toBe(false)
  await here.room.tell({ type: 'APPLY_MIC', applyId: '6', revision: 7, message: '路人 申请上麦' })
  expect(here.room.lines).toEqual(['小北 申请上麦'])
  await here.room.tell({ type: 'REJECT_APPLY', applyId: '5', revision: 7, message: '已拒绝' })
  expect(waiting()).toEqual([far])
  expect(here.room.asked).toEqual(['refresh', 'refresh'])
})

test.each([
  ['by name', { announcement: '今晚八点', changedFields: '"theme", ROOM-announcement' }, '今晚八点'],
  ['another setting', { announcement: '今晚八点', changedFields: ['roomName'] }, '设置已更新'],
  ['another text', { notice: '今晚八点' }, '今晚八点'],
  ['the same text', { notice: '欢迎\n大家' }, '设置已更新'],
])('a new announcement stands in the feed: %s', async (_, payload, line) => {
  using here = visit({ json: { room: { announcement: '欢迎 大家' } } })
  await here.room.tell({ type: 'UPDATE_SETTINGS', message: '设置已更新', payload })
  expect(here.room.lines).toEqual([line])
})

test('of hundreds of events a second none is lost, and the room changes ten times', async () => {
  const clock = new FakeClock()
  const room = new FakeRoom({ messageFeedLimit: 300 })
  const feed = new RoomFeed(room)
  const changes = new Set<number>()
  const counting = { onEvent: () => void changes.add(clock.now()) }
  const rights = { canViewMicApplicants: false }
  const knownEverywhere = new RecentKeys(600)
  const events = new RoomEvents({ room, feed, rights, followers: [feed, counting], knownEverywhere, clock })
  const texts = Array.from({ length: 200 }, (_, at) => String(at))
  for (const text of texts) {
    void room.tell({ id: text, type: 'SEND_MESSAGE', payload: { content: text } })
    await clock.pass(5)
  }
  await clock.pass(100)
  expect(room.lines).toEqual(texts)
  expect(changes.size).toBeLessThanOrEqual(1 + 1_100 / 100)
  events.close()
})

test('in a lively room, too, a change is told before a snapshot shows it, and after what was said before', () => {
  using here = visit({ clock: new FakeClock(), apply: 'pendingApproval' })
  const rejected = { type: 'REJECT_APPLY', targetUserId: 'me', message: '我 的上麦申请已被拒绝' }
  for (const event of [joined, { ...joined, id: '2', message: '欢迎小北' }, rejected])
    void here.room.tell(event)
  expect([here.room.lines, toasts]).toEqual([['欢迎我', '欢迎小北', rejected.message], [rejected.message]])
})
