/*
 * Plays one whole visit of three phones, a host, a singer and a troll, against the sandbox back
 * end and checks what the back end holds afterwards. `enter` builds a real `LiveRoomShellLogic`
 * whose HTTP engine hands each request straight to the sandbox and notes its body in `told`.
 * `done` starts nothing itself; it moves the shared fake clock so that work already begun can
 * finish. The steps build on each other, so their order matters: an application must exist before
 * it is refused, and a seat must be taken before it is muted.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Accounts } from '../../../sandbox/accounts/accounts'
import type { Method } from '../../../sandbox/core/api'
import { emptySeats, memberOf, seatIndexOf } from '../../../sandbox/rooms/room'
import { Rooms } from '../../../sandbox/rooms/rooms'
import { Diamonds } from '../../../sandbox/wallet/diamonds'
import { useBackEnd } from '../../../tests/support/back_end'
import { ApiClient } from '../../lib_base/net/api_client'
import { FakeClock } from '../../lib_base/testing/fake_clock'
import type { JsonMap } from '../../lib_base/util/record_reader'
import { MediaFloatingOverlayService } from '../../manager/media/media_floating_overlay_service'
import { MediaSessionCoordinator } from '../../manager/media/media_session_coordinator'
import { UserManager } from '../../manager/user/user_manager'
import { ChatGiftItem } from '../../model/gift/chat_gift_models'
import { LiveRoomRouteArgs } from '../../model/live_room/live_room_route_args'
import { seatsOf } from '../../model/live_room/room/live_room_seats'
import { UserResp } from '../../model/user/user_resp'
import type { HttpEngine, HttpRequest } from '../../platform/http/http_engine'
import { LiveRoomApiGateway } from '../../service/live_room/live_room_api_gateway'
import { LiveRoomOperationGate } from '../../service/live_room/live_room_operation_gate'
import { LiveRoomShellLogic } from './live_room_shell_logic'
import { LiveRoomSessionCoordinator } from './session/live_room_session_coordinator'

beforeEach(() => {
  for (const method of ['info', 'warn', 'error'] as const) vi.spyOn(console, method).mockReturnValue()
})

const backEnd = useBackEnd()
/**
 * Shared by all the phones: time passed for one of them passes for the others too.
 */
const clock = new FakeClock()
/** What the phones have told the back end. */
const told: JsonMap[] = []

/** Somebody's phone in the room. It has no chatroom: what others do, it sees when it looks. */
async function enter(userId: string, roomId: string) {
  // Stands in for the network. The base address only lets a relative `url` be parsed, and just the
  // path goes on, so a query string would be lost. A body that isn't a string counts as an empty
  // object.
  const send = async ({ method, url, body }: HttpRequest) => {
    const json = typeof body === 'string' ? JSON.parse(body) : {}
    told.push(json)
    const answer = backEnd.ask(userId, method as Method, new URL(url, 'http://sandbox').pathname, json)
    return { status: 200, headers: new Headers(), body: JSON.stringify(answer) }
  }
  const api = new LiveRoomApiGateway(new ApiClient({ send } as HttpEngine))
  // Made anew for each phone, like the user and the media services below, so the phones share only
  // the clock, the back end and `told`.
  const gates = { rooms: new LiveRoomOperationGate(), chatrooms: new LiveRoomOperationGate() }
  const args = new LiveRoomRouteArgs({ roomId })
  const users = new UserManager()
  users.user = UserResp.fromJson({ userId, token: 't' })
  const room = new LiveRoomShellLogic(args, {
    session: new LiveRoomSessionCoordinator(args, { api, gates, clock }),
    media: new MediaSessionCoordinator(),
    floating: new MediaFloatingOverlayService(() => true),
    bannerApi: { fetchBanners: async () => [] },
    users,
    clock,
  })
  room.open()
  // Entering runs on the fake clock, so the room is handed out only after a second of it.
  await clock.pass(1_000)
  return Object.assign(room, {
    // Looked up in the current room at each call, so a seat passed to an operation shows what this
    // phone knows by then.
    seat: (index: number) => seatsOf(room.currentRoom).find(({ seatIndex }) => seatIndex === index)!,
    user: { userId, displayName: 'Ta', avatar: '' },
  })
}

/** Done, with all that follows on the phones. */
async function done<T>(work: Promise<T>): Promise<T> {
  // The clock goes first: work that waits for a timer of this clock would never settle if it were
  // awaited before.
  await clock.pass(700)
  return work
}

test('whatever somebody does in a room, the back end does just that', async () => {
  const { sandbox } = backEnd
  const [rooms, accounts, diamonds] = [
    sandbox.service(Rooms),
    sandbox.service(Accounts),
    sandbox.service(Diamonds),
  ]
  const [hostId, singerId, trollId] = ['房主', '歌手', '路人'].map(
    (nickname) => accounts.create({ nickname }).userId,
  )
  // A copy of the sandbox's first room, emptied of seats, members and staff, so that only these
  // three people count in the checks below.
  const { id } = rooms.add({
    ...rooms.all()[0]!,
    ownerUserId: hostId!,
    seats: emptySeats,
    members: [],
    staff: {},
  })
  const host = await enter(hostId!, id)
  const singer = await enter(singerId!, id)
  const troll = await enter(trollId!, id)
  // Functions, not values: each check asks the back end's room again after the step before it.
  const now = () => rooms.find(id)!
  const application = () => memberOf(now(), singerId!)?.application
  const look = (room: LiveRoomShellLogic) => done(room.applicants.refreshRoom(''))

  // Who asks for a seat takes it back, is refused with a reason, and gets one at last.
  expect(await done(singer.mic.applyMicToSeat(singer.seat(3)))).toBe(true)
  expect(application()).toMatchObject({ status: 'PENDING', seatIndex: 3 })
  // The same tap takes back an application that is pending and, two lines on, makes a new one when
  // none is.
  await done(singer.mic.handleApplyMicTap())
  expect(application()).toMatchObject({ status: 'CANCELED' })
  await done(singer.mic.handleApplyMicTap())
  // Without a chatroom the host learns of the application only by refreshing, and `pending[0]`
  // would be missing otherwise.
  await look(host)
  expect(await done(host.applicants.reject(host.applicants.pending[0]!, '麦位已满'))).toBe(true)
  expect(application()).toMatchObject({ status: 'REJECTED', reason: '麦位已满' })
  // The singer's phone has to learn of the refusal too, before the next tap is to apply again.
  await look(singer)
  await done(singer.mic.handleApplyMicTap())
  await look(host)
  // The seat is named here, so the singer lands on 4, whatever seat the application was for.
  expect(await done(host.applicants.approve(host.applicants.pending[0]!, 4))).toBe(true)
  expect(seatIndexOf(now(), singerId!)).toBe(4)

  // Who sits there is muted, heard again, and taken down.
  expect(await done(host.seats.toggleSeatMute(host.seat(4)))).toBe(true)
  expect(now().seats[4]?.isMuted).toBe(true)
  expect(await done(host.seats.toggleSeatMute(host.seat(4)))).toBe(true)
  expect(now().seats[4]?.isMuted).toBe(false)
  expect(await done(host.seats.downSeat(host.seat(4)))).toBe(true)
  expect(seatIndexOf(now(), singerId!)).toBe(-1)

  // Words and gifts.
  expect(await done(host.mic.upSeatSelf(2))).toBe(true)
  expect(seatIndexOf(now(), hostId!)).toBe(2)
  // Lets the singer's phone see the host on seat 2 before a gift goes there.
  await look(singer)
  expect(await done(singer.messages.sendRoomMessage('大家好'))).toBe(true)
  expect(singer.currentRoom.messageFeed.at(-1)).toMatchObject({ text: '大家好', senderUserId: singerId })
  diamonds.add(singerId!, 100)
  const rose = ChatGiftItem.fromJson({ id: 'rose' })
  await done(singer.gifts.sendGift(rose, 2, { userIds: [hostId!], isEveryone: false }))
  // Two roses cost 38 of the 100 diamonds, which leaves 62, and the same 38 is added to the host's
  // charm.
  expect([diamonds.balance(singerId!), now().charm[hostId!]]).toEqual([62, 38])
  // For somebody who has a seat, the tap means leaving it.
  await done(host.mic.handleApplyMicTap())
  expect(seatIndexOf(now(), hostId!)).toBe(-1)

  // One has to go, the other mustn't come again.
  expect(await done(host.moderation.kickUserFromRoom(singer.user))).toBe(true)
  expect(await done(host.moderation.addUserToBlacklist(troll.user))).toBe(true)
  // Both are gone from the members, but only the troll is banned.
  expect([now().members.map(({ userId }) => userId), now().bannedUserIds]).toEqual([[hostId], [trollId]])

  // Bodies without a `reason` drop out through the empty array. The order is that of the steps:
  // the host's way up and down, then the kick and the ban.
  const reasons = told.flatMap(({ reason }) => reason ?? [])
  expect(reasons).toEqual(['用户主动上麦', '用户主动下麦', '房管踢出房间', '房管加入黑名单'])
  const traces = told.flatMap(({ clientTraceId }) => clientTraceId ?? [])
  // Collects the traces that don't fit instead of testing each, so a failure shows them.
  expect(traces.filter((trace) => !/^live_room_mic_/.test(String(trace)))).toEqual([])
  for (const room of [host, singer, troll]) room.close()
  // Gives timers left over from closing the rooms time to run out.
  await clock.pass(5_000)
})
