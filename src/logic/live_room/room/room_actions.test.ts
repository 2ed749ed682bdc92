/*
 * Tests what moderators and seated users do to a room, with the real action classes working on one
 * `FakeRoom`. An action shows its edit at once, sends its command and takes the edit back on a
 * refusal. Many tests hold that answer open and change the room in between, to pin down what a
 * refusal may and may not undo. Messages to the user are read from `toasts`, commands from
 * `room.asked`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { toasts } from '../../../lib_base/testing/toasts'
import { LiveRoomRoleMember } from '../../../model/live_room/people/live_room_role_member'
import { seatsOf } from '../../../model/live_room/room/live_room_seats'
import { LiveRoomMicApplicant } from '../../../model/live_room/session/live_room_realtime_records'
import { LiveRoomSessionSnapshot } from '../../../model/live_room/session/live_room_session_snapshot'
import type { LiveRoomSessionState } from '../../../model/live_room/session/live_room_session_state'
import { FakeRoom } from './fake_room'
import { RoomActions } from './room_actions'
import { RoomApplicants } from './room_applicants'
import { RoomFeed } from './room_feed'
import { RoomModeration } from './room_moderation'
import { RoomRights } from './room_rights'
import { RoomRoles } from './room_roles'
import { RoomSeats } from './room_seats'

beforeEach(() => {
  vi.spyOn(console, 'info').mockReturnValue()
})

/**
 * The status follows from the user id unless it is given: `seat(2)` is idle, `seat(1, 'singer')`
 * is occupied.
 */
const seat = (seatIndex: number, userId = '', status = userId ? 'occupied' : 'idle') => ({
  seatIndex,
  seatId: `seat-${seatIndex}`,
  userId,
  status,
  displayName: userId || '虚位以待',
})
const hostSeat = { ...seat(0, 'owner'), isHost: true }
/**
 * Seats 2 and 4 are free, and the user sits on 3. Tests below count on this layout.
 */
const seats = [seat(1, 'singer'), seat(2), seat(3, 'me'), seat(4)]
/**
 * Out of order on purpose: the earliest applicant is second, and the last has no time at all. Only
 * "early" wishes for a certain seat, number 4.
 */
const waiting = [
  { userId: 'late', nickname: '晚到', applyId: 'l', appliedAt: 9_000 },
  { userId: 'early', nickname: '早到', applyId: 'e', appliedAt: 5_000, requestedSeatIndex: 4 },
  { userId: 'timeless', nickname: '', applyId: 't' },
]

/** The user helps to run a room in which one sings and three wait. */
function open(json = {}) {
  const room = new FakeRoom({
    selfRole: 'ADMIN',
    selfSeatIndex: 3,
    pendingMicApplicants: waiting,
    room: { roomId: 'a', hostSeat, seats },
    ...json,
  })
  // The classes share one room, and those that run commands share one `RoomActions`, so running
  // keys and edits are seen across them as in a real room.
  const rights = new RoomRights(room)
  const actions = new RoomActions(room)
  const feed = new RoomFeed(room)
  const space = { follow: vi.fn(async () => {}) }
  return {
    room,
    feed,
    space,
    applicants: new RoomApplicants(room, rights, actions),
    seats: new RoomSeats(room, rights, actions, feed),
    moderation: new RoomModeration(room, rights, actions, feed, space),
    roles: new RoomRoles(room, rights),
    // The index is a position in `seatsOf`, where the host's seat comes first, so it equals the
    // seat number here.
    seatAt: (index: number) => seatsOf(room.currentRoom)[index]!,
    refuse: (lastErrorMessage: string) => {
      room.answerCommand = async () => room.changed({ lastErrorMessage })
    },
  }
}

/** A command that ends when the test says so. */
function held(room: FakeRoom) {
  // `end` is replaced as soon as the command is called, so the test must start the action before
  // it answers. Each call to `held` has its own `end`, which lets two commands wait side by side.
  let end = (_: LiveRoomSessionState) => {}
  room.answerCommand = () => new Promise((done) => (end = done))
  return (lastErrorMessage = '') => end(room.changed({ lastErrorMessage }))
}

/**
 * One text per seat, to compare who sits where before and after an action.
 */
const people = ({ room }: ReturnType<typeof open>) =>
  seatsOf(room.currentRoom).map(({ userId, status }) => `${userId} ${status}`)

test('a refusal takes back the edit and its line, but nothing that has come since', async () => {
  const at = open()
  const { room, seats: chairs, feed, seatAt } = at
  const before = people(at)
  const answer = held(room)
  const isDone = chairs.downSeat(seatAt(1))
  // The first command is still waiting, so this one is turned away by its running key. The user id
  // is given by hand because the seat already shows as empty.
  expect(await chairs.downSeat({ ...seatAt(1), userId: 'singer' })).toBe(false)
  expect([seatAt(1).displayName, seatAt(1).heatText, room.lines]).toEqual([
    '虚位以待',
    '0',
    ['singer 已被抱下麦'],
  ])
  // While the answer is awaited, the snapshot has a revision of its own, built from the last one
  // told.
  expect(room.state.snapshot?.sessionRevision).toMatch(/^7_local_\d+$/)
  // This line arrives between edit and refusal. It has to outlive the undo, which removes only the
  // line about the singer.
  feed.addNotice({ text: '有人说话' })
  answer('该用户已不在麦上')
  expect(await isDone).toBe(false)
  expect([people(at), room.lines, toasts]).toEqual([before, ['有人说话'], ['该用户已不在麦上']])
  expect([room.state.snapshot?.sessionRevision, room.state.lastErrorMessage]).toEqual([
    '7',
    '该用户已不在麦上',
  ])
  // Only one command went out, although `downSeat` was called twice.
  expect(room.asked).toEqual(['downSeat'])
})

test('what the back end has told meanwhile stays after a refusal', async () => {
  const at = open()
  const { room, seats: chairs, seatAt } = at
  const answer = held(room)
  const isDone = chairs.toggleSeatMute(seatAt(1))
  // The second of two quick taps.
  void chairs.toggleSeatMute(seatAt(1))
  // Had the second tap got through, it would have lifted the mute again.
  expect(seatAt(1).status).toBe('muted')
  const news = {
    revision: 8,
    selfRole: 'ADMIN',
    room: { roomId: 'a', hostSeat, seats: [seat(1), seat(2, 'singer'), seat(3), seat(4)] },
  }
  // Newer news arrives while the mute is pending: revision 8, with the singer moved to seat 2.
  // Undoing the mute must not bring back the older seats.
  room.changed({ snapshot: LiveRoomSessionSnapshot.fromJson(news, 'a', 'audio11Seat') })
  answer('不行')
  expect(await isDone).toBe(false)
  // An empty seat reads as its `seatId` where a user id is expected, hence "seat-1". The line
  // about the mute is gone as well.
  expect([people(at).slice(1, 3), room.state.snapshot?.sessionRevision, room.lines]).toEqual([
    ['seat-1 idle', 'singer occupied'],
    '8',
    [],
  ])
  // The news no longer has the user on a seat, and the refusal doesn't bring the old index back.
  expect(room.state.snapshot?.selfSeatIndex).toBeUndefined()
})

test('two edits at once: each takes back only its own', async () => {
  const { room, seats: chairs, applicants, seatAt } = open()
  const refuseMute = held(room)
  const muted = chairs.toggleSeatMute(seatAt(1))
  // The second `held` replaces the answer for later commands only; the mute keeps waiting on its
  // own promise.
  const approve = held(room)
  const approved = applicants.approve(applicants.pending[0]!, 2)
  refuseMute('权限不足')
  expect(await muted).toBe(false)
  // The mute on seat 1 is undone, while the approval still pending on seat 2 is left standing.
  expect([seatAt(1).status, seatAt(2).userId]).toEqual(['occupied', 'early'])
  approve()
  expect(await approved).toBe(true)
  expect(seatAt(2)).toMatchObject({ status: 'occupied', displayName: '早到' })
})

test('who has changed the room while a command ran hears nothing of it', async () => {
  const { room, moderation } = open()
  const answer = held(room)
  const isDone = moderation.kickUserFromRoom({ userId: 'troll', displayName: '路人', avatar: '' })
  // Changes the very object the running action holds, as if the user had left the room. The
  // refusal then brings neither a message nor an entry in the list of kicked users.
  room.stay.isCurrent = false
  answer('失败')
  expect([await isDone, toasts, moderation.kickedUsers]).toEqual([false, [], []])
})

test('the room’s own news of what the user did is no second line', async () => {
  const { room, feed, seats: chairs, seatAt } = open()
  await chairs.toggleSeatMute(seatAt(1))
  const news = { text: 'singer 已被管理员闭麦', highlightText: 'singer', mayRepeat: true }
  // The action has already written this line locally. The first event with the same text is taken
  // as its echo and adds nothing.
  feed.addNotice({ ...news, key: 'event 1' })
  expect(room.lines).toEqual([news.text])
  // Another event with a new key is a real repeat, which `mayRepeat` lets through.
  feed.addNotice({ ...news, key: 'event 2' })
  expect(room.lines).toEqual([news.text, news.text])
})

test('one’s own seat: left without a line, given back after a refusal', async () => {
  const { room, seats: chairs, seatAt, refuse } = open({ selfRole: 'SPEAKER' })
  // Seat, role and number of lines, read anew at each call. In the arrays below it comes after the
  // `await`, so it sees the finished action.
  const self = () => [room.state.snapshot?.selfSeatIndex, room.state.snapshot?.selfRole, room.lines.length]
  refuse('服务开小差了')
  expect([await chairs.downSeat(seatAt(3)), ...self()]).toEqual([false, 3, 'speaker', 0])
  // A speaker may not take somebody else down. This stops before any command, so `asked` ends up
  // with two entries, not three.
  expect(await chairs.downSeat(seatAt(1))).toBe(false)
  room.answerCommand = async () => room.changed({ lastErrorMessage: '' })
  // Leaving the seat makes a speaker part of the audience again, and no line tells of it.
  expect([await chairs.downSeat(seatAt(3)), ...self()]).toEqual([true, undefined, 'audience', 0])
  expect(room.asked).toEqual(['downSeat', 'downSeat'])
})

test('without a back end the room is as this phone shows it', async () => {
  const { room, seats: chairs, applicants, seatAt } = open()
  // Returning the unchanged state object is how `RoomActions` recognises that no back end
  // answered. An edit that was shown then counts as done.
  room.answerCommand = async () => room.state
  expect([await chairs.toggleSeatMute(seatAt(1)), seatAt(1).status]).toEqual([true, 'muted'])
  // This applicant isn't among those waiting, so there is nothing to edit. The action fails and
  // shows its fallback text.
  const gone = LiveRoomMicApplicant.fromJson({ userId: 'gone' })
  expect([await applicants.reject(gone, '满了'), toasts]).toEqual([false, ['当前环境未开启主持人管理链路']])
})

test('applicants: who has waited longest first, unread until looked at, busy while decided on', async () => {
  const { room, applicants } = open()
  // Keeps the list as it was at the start; it still holds all three after the rejection has taken
  // one out of `applicants.pending`.
  const { pending } = applicants
  // Sorted by 5000, 9000 and no time, which counts as latest.
  expect(pending.map(({ userId }) => userId)).toEqual(['early', 'late', 'timeless'])
  expect(applicants.hasViewed(pending[0]!)).toBe(false)
  applicants.markViewed()
  expect(applicants.hasViewed(pending[0]!)).toBe(true)
  const answer = held(room)
  const isDone = applicants.reject(pending[1]!, '满了')
  expect(pending.map((applicant) => applicants.isReviewing(applicant))).toEqual([false, true, false])
  expect(applicants.pending.map(({ userId }) => userId)).toEqual(['early', 'timeless'])
  answer('申请超时')
  // The back end's words are not shown as they are, but turned into a message about the
  // application.
  expect([await isDone, toasts]).toEqual([false, ['该上麦申请已失效']])
  // The refused applicant is back in the list and can be decided on again.
  expect([applicants.pending.length, applicants.isReviewing(pending[1]!)]).toEqual([3, false])
})

test.each([
  ['a free one that was picked', 2, 2],
  ['the wished one where somebody sits', 1, 4],
  ['never the host’s', 0, 4],
  ['the wished one without a choice', undefined, 4],
])('an applicant gets %s', async (_, picked, given) => {
  // "early" asked for seat 4. A picked seat is used only if it is a free guest seat: 2 is, 1 has
  // the singer, and 0 is the host's.
  const { applicants, seatAt } = open()
  expect(await applicants.approve(applicants.pending[0]!, picked)).toBe(true)
  expect(seatAt(given).userId).toBe('early')
})

test('nobody is let up into a full room, nor by who has no say', async () => {
  const full = {
    roomId: 'a',
    hostSeat,
    seats: seats.map((chair) => seat(chair.seatIndex, `u${chair.seatIndex}`)),
  }
  // The first room has a user on every guest seat, the second a user without the right to decide.
  // Both stop before a command, and the messages come in loop order.
  for (const { room, applicants } of [open({ room: full }), open({ selfRole: 'SPEAKER' })]) {
    expect([await applicants.approve(applicants.pending[0]!), room.asked]).toEqual([false, []])
  }
  expect(toasts).toEqual(['当前麦位已满，请稍后再试', '暂无操作权限'])
})

test('who is sent away is remembered once, the newest first', async () => {
  const { room, moderation, refuse } = open()
  const user = (userId: string, displayName = userId) => ({ userId, displayName, avatar: '' })
  // The placeholder name is not used in the line, which shows the user id instead.
  await moderation.kickUserFromRoom(user('x', '匿名用户'))
  await moderation.addUserToBlacklist(user('y'))
  // The same user again: the entry moves to the front with the newer name, and no second one is
  // added.
  await moderation.kickUserFromRoom(user('x', '小西'))
  expect(room.lines).toEqual(['x 已被踢出房间', 'y 已被加入黑名单', '小西 已被踢出房间'])
  refuse('该用户已离开房间')
  // A refused kick leaves neither a line nor an entry in the list.
  expect(await moderation.kickUserFromRoom(user('z'))).toBe(false)
  expect(room.lines).toHaveLength(3)
  expect(moderation.kickedUsers.map(({ displayName }) => displayName)).toEqual(['小西', 'y'])
  // Lifting the blacklist entry leaves "y" among the kicked users, so the two lists are kept
  // apart.
  moderation.removeBlacklistedUser(moderation.blacklistedUsers[0]!)
  expect([moderation.blacklistedUsers, moderation.kickedUsers.length]).toEqual([[], 2])

  // Emptied so that the last check sees only the four attempts below, none of which may reach a
  // command.
  toasts.length = 0
  room.asked.length = 0
  for (const id of ['', 'me', 'owner']) expect(await moderation.kickUserFromRoom(user(id))).toBe(false)
  expect(await open({ selfRole: 'AUDIENCE' }).moderation.addUserToBlacklist(user('x'))).toBe(false)
  expect([toasts, room.asked]).toEqual([
    ['缺少用户信息', '不可对自己执行该操作', '不可对房主执行该操作', '暂无操作权限'],
    [],
  ])
})

test('a helper has one role; who is asked sits on a guest’s seat', () => {
  const moderator = { userId: 'singer', nickname: 'singer' }
  const { roles } = open({ room: { roomId: 'a', hostSeat, seats, moderators: [moderator] } })
  // The singer is a moderator already and the owner is the host, so only the user's own seat is
  // left.
  expect(roles.candidatesFor('admin').map(({ userId }) => userId)).toEqual(['me'])
  const [singer] = roles.candidatesFor('reception')
  // The singer is a candidate for reception, not a member yet, so there is nothing to remove.
  expect(roles.remove('reception', singer!)).toBe(false)
  expect(roles.add('reception', singer!)).toBe(true)
  // Adding somebody to one role takes them out of the other.
  expect([roles.membersOf('admin'), roles.membersOf('reception')]).toEqual([[], [singer]])
  expect(roles.add('reception', singer!)).toBe(false)
  expect(roles.add('reception', LiveRoomRoleMember.fromJson({}))).toBe(false)
  // A reception may not appoint an admin.
  expect(open({ selfRole: 'RECEPTION' }).roles.add('admin', singer!)).toBe(false)
  expect(toasts).toEqual([
    '当前接待不存在',
    '已添加接待',
    '该用户已是接待',
    '当前用户信息不完整',
    '暂无操作权限',
  ])
})
