/*
 * Checks the button for the user's own seat: what it reads, which command a tap sends, how long it
 * stays busy and when an error is told. Each test opens a RoomMic on a fake room and a fake clock,
 * so time moves only when the test passes it. Where the timing of an answer matters, the room is
 * told to reply after a given delay.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { FakeClock } from '../../../lib_base/testing/fake_clock'
import { toasts } from '../../../lib_base/testing/toasts'
import type { LiveRoomSessionStateChanges } from '../../../model/live_room/session/live_room_session_state'
import { FakeRoom } from './fake_room'
import { RoomMic } from './room_mic'

beforeEach(() => {
  // RoomMic logs the start and end of its actions, which would clutter the test output.
  vi.spyOn(console, 'info').mockReturnValue()
})

/**
 * Seat numbers start at 1: seats('occupied', 'idle') gives seat 1 taken and seat 2 free.
 */
const seats = (...statuses: readonly string[]) =>
  statuses.map((status, at) => ({ seatIndex: at + 1, status }))

function open(json = {}, state: LiveRoomSessionStateChanges = {}) {
  const clock = new FakeClock()
  const taken = { roomId: 'a', hostSeat: { status: 'idle' }, seats: seats('occupied', 'idle') }
  // The test's own json comes last, so it can replace the role or the whole room.
  const room = new FakeRoom({ selfRole: 'AUDIENCE', room: taken, ...json })
  room.changed(state)
  const answers = (ms: number, changes: LiveRoomSessionStateChanges) => {
    // The sync time of 9 lets the answer count as news from the room; the changes follow it and
    // could override it.
    room.answerCommand = () =>
      new Promise((done) => clock.after(ms, () => done(room.changed({ lastSyncedAtMillis: 9, ...changes }))))
  }
  return { room, clock, answers, mic: new RoomMic(room, clock) }
}

const moderator = { selfRole: 'ADMIN' }
// Each row holds the room's json, the session state, the expected label and the command that a tap
// must send.
test.each([
  [{}, { micApplyState: 'idle' }, '申请上麦', 'applyMic'],
  [{}, { micApplyState: 'requestingPermission' }, '授权中...', 'applyMic'],
  [{}, { micApplyState: 'pendingApproval' }, '取消申请', 'cancelMicApply'],
  [{}, { micApplyState: 'rejected' }, '重新申请', 'applyMic'],
  [moderator, { micApplyState: 'idle' }, '上麦', 'upSeat'],
  [moderator, { micApplyState: 'canceled' }, '上麦', 'upSeat'],
  [{ selfRole: 'SPEAKER', selfSeatIndex: 1 }, { micApplyState: 'approved' }, '下麦', 'downSeat'],
] as const)('%o as %o reads "%s"', async (json, state, label, command) => {
  const { room, mic, clock } = open(json, state)
  expect(mic.applyMicLabel).toBe(label)
  // Not awaited, since the answer may depend on the clock that the next line moves.
  void mic.handleApplyMicTap()
  await clock.pass(300)
  expect(room.asked).toEqual([command])
})

// The button is held for 280 ms or until the answer, whichever is later.
test.each([
  [50, 280],
  [2_000, 2_000],
])('an answer after %i ms frees the button after %i', async (answerMs, freeMs) => {
  const { mic, clock, answers, room } = open()
  answers(answerMs, { micApplyState: 'pendingApproval' })
  void mic.handleApplyMicTap()
  // One millisecond before the release the button must still be busy.
  await clock.pass(freeMs - 1)
  expect([mic.applyMicLabel, mic.canHandleApplyMic]).toEqual(['申请中...', false])
  // A tap on the busy button must do nothing; the count of 1 at the end proves it.
  await mic.handleApplyMicTap()
  await clock.pass(1)
  expect([mic.applyMicLabel, mic.canHandleApplyMic, room.asked.length]).toEqual(['取消申请', true, 1])
})

test('without a free seat nobody is asked', async () => {
  // A muted seat isn't idle, and for a host the host seat is looked at too, so here no seat is
  // left.
  const full = { roomId: 'a', hostSeat: { status: 'occupied' }, seats: seats('occupied', 'muted') }
  const { mic, room } = open({ selfRole: 'HOST', room: full })
  await mic.handleApplyMicTap()
  expect([room.asked, toasts]).toEqual([[], ['当前麦位已满，请稍后再试']])
})

test('a refusal is told, but not in another room', async () => {
  const { mic, clock, answers, room } = open()
  answers(50, { lastErrorMessage: '请开启麦克风权限后再使用' })
  const isDone = mic.upSeatSelf(2)
  await clock.pass(300)
  expect([await isDone, toasts]).toEqual([false, ['请开启麦克风权限后再使用']])
  // Sent from room a and still waiting when the room changes below.
  const isDoneLater = mic.upSeatSelf(2)
  const next = new FakeRoom({ roomId: 'b' })
  room.changed({ snapshot: next.state.snapshot })
  room.currentRoom = next.currentRoom
  room.stay.isCurrent = false
  // The action left behind in room a must not block the button in room b.
  expect(mic.canHandleApplyMic).toBe(true)
  await clock.pass(300)
  // The late answer is neither a success nor told: the one toast is from the first try.
  expect([await isDoneLater, toasts.length]).toEqual([false, 1])
})
