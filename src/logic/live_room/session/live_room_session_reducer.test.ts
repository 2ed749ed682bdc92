/*
 * Feeds snapshots and audio events to the session reducer and checks the state that comes out. The
 * helpers build a state that already holds a snapshot of room 'r', then bind a second snapshot of
 * the same room on top of it. Both are at revision 5 unless a test says otherwise, so a test
 * chooses between "same moment" and "later moment" by passing a revision. No gateway or clock is
 * needed: the reducer gets its time as an argument, here 9.
 */
import { expect, test } from 'vitest'
import { LiveRoomRouteArgs } from '../../../model/live_room/live_room_route_args'
import { LiveRoomRtcEvent } from '../../../model/live_room/session/live_room_rtc_event'
import { LiveRoomSessionSnapshot } from '../../../model/live_room/session/live_room_session_snapshot'
import {
  LiveRoomSessionState,
  type LiveRoomSessionStateChanges,
} from '../../../model/live_room/session/live_room_session_state'
import { LiveRoomSessionReducer } from './live_room_session_reducer'

/**
 * Revision 5 comes before the spread, so a test can override it.
 */
const snapshotOf = (json: object) =>
  LiveRoomSessionSnapshot.fromJson({ revision: 5, ...json }, 'r', 'audio11Seat')

/**
 * The changes are spread last, so a test can also replace the snapshot or set phases that no
 * snapshot carries.
 */
const inRoom = (json: object = {}, changes: LiveRoomSessionStateChanges = {}) =>
  LiveRoomSessionState.initial(new LiveRoomRouteArgs({ roomId: 'r' })).copyWith({
    snapshot: snapshotOf(json),
    ...changes,
  })

const bind = (state: LiveRoomSessionState, json: object, options?: { applicants: 'known' }) =>
  LiveRoomSessionReducer.bindSnapshot(state, snapshotOf(json), 9, options)

test('what opens the sound outlasts snapshots that don’t carry it', () => {
  // The blank token and the missing uid both count as not given, so the values of revision 5 stay
  // although the revision moves on to 6.
  const { snapshot } = bind(inRoom({ agoraRtcToken: 't', agoraUid: 7 }), { agoraRtcToken: ' ', revision: 6 })
  expect(snapshot).toMatchObject({ agoraRtcToken: 't', agoraUid: 7, sessionRevision: '6' })
})

test('two views of one moment fill each other’s gaps; a later one stands for itself', () => {
  const line = { id: '1', kind: 'publicChat', text: '你好', createdAtMillis: 1 } as never
  const full = { coverUrl: 'c', notice: '公告', header: { visitorAvatars: ['a'] } }
  const before = inRoom({ room: full, micApplicants: [{ uid: 'waits' }] })
  // The shown line is put in as an override, the part of the feed that the reducer carries over
  // from view to view.
  const state = before.copyWith({
    snapshot: before.snapshot?.copyWith({
      room: before.snapshot.room.copyWith({ messageFeedOverride: [line] }),
    }),
  })
  const view = ({ snapshot }: LiveRoomSessionState) => {
    const { room, pendingMicApplicants } = snapshot!
    const { summary, header, announcement, messageFeed } = room
    return [
      summary.coverUrl,
      header.visitorAvatars.length,
      announcement,
      messageFeed.length,
      pendingMicApplicants.length,
    ]
  }
  expect(view(bind(state, {}))).toEqual(['c', 1, '公告', 1, 1])
  // With 'known' the empty list is an answer, so the waiting applicant goes, while the other gaps
  // are still filled.
  expect(view(bind(state, {}, { applicants: 'known' }))).toEqual(['c', 1, '公告', 1, 0])
  // An empty notice that was sent clears the announcement; one that was left out, as above,
  // doesn't.
  expect(view(bind(state, { room: { notice: '' } }))).toEqual(['c', 1, '', 1, 1])
  // At revision 6 the cover, visitors, notice and applicant are no longer filled in. Only the
  // shown chat line is carried over.
  expect(view(bind(state, { revision: 6 }))).toEqual(['', 0, '', 1, 0])
})

test.each([
  ['a seat says more than a status', { selfSeatIndex: 3, micApplyStatus: 'REJECTED' }, 'approved'],
  ['any spelling', { micApplyStatus: ' Cancelled ' }, 'canceled'],
  ['an application that the back end doesn’t know yet', {}, 'pendingApproval'],
  ['and that it would know by now', { revision: 6 }, 'idle'],
  ['a word that nobody knows', { micApplyStatus: 'ODD' }, 'idle'],
])('what has become of an application: %s', (_, json, micApplyState) => {
  // Each case starts from a pending application, so 'idle' here means that it was dropped.
  expect(bind(inRoom({}, { micApplyState: 'pendingApproval' }), json).micApplyState).toBe(micApplyState)
})

test.each([
  [0.05, 'good'],
  [0.12, 'weak'],
  [0.3, 'poor'],
])('a network that loses %s is %s', (packageLostRate, rtcNetworkQuality) => {
  // 0.12 and 0.3 lie exactly on the limits, which belong to the worse grade.
  const event = new LiveRoomRtcEvent({ kind: 'networkStats', atMillis: 1, rtcRoomId: 'r', packageLostRate })
  expect(LiveRoomSessionReducer.applyRtcEvent(inRoom(), event, 9)).toMatchObject({ rtcNetworkQuality })
})

test('an error of the sound ends the connection, unless that is being mended', () => {
  const event = new LiveRoomRtcEvent({ kind: 'sdkError', atMillis: 1, rtcRoomId: 'r', code: 5 })
  const after = (rtcRecoveryState: 'idle' | 'scheduled') =>
    LiveRoomSessionReducer.applyRtcEvent(inRoom({}, { rtcPhase: 'joined', rtcRecoveryState }), event, 9)
  // The same error is applied twice; only the recovery state before it differs.
  expect(after('idle')).toMatchObject({ rtcPhase: 'failed', lastErrorMessage: '语音房音频服务异常(code=5)' })
  expect(after('scheduled')).toMatchObject({ rtcPhase: 'joined', rtcNetworkQuality: 'poor' })
})
