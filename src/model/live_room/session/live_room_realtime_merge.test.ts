import { expect, test } from 'vitest'
import { Audio11SeatRoomViewData } from '../room/live_room_view_data'
import {
  mergeChatroomEntriesIntoSessionSnapshot,
  mergeRealtimeMembersIntoSessionSnapshot,
  mergeRealtimeSeatsIntoSessionSnapshot,
} from './live_room_realtime_merge'
import { LiveRoomRealtimeMember, LiveRoomRealtimeSeat } from './live_room_realtime_records'
import { LiveRoomCommandResp } from './live_room_replies'
import { mergeCommandRespIntoSessionSnapshot } from './live_room_reply_merge'
import { LiveRoomSessionSnapshot } from './live_room_session_snapshot'

const snapshotOf = (json: object = {}) =>
  LiveRoomSessionSnapshot.fromJson(
    { selfUserId: 'me', sessionRevision: 5, micApplicants: [{ uid: 'waits' }], ...json },
    'r',
    'audio11Seat',
  )

const withEntries = (entries: Readonly<Record<string, object>>, base = snapshotOf()) =>
  mergeChatroomEntriesIntoSessionSnapshot(
    base,
    new Map(Object.entries(entries).map(([key, value]) => [key, JSON.stringify(value)])),
  )

function audio({ room }: LiveRoomSessionSnapshot): Audio11SeatRoomViewData {
  if (!(room instanceof Audio11SeatRoomViewData)) throw new Error('no seats')
  return room
}

const room = { roomId: 'r', sessionRevision: 6 }
const faces = (...avatars: string[]) => avatars.map((avatar, at) => ({ userId: `${at}`, avatar }))

test('the entries tell the whole room; what only the user has stays', () => {
  const base = snapshotOf({ room: { coverUrl: 'c', header: { ownerAvatar: 'o' } }, agoraRtcToken: 't' })
  const seats = [
    { nickname: '阿远' },
    { seatIndex: 0 },
    { seatIndex: 3, nickname: '小北' },
    { seatIndex: 11 },
  ]
  const members = faces('a', ' ', 'b', 'a', 'c', 'd', 'e')
  const next = withEntries({ 'vt-room': room, 'vt-seats': seats, 'vt-members': members }, base)
  expect(next).toMatchObject({ agoraRtcToken: 't', sessionRevision: '6', pendingMicApplicants: [] })
  const { summary, header, hostSeat, seats: guests, announcementProvided, bottomActions } = audio(next)
  expect([summary.roomName, summary.heatText, summary.coverUrl]).toEqual(['语音房', '0', 'c'])
  expect([header.ownerAvatar, header.visitorAvatars]).toEqual(['o', ['a', 'b', 'c', 'd']])
  expect([hostSeat.displayName, hostSeat.isHost, announcementProvided]).toEqual(['阿远', true, true])
  expect(guests.map(({ displayName }) => displayName).slice(0, 4)).toEqual([
    '1号麦',
    '2号麦',
    '小北',
    '4号麦',
  ])
  expect([guests.length, bottomActions.applyMicLabel]).toEqual([10, '申请上麦'])
})

test.each([
  ['still there', 3, [{ seatIndex: 3, status: 'muted', userId: 'me' }], 3],
  ['moved', 3, [{ seatIndex: 3 }, { seatIndex: 5, status: 'occupied', userId: 'me' }], 5],
  ['taken off', 3, [{ seatIndex: 3 }], undefined],
  ['replaced', 3, [{ seatIndex: 3, status: 'occupied', userId: 'other' }], undefined],
  [
    'given one, which comes with a right',
    undefined,
    [{ seatIndex: 3, status: 'occupied', userId: 'me' }],
    undefined,
  ],
])('the user’s own seat as the entries show it: %s', (_, before, seats, after) => {
  const base = snapshotOf({ selfSeatIndex: before, role: before && 'speaker' })
  const next = withEntries({ 'vt-room': room, 'vt-seats': seats }, base)
  expect([next.selfSeatIndex, next.selfRole]).toEqual([after, after === undefined ? 'audience' : 'speaker'])
})

test.each([
  ['take nobody off theirs', 5, 3],
  ['do so where nothing is numbered: rather silent than heard unawares', '', undefined],
])('seats that may be older than the last reply %s', (_, sessionRevision, after) => {
  const base = snapshotOf({ selfSeatIndex: 3, sessionRevision })
  const entries = { 'vt-room': { ...room, sessionRevision }, 'vt-seats': [{ seatIndex: 3 }] }
  expect(withEntries(entries, base).selfSeatIndex).toBe(after)
})

test('entries without seats tell of the room alone, old ones of nothing', () => {
  const next = withEntries({ 'vt-room': { ...room, roomName: '夜谈', announcement: '' } })
  expect([next.room.summary.roomName, next.pendingMicApplicants.length]).toEqual(['夜谈', 1])
  const base = snapshotOf()
  expect(withEntries({ 'vt-room': { ...room, sessionRevision: 4 }, 'vt-seats': [] }, base)).toBe(base)
  expect(withEntries({}, base)).toBe(base)
  expect(audio(withEntries({ 'vt-members-preview': faces('a') })).header.visitorAvatars).toEqual(['a'])
})

test('a change of something else leaves the list of members as it is', () => {
  const members = faces('a', 'b')
  const before = withEntries({ 'vt-room': room, 'vt-seats': [], 'vt-members': members })
  const gift = [{ seatIndex: 1, heatText: '520' }]
  const after = withEntries({ 'vt-room': room, 'vt-seats': gift, 'vt-members': members }, before)
  expect(audio(after).seats[0]?.heatText).toBe('520')
  expect(audio(after).members).toBe(audio(before).members)
  const fewer = withEntries({ 'vt-room': room, 'vt-seats': gift, 'vt-members': faces('a') }, after)
  expect(audio(fewer).members.map(({ userId }) => userId)).toEqual(['0'])
})

test('patches change what they name', () => {
  const base = snapshotOf({ room: { members: [{ userId: 'a', avatar: '1' }, { userId: 'b' }] } })
  const members = (...patch: object[]) =>
    mergeRealtimeMembersIntoSessionSnapshot(
      base,
      patch.map((json) => LiveRoomRealtimeMember.fromJson(json)),
    )
  expect(members({ userId: 'gone', removed: true })).toBe(base)
  const changed = audio(
    members({ userId: 'c', avatar: '3' }, { userId: 'a', avatar: '2' }, { userId: 'b', inRoom: false }),
  )
  expect(changed.members.map(({ userId }) => userId)).toEqual(['a', 'c'])
  expect(changed.header.visitorAvatars).toEqual(['2', '3'])

  const seats = [{ seatIndex: 2, nickname: 'x' }, { seatIndex: 2, nickname: 'y' }, { seatIndex: 11 }]
  const patched = mergeRealtimeSeatsIntoSessionSnapshot(
    base,
    seats.map((json) => LiveRoomRealtimeSeat.fromJson(json)),
  )
  expect(
    audio(patched)
      .seats.map(({ displayName }) => displayName)
      .slice(0, 2),
  ).toEqual(['空位', 'y'])
})

test.each([
  ['in time', 6, { revision: '6', seat: 'new', waiting: 0 }],
  ['overtaken by other changes', 4, { revision: '5', seat: '空位', waiting: 1 }],
])(
  'a command’s reply that comes %s tells what the user is, and the room as far as it knows',
  (_, revision, after) => {
    const reply = LiveRoomCommandResp.parse({
      roomId: 'r',
      sessionRevision: revision,
      seatPatch: [{ seatIndex: 1, nickname: 'new' }],
      micApplyPatch: [],
      selfDelta: { role: 'speaker', seatIndex: 1, micApplyStatus: 'APPROVED' },
    })
    const next = mergeCommandRespIntoSessionSnapshot(snapshotOf(), reply)
    expect(next).toMatchObject({ selfUserId: 'me', selfRole: 'speaker', selfSeatIndex: 1 })
    const { sessionRevision, pendingMicApplicants } = next
    const seat = audio(next).seats[0]?.displayName
    expect({ revision: sessionRevision, seat, waiting: pendingMicApplicants.length }).toEqual(after)
    const silent = mergeCommandRespIntoSessionSnapshot(next, LiveRoomCommandResp.parse({ roomId: 'r' }))
    expect([silent.selfSeatIndex, silent.selfRole]).toEqual([undefined, 'audience'])
  },
)
