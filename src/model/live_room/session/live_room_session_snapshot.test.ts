/*
 * Checks how a snapshot is read from loose JSON, how a copy gives up a seat, and how snapshot and
 * application state together decide who may go to the microphone. Every snapshot comes from one
 * helper with room 'r' and a fixed type as fallbacks, so an 'r' in an expectation means that the
 * JSON named no usable id.
 */
import { expect, test } from 'vitest'
import { LiveRoomRouteArgs } from '../live_room_route_args'
import { LiveRoomSessionSnapshot } from './live_room_session_snapshot'
import { type LiveRoomMicApplyState, LiveRoomSessionState } from './live_room_session_state'

const read = (json: object) =>
  LiveRoomSessionSnapshot.fromJson(json as Record<string, unknown>, 'r', 'audio11Seat')

// Each row lists just the fields that matter to it. A missing heartbeat gives 15 seconds, whereas
// a given 0 stays 0; an unreadable 'perhaps' falls back to what the room's type says of sound.
test.each([
  ['what nobody said', {}, { chatroomId: 'r', heartbeatInterval: 15_000, messageFeedLimit: 50 }],
  ['a blank first key wins', { chatroomId: ' ', chatRoomId: 'c' }, { chatroomId: 'r' }],
  ['a seat as text', { selfSeatIndex: '3', seatIndex: 4 }, { selfSeatIndex: 3 }],
  ['the host’s seat', { seatIndex: 0 }, { selfSeatIndex: 0 }],
  ['no seat', { selfSeatIndex: 'none' }, { selfSeatIndex: undefined }],
  ['limits', { messageFeedLimit: 0, heartbeatSeconds: 0 }, { messageFeedLimit: 1, heartbeatInterval: 0 }],
  ['a role in other words', { userRole: ' Room_Owner ' }, { selfRole: 'host' }],
  ['no sound wanted', { rtcEnabled: 'no' }, { enableRtcSync: false }],
  ['no word of sound', { rtcEnabled: 'perhaps' }, { enableRtcSync: true }],
  ['a type without sound', { roomType: 'unknown' }, { enableRtcSync: false }],
  ['a room inside', { room: { roomId: 'inner' }, revision: 7 }, { roomId: 'inner', sessionRevision: '7' }],
])('a snapshot is read leniently: %s', (_, json, fields) => {
  const snapshot = read(json)
  for (const [name, value] of Object.entries(fields)) {
    expect(snapshot[name as keyof typeof snapshot], name).toEqual(value)
  }
})

test('applicants that are no records are skipped, and a seat can be given up', () => {
  const snapshot = read({ pendingMicApplicants: [5, { uid: 'u' }], selfSeatIndex: 4 })
  expect(snapshot.pendingMicApplicants.map(({ userId }) => userId)).toEqual(['u'])
  expect(snapshot.copyWith({ selfRole: 'speaker' }).selfSeatIndex).toBe(4)
  // The clearing flag wins over a seat given in the same call.
  expect(snapshot.copyWith({ clearSelfSeatIndex: true, selfSeatIndex: 2 }).selfSeatIndex).toBeUndefined()
})

// The state in the third column belongs to the session, not to the JSON. Seat 0 counts as seated,
// because the check is against undefined and not for truthiness.
test.each<[string, object, LiveRoomMicApplyState, { apply: boolean; direct: boolean }]>([
  ['a listener', {}, 'rejected', { apply: true, direct: false }],
  ['a listener who waits', {}, 'pendingApproval', { apply: false, direct: false }],
  ['a moderator', { role: 'admin' }, 'idle', { apply: false, direct: true }],
  ['a seated moderator', { role: 'admin', seatIndex: 0 }, 'approved', { apply: false, direct: false }],
  ['a room without a queue', { roomType: 'video_1_up' }, 'idle', { apply: false, direct: false }],
])('who may go to the microphone: %s', (_, json, micApplyState, { apply, direct }) => {
  const initial = LiveRoomSessionState.initial(new LiveRoomRouteArgs({ roomId: 'asked' }))
  // Before a snapshot is bound, the id comes from the route and nobody can apply.
  expect([initial.roomId, initial.canApplyMic]).toEqual(['asked', false])
  const state = initial.copyWith({ snapshot: read(json), micApplyState })
  expect([state.canApplyMic, state.canDirectUpMic]).toEqual([apply, direct])
  expect(state.copyWith({ clearSnapshot: true }).snapshot).toBeUndefined()
})
