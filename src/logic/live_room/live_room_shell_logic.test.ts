import { beforeEach, expect, test, vi } from 'vitest'
import { ApiFailure } from '../../lib_base/net/api_result'
import { toasts } from '../../lib_base/testing/toasts'
import { EventStream } from '../../lib_base/util/event_stream'
import { MediaFloatingOverlayService } from '../../manager/media/media_floating_overlay_service'
import { MediaSessionCoordinator } from '../../manager/media/media_session_coordinator'
import { UserManager } from '../../manager/user/user_manager'
import { LiveRoomChatroomEvent } from '../../model/live_room/events/live_room_chatroom_event'
import { LiveRoomRouteArgs } from '../../model/live_room/live_room_route_args'
import { LiveRoomMockData } from '../../model/live_room/room/live_room_mock_data'
import type { LiveRoomSummary } from '../../model/live_room/room/live_room_records'
import type { AppLifeCycleState } from '../../platform/host/app_life_cycle'
import type { ImMessage } from '../../platform/im/im_message'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { LiveRoomShellLogic } from './live_room_shell_logic'
import { LiveRoomTown } from './session/fake_live_room_town'

beforeEach(() => {
  for (const method of ['info', 'warn', 'error'] as const) vi.spyOn(console, method).mockReturnValue()
})

/** On the way into room a. */
function visit(
  town = new LiveRoomTown(),
  media = new MediaSessionCoordinator(),
  preferences = memoryPreferences(),
) {
  const args = new LiveRoomRouteArgs({ roomId: 'a', initialPreviewRoom: town.previewOf('a') })
  const floating = new MediaFloatingOverlayService(() => true)
  const lifeCycles = new EventStream<AppLifeCycleState>()
  const users = new UserManager()
  const room = new LiveRoomShellLogic(args, {
    session: town.open(),
    media,
    floating,
    users,
    bannerApi: { fetchBanners: async () => [] },
    preferences,
    clock: town.clock,
    lifeCycle: { state: 'resumed', onChange: (listener) => lifeCycles.listen(listener) },
  })
  room.open()
  const end = async () => {
    room.close()
    await town.clock.pass(5_000)
    expect([town.whereabouts, town.clock.pendingCount]).toEqual([[], 0])
    expect(media.hasActiveLiveRoom).toBe(false)
  }
  return { town, media, room, users, lifeCycles, end }
}

test('during a call nobody enters; once it is over, a second try does', async () => {
  const media = new MediaSessionCoordinator()
  media.claimCall('1')
  const { town, room, end } = visit(new LiveRoomTown(), media)
  await town.clock.pass(100)
  expect([room.entry.state, town.calls, toasts]).toEqual(['error', [], ['当前正在通话中，请先结束通话']])
  expect(await room.exit.minimizeToOverlay()).toBe(false)

  media.releaseCall('1')
  void room.entry.retryCurrentRoom()
  await town.clock.pass(100)
  expect([room.entry.state, town.whereabouts[0]]).toEqual(['idle', 'room a'])
  await end()
})

test.each([
  ['房间已关播', 'error', false],
  ['服务开小差了', 'idle', true],
])('"%s" is told once, and leaves the page %s', async (message, state, staysInSight) => {
  const town = new LiveRoomTown()
  town.trouble = (call) => (call === 'join' ? new ApiFailure(1, message) : undefined)
  const { room, end } = visit(town)
  expect(room.entry.shouldShowEntryBackgroundOnly('a')).toBe(true)
  await town.clock.pass(100)
  expect([room.entry.state, room.entry.errorText, toasts]).toEqual([state, message, [message]])
  expect(room.entry.shouldShowInlineErrorState).toBe(staysInSight || state === 'error')
  town.trouble = () => undefined
  void room.entry.retryCurrentRoom()
  await town.clock.pass(100)
  expect([room.entry.state, room.entry.shouldShowInlineErrorState]).toEqual(['idle', false])
  await end()
})

test('a room that lets nobody in leads back to the one before', async () => {
  const { town, room, end } = visit()
  await town.clock.pass(100)
  town.trouble = (call) =>
    call === 'join' && room.currentRoomId === 'b' ? new ApiFailure(1, '房间已关播') : undefined
  void room.pager.openRoom('b')
  expect(room.currentRoomId).toBe('b')
  await town.clock.pass(5_000)
  expect([room.currentRoomId, room.entry.state, town.whereabouts[0]]).toEqual(['a', 'idle', 'room a'])
  expect(toasts).toEqual(['房间已关播，暂时无法进入'])
  await end()
})

test('who is led back to a room that fails by now can try again', async () => {
  const { town, room, end } = visit()
  await town.clock.pass(100)
  town.trouble = (call) => {
    const why = room.currentRoomId === 'b' ? '房间已关播' : '服务开小差了'
    return call === 'join' ? new ApiFailure(1, why) : undefined
  }
  void room.pager.openRoom('b')
  await town.clock.pass(5_000)
  expect([room.currentRoomId, room.entry.state, room.entry.errorText]).toEqual(['a', 'error', '服务开小差了'])
  expect(toasts).toEqual(['房间已关播，暂时无法进入', '服务开小差了'])
  await end()
})

test('who is put out learns it once, and nothing goes on', async () => {
  const { town, media, room, end } = visit()
  const goAway = vi.fn()
  room.exit.roomClosedIntents.listen(goAway)
  await town.clock.pass(100)
  expect(media.hasActiveLiveRoom).toBe(true)
  town.roomOf('a').isMeInside = false
  await town.clock.pass(40_000)
  expect([goAway.mock.calls.length, toasts.length, media.currentClaim]).toEqual([1, 1, undefined])
  expect(room.canUseRoomInteractions('a')).toBe(false)
  expect(room.state.snapshot?.roomId, 'the room stays in sight until its page has gone').toBe('a')
  await end()
})

test.each([
  ['KICK_USER', 'somebody', false],
  ['KICK_USER', 'me', true],
  ['BAN_USER', 'somebody', false],
  ['BAN_USER', 'me', true],
  ['CLOSE_ROOM', '', true],
])('%s of "%s" ends the user’s own stay: %s', async (type, targetUserId, endsIt) => {
  const { town, room, end } = visit()
  await town.clock.pass(100)
  room.exit.onEvent(LiveRoomChatroomEvent.fromJson({ type, targetUserId }))
  expect(room.exit.hasClosed).toBe(endsIt)
  await end()
})

test('a message doesn’t bring back the seats of the moment before', async () => {
  const { town, room, end } = visit()
  await town.clock.pass(100)
  const entries = new Map(
    Object.entries({
      'vt-room': JSON.stringify({ roomId: 'a', sessionRevision: 9 }),
      'vt-seats': JSON.stringify([{ seatIndex: 3, userId: 'x', status: 'occupied' }]),
    }),
  )
  const text = JSON.stringify({ id: '1', type: 'SEND_MESSAGE', message: '小北：大家好' })
  const message = { conversationType: 'chatroom', targetId: 'a', messageType: 'text', text } as ImMessage
  town.entryChanges.emit({ operationType: 'update', roomId: 'a', entries })
  town.services.im?.receivedMessageStream.emit({ message, offline: false })
  await town.clock.pass(100)
  expect(room.currentRoom.messageFeed).toHaveLength(1)
  expect(room.currentAudioRoom?.seats[2]?.userId).toBe('x')
  await end()
})

test('what becomes of an application is told, although the user asks again in the same moment', async () => {
  const { town, room, end } = visit()
  await town.clock.pass(100)
  for (const selfMicApplyStatus of ['PENDING', 'REJECTED', 'PENDING']) {
    room.session.editSnapshot((snapshot) => snapshot.copyWith({ selfMicApplyStatus }))
  }
  expect([room.state.micApplyState, toasts]).toEqual(['pendingApproval', ['上麦申请已被拒绝']])
  expect(room.currentRoom.messageFeed.map(({ text }) => text)).toEqual(['上麦申请已被拒绝'])
  await end()
})

test('who comes back to the app tells the room at once that they are there', async () => {
  const { town, lifeCycles, end } = visit()
  await town.clock.pass(100)
  const beats = () => town.calls.filter((call) => call === 'beat a').length
  lifeCycles.emit('hidden')
  lifeCycles.emit('resumed')
  expect(beats()).toBe(1)
  await end()
  lifeCycles.emit('resumed')
  expect(beats()).toBe(1)
})

test('a reload opens no microphone that was off, and a new seat comes with an open one', async () => {
  const preferences = memoryPreferences()
  const town = new LiveRoomTown()
  const enter = async () => {
    const phone = visit(town, new MediaSessionCoordinator(), preferences)
    town.onEventAboutMe = () => void phone.room.session.refreshSnapshot()
    await town.clock.pass(100)
    return phone
  }
  const toggle = async ({ audio }: LiveRoomShellLogic) => {
    void audio.toggleSelfMicrophone()
    await town.clock.pass(10)
  }
  /** The old window has no time to say anything. */
  const reload = async ({ room }: ReturnType<typeof visit>) => {
    town.trouble = (call) => (call === 'leave' ? new ApiFailure(500, '') : undefined)
    room.close()
    await town.clock.pass(100)
    town.trouble = () => undefined
    return enter()
  }
  let phone = await enter()
  town.seatMe('a', 2)
  await town.clock.pass(100)
  expect(town.isMeHeardIn('a')).toBe(true)
  phone = await reload(phone)
  expect(town.isMeHeardIn('a')).toBe(true)

  await toggle(phone.room)
  phone = await reload(phone)
  expect([phone.room.audio.isSelfMicrophoneMuted, town.isMeHeardIn('a')]).toEqual([true, false])
  await toggle(phone.room)
  expect(town.isMeHeardIn('a')).toBe(true)
  await toggle(phone.room)
  for (const seatIndex of [-1, 3]) {
    town.seatMe('a', seatIndex)
    await town.clock.pass(100)
  }
  expect([phone.room.audio.isSelfMicrophoneMuted, town.isMeHeardIn('a')]).toEqual([false, true])
  phone = await reload(phone)
  expect(town.isMeHeardIn('a')).toBe(true)
  await phone.end()
})

test('who signs out leaves at once, while the back end still knows them', async () => {
  const { town, users, end } = visit()
  await town.clock.pass(100)
  users.hooks.leaveRoom?.()
  expect(town.calls.at(-1)).toBe('leave a')
  await end()
})

test('without a back end one looks around in the app’s own rooms', async () => {
  const town = new LiveRoomTown()
  const media = new MediaSessionCoordinator()
  const { clock, gates } = town.services
  const room = new LiveRoomShellLogic(new LiveRoomRouteArgs({ roomId: 'room_2' }), {
    session: town.open({ clock, gates }),
    media,
    floating: new MediaFloatingOverlayService(() => true),
    sampleRooms: LiveRoomMockData.buildRooms(),
    bannerApi: { fetchBanners: async () => [] },
    clock: town.clock,
  })
  room.open()
  await town.clock.pass(5_000)
  const idsOf = (rooms: readonly LiveRoomSummary[]) => rooms.map(({ roomId }) => roomId.slice(-1)).join('')
  const { recentRooms, recommendedRooms } = room.currentRoom.switchPanelData
  expect([idsOf(recentRooms), idsOf(recommendedRooms)]).toEqual(['2134', '1345'])
  expect([room.pager.rooms.length, room.canUseRoomInteractions('room_2')]).toEqual([7, true])
  expect(room.pager.isPreview('room_2'), 'one is in it by now').toBe(false)

  void room.pager.openRoom('gone')
  await town.clock.pass(5_000)
  expect(room.currentRoom.summary.roomName).toBe('房间不存在或已下线')

  void room.pager.openRoom('room_3')
  await town.clock.pass(5_000)
  expect(await room.exit.closeCurrentRoom()).toBe(false)
  room.session.editSnapshot((snapshot) => snapshot.copyWith({ selfRole: 'host' }))
  const isClosed = room.exit.closeCurrentRoom()
  await town.clock.pass(5_000)
  expect([await isClosed, room.canUseRoomInteractions('room_3')]).toEqual([true, false])
  expect(toasts.slice(-2)).toEqual(['仅房主可关播', '房间已关播'])
  room.close()
  await town.clock.pass(5_000)
})
