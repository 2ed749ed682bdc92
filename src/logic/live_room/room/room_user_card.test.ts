import { describe, expect, test } from 'vitest'
import { LiveRoomUserProfileTarget } from '../../../model/live_room/people/live_room_user_profile_target'
import type { LiveRoomMessageItem, LiveRoomSeatData } from '../../../model/live_room/room/live_room_records'
import { seatsOf } from '../../../model/live_room/room/live_room_seats'
import { FakeRoom } from './fake_room'
import { RoomRights } from './room_rights'
import { roomUserCard } from './room_user_card'

const taken = (userId: string, seatIndex: number, more = {}) => ({
  userId,
  seatIndex,
  status: 'occupied',
  nickname: userId,
  ...more,
})

/** The owner hosts, "ann" sits on 1, "bo" is muted on 2, the user, "me", sits on 3 or on none, and 4 is locked. */
function roomAs(selfRole: string, selfSeatIndex?: number) {
  const own = selfSeatIndex === undefined ? [] : [taken('me', selfSeatIndex)]
  const hostSeat = taken('owner', 0, { nickname: '晚晚·主持人' })
  const locked = { seatIndex: 4, status: 'locked' }
  const seats = [taken('ann', 1), taken('bo', 2, { status: 'muted' }), ...own, locked]
  const room = new FakeRoom({ selfRole, selfSeatIndex, room: { hostSeat, seats } })
  const { state, currentAudioRoom } = room
  return { state, currentAudioRoom, rights: new RoomRights(room) }
}
type Room = ReturnType<typeof roomAs>

const seatAt = ({ currentAudioRoom }: Room, index: number) =>
  seatsOf(currentAudioRoom).find(({ seatIndex }) => seatIndex === index) as LiveRoomSeatData
const fromSeat = (room: Room, index: number) =>
  roomUserCard(room, LiveRoomUserProfileTarget.fromSeat(seatAt(room, index), false))
const writer = (senderUserId: string, senderNickname = '') =>
  LiveRoomUserProfileTarget.fromMessage(
    {
      senderUserId,
      senderNickname,
      senderAvatar: '',
      senderAvatarFrameUrl: '',
      senderGender: 'female',
    } as LiveRoomMessageItem,
    'publicMessage',
  )

describe('whom the user can do something about', () => {
  test.each([
    ['host', undefined, ['ann', 'bo', 'guest']],
    ['admin', 3, ['ann', 'bo', 'me', 'guest']],
    ['reception', undefined, ['ann', 'bo', 'guest']],
    ['speaker', 3, ['me']],
    ['audience', undefined, []],
  ])('%s', (role, seat, expected) => {
    const room = roomAs(role, seat)
    const people = ['owner', 'ann', 'bo', 'me', 'guest'].filter(
      (userId) => roomUserCard(room, writer(userId)).canManage,
    )
    expect(people).toEqual(expected)
  })
})

test('who has written a line is shown on the seat that they have taken since', () => {
  const room = roomAs('audience')
  const { person, seat } = roomUserCard(room, writer('bo', '阿波'))
  expect(seat?.seatIndex).toBe(2)
  expect(person).toMatchObject({
    nickname: '阿波',
    statusText: '当前已闭麦',
    seatLabel: '2号麦',
    isOnMic: true,
  })

  const guest = roomUserCard(room, writer('guest')).person
  expect(guest).toMatchObject({
    displayName: '匿名用户',
    displayRoleLabel: '房间成员',
    statusText: '房间成员',
    seatLabel: '房间成员',
    displayHeatText: '--',
    isOnMic: false,
  })
  expect(roomUserCard(room, writer('me')).person.isSelf).toBe(true)
})

test('a seat gives the name of who sits there, else its own', () => {
  const room = roomAs('audience', 3)
  expect(fromSeat(room, 0).person).toMatchObject({ nickname: '晚晚', roleLabel: '房主', isHost: true })
  expect(fromSeat(room, 3).person).toMatchObject({ isSelf: true, roleLabel: '在麦用户' })
  expect(fromSeat(room, 4).person.hasUserId).toBe(false)
  const named = (seatIndex: number, displayName: string) =>
    LiveRoomUserProfileTarget.fromSeat(
      { ...seatAt(room, 1), seatIndex, displayName, isHost: seatIndex === 0 },
      false,
    ).nickname
  expect([named(4, '虚位以待'), named(0, '主持位'), named(0, ' ')]).toEqual(['4号麦', '房主', '房主'])
})
