/*
 * Drives a session from entering to leaving against a simulated town whose clock moves only when a
 * test passes time, so limits, rests and late answers can be checked at chosen moments. Most tests
 * enter through `inRoom`, then change the town: slower answers, refusals, a new seat, a sound
 * event. They compare two sides, what the session says in its state and where the town has the
 * user. Calls that need time are started first and awaited after the clock has been passed, since
 * their answers depend on it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiFailure } from '../../../lib_base/net/api_result'
import { toasts } from '../../../lib_base/testing/toasts'
import { LiveRoomRtcEvent } from '../../../model/live_room/session/live_room_rtc_event'
import type { LiveRoomSessionSnapshot } from '../../../model/live_room/session/live_room_session_snapshot'
import { inRoom } from './fake_live_room_stay'
import { LiveRoomTown } from './fake_live_room_town'

beforeEach(() => {
  // Many tests bring about failures on purpose, so the console is silenced before each of them.
  for (const method of ['info', 'warn', 'error'] as const) vi.spyOn(console, method).mockReturnValue()
})

test('entering brings the room, its chatroom and its sound; leaving leaves nothing', async () => {
  const { town, session, state } = await inRoom()
  expect(state).toMatchObject({ phase: 'active', chatroomPhase: 'joined', rtcPhase: 'joined' })
  expect(town.whereabouts).toEqual(['room a', 'chatroom a', 'sound a'])
  const left = session.leaveRoom()
  // The very same promise, not just an equal state. This holds as `leaveRoom` isn't an async
  // function, which would wrap its result anew on each call.
  expect(session.leaveRoom()).toBe(left)
  await town.clock.pass(100)
  expect(await left).toMatchObject({ phase: 'idle', snapshot: undefined, lastErrorMessage: '' })
  // No pending timer is left either, so the time limits set for the release are gone with it.
  expect([town.whereabouts, town.clock.pendingCount]).toEqual([[], 0])
})

test('who is refused reads why, and is nowhere', async () => {
  const town = new LiveRoomTown()
  town.trouble = () => new ApiFailure(403, '房间已关播')
  const { state } = await inRoom(town)
  expect(state).toMatchObject({ phase: 'failed', lastErrorMessage: '房间已关播', snapshot: undefined })
  // A refused entry has nothing to take back, so no leave is sent after the join.
  expect([town.whereabouts, town.calls]).toEqual([[], ['join a']])

  // The same holds for who is inside already, and enters once more.
  const inside = await inRoom()
  // Only joins fail here. The leave that clears up after the refusal gets through.
  inside.town.trouble = (call) => (call === 'join' ? town.trouble(call) : undefined)
  const again = inside.session.bindRoom(inside.town.previewOf('a'))
  await inside.town.clock.pass(100)
  expect([(await again).phase, inside.town.whereabouts]).toEqual(['failed', []])
  // Without a stay the switch still works, and it must not wipe out the reason that the user is
  // reading.
  await inside.session.audio.setSelfMicrophoneMuted(true)
  expect(inside.session.state.lastErrorMessage).toBe('房间已关播')
})

test('the room that one leaves for another keeps nobody waiting for long', async () => {
  const { town, session } = await inRoom()
  // Twice the 2,000 ms for which the session waits when it releases a room.
  town.delayMs = () => 4_000
  const bound = session.bindRoom(town.previewOf('b'))
  // At 1,900 ms the old room is still waited for. At 2,100 ms the limit is over and the new one is
  // being entered, though the old leave hasn't been answered.
  await town.clock.pass(1_900)
  expect(session.state.phase).toBe('leaving')
  await town.clock.pass(200)
  expect(session.state).toMatchObject({ phase: 'entering', snapshot: undefined })
  town.delayMs = () => 0
  await town.clock.pass(20_000)
  expect((await bound).roomId).toBe('b')
  expect(town.whereabouts).toEqual(['room b', 'chatroom b', 'sound b'])
})

test('who is put out by the late leave of an earlier stay is in again, with the room and its sound made anew', async () => {
  const { town, session } = await inRoom()
  town.delayMs = () => 13_000
  void session.leaveRoom()
  // Lets the leave set out with its 13 seconds before the delay is taken back for what follows.
  await town.clock.pass(0)
  town.delayMs = () => 0
  void session.bindRoom(town.previewOf('a'))
  // Goes past the moment when the slow leave takes effect, which is after the new entry.
  await town.clock.pass(16_000)
  expect(town.whereabouts).toEqual(['room a', 'chatroom a', 'sound a'])
  // Entering asks with a join alone, so a look after the last join is the mark of a sound
  // recovery.
  expect(town.calls.slice(town.calls.lastIndexOf('join a'))).toContain('look a')
})

test('who asks for the room while an answer is under way gets one that tells what has happened since', async () => {
  const { town, session } = await inRoom()
  // The town would otherwise tell the session of the seat, and the refreshes below would prove
  // nothing.
  town.onEventAboutMe = () => {}
  town.delayMs = () => 100
  const looks = () => town.calls.filter((call) => call === 'look a').length
  void session.refreshSnapshot()
  await town.clock.pass(150)
  town.seatMe('a', 2)
  void session.refreshSnapshot()
  // The answer under way may be older than the seat, so it can't serve these two requests. They
  // share one further look, which makes two in all.
  const last = session.refreshSnapshot()
  await town.clock.pass(1_000)
  expect([(await last).snapshot?.selfSeatIndex, looks()]).toEqual([2, 2])
})

test('who gets a seat in a lively room is heard, although the room changes before each answer', async () => {
  const { town, session } = await inRoom()
  const { clock } = town
  town.delayMs = () => 100
  town.seatMe('a', 2)
  await clock.pass(250)
  town.delayMs = () => 0
  town.stir('a')
  await clock.pass(60)
  expect(session.state.snapshot).toMatchObject({ selfSeatIndex: 2, sessionRevision: '3' })
  // Knowing the seat isn't enough: the right to speak is got in a step of its own, so the town is
  // asked as well.
  expect(town.isMeHeardIn('a')).toBe(true)
})

test('who loses a seat and gets another before a heartbeat is heard again, also without the chatroom', async () => {
  const town = new LiveRoomTown()
  // Without a chatroom no event tells of a seat, and the heartbeat is the only way to learn of it.
  vi.spyOn(town.services.chatrooms!, 'join').mockRejectedValue(new Error('不行'))
  const { session } = await inRoom(town)
  // In the second round the seat goes from 2 to none to 3 between two beats. The session never
  // sees the gap, yet the loss has taken the right to speak with it.
  for (const seats of [[2], [-1, 3]]) {
    for (const seatIndex of seats) town.seatMe('a', seatIndex)
    void session.syncHeartbeat()
    await town.clock.pass(100)
    expect(town.isMeHeardIn('a')).toBe(true)
  }
})

/** In a room whose back end doesn't number its answers. */
async function inUnnumberedRoom(town = new LiveRoomTown()) {
  const { api } = town.services
  for (const name of ['joinRoom', 'fetchSnapshot'] as const) {
    // Taken off its object and called without `this`, so these two methods of the fake must not
    // depend on it.
    const ask = api![name] as (...request: unknown[]) => Promise<LiveRoomSessionSnapshot>
    const unnumbered = { sessionRevision: '', selfRevision: '' }
    // Replaced before `inRoom` opens the session, so that the first join is unnumbered as well.
    Object.assign(api!, {
      [name]: async (...request: unknown[]) => (await ask(...request)).copyWith(unnumbered),
    })
  }
  return inRoom(town)
}

test('a back end that doesn’t number its answers isn’t asked for the whole room with each heartbeat', async () => {
  const { town, session } = await inUnnumberedRoom()
  for (let beats = 0; beats < 4; beats++) {
    void session.syncHeartbeat()
    await town.clock.pass(100)
  }
  // Four beats cost one look in all. Blank revisions must not pass for a change each time.
  expect(town.calls.filter((call) => call === 'look a')).toHaveLength(1)
})

test('who gets a seat is heard, also where the back end doesn’t number its answers', async () => {
  const town = new LiveRoomTown()
  vi.spyOn(town.services.chatrooms!, 'join').mockRejectedValue(new Error('不行'))
  const { session } = await inUnnumberedRoom(town)
  town.seatMe('a', 2)
  // No chatroom tells of the seat and the revision stays the same, so only the fetched snapshot
  // itself can show it.
  void session.refreshSnapshot()
  await town.clock.pass(100)
  expect(town.isMeHeardIn('a')).toBe(true)
})

/**
 * Comes from the sound of room a unless `changes` says otherwise, as these are spread last.
 */
const rtcEvent = (kind: LiveRoomRtcEvent['kind'], changes: Partial<LiveRoomRtcEvent> = {}) =>
  new LiveRoomRtcEvent({ kind, atMillis: 1, rtcRoomId: 'sound a', ...changes })

test('a broken connection is made again: soon, or after the rest that follows the last time', async () => {
  const { town, session } = await inRoom()
  const { clock, services } = town
  // Counts recoveries: each looks at the room once, while entering doesn't look at all.
  const joined = () => town.calls.filter((call) => call === 'look a').length
  services.rtc?.events.emit(rtcEvent('sdkError'))
  expect(session.state).toMatchObject({ rtcRecoveryState: 'scheduled', lastErrorMessage: '' })
  await clock.pass(699)
  expect(joined()).toBe(0)
  await clock.pass(100)
  expect([joined(), session.state.rtcRecoveryState, session.state.rtcPhase]).toEqual([1, 'idle', 'joined'])

  // Where IM is lost there is no network, and no use in trying.
  for (const status of ['networkUnavailable', 'connecting'] as const) town.connectionStatusStream.emit(status)
  expect(session.state).toMatchObject({ rtcRecoveryState: 'scheduled', rtcNetworkQuality: 'weak' })
  await clock.pass(5_000)
  town.connectionStatusStream.emit('connected')
  // Counted from the first event, the network is back at 5,799 ms, yet nothing is tried up to
  // 11,799 ms. By 13,299 ms the rest is over and the second recovery is done.
  await clock.pass(6_000)
  expect([joined(), session.state.lastErrorMessage]).toEqual([1, ''])
  await clock.pass(1_500)
  expect([joined(), session.state.rtcRecoveryState]).toEqual([2, 'idle'])

  // A few bad reports mean nothing.
  const report = (packageLostRate: number) =>
    services.rtc?.events.emit(rtcEvent('networkStats', { packageLostRate }))
  await clock.pass(12_000)
  // Four bad reports with a good one in between start nothing. The next, the third in a row, does.
  for (const rate of [0.25, 0.25, 0, 0.25, 0.25]) report(rate)
  expect(session.state.rtcRecoveryState).toBe('idle')
  report(0.25)
  expect(session.state.rtcRecoveryState).toBe('scheduled')
  void session.leaveRoom()
  // Long enough for the scheduled recovery to have begun, had leaving not cancelled it.
  await clock.pass(2_000)
  expect([joined(), clock.pendingCount]).toEqual([2, 0])
})

test('a recovery that comes to nothing says so and leaves no sound on, until the network is back', async () => {
  const { town, session } = await inRoom()
  town.delayMs = () => 9_000
  void session.audio.retryRtcRecovery()
  await town.clock.pass(12_000)
  // Only the sound has failed. The room stays active, with its chatroom.
  expect(session.state).toMatchObject({
    rtcRecoveryState: 'failed',
    rtcPhase: 'failed',
    phase: 'active',
    lastErrorMessage: '语音房音频恢复超时(12000ms)',
  })
  town.delayMs = () => 0
  // The slow answers come in during this time, and none of them may turn the sound on after the
  // failure was told.
  await town.clock.pass(30_000)
  expect(town.whereabouts).toEqual(['room a', 'chatroom a'])
  // News of the room clear the last error, and there still is no sound.
  expect(session.state.rtcFailure).toBe('语音房音频恢复超时(12000ms)')
  town.connectionStatusStream.emit('connected')
  await town.clock.pass(1_000)
  expect(session.state).toMatchObject({ rtcRecoveryState: 'idle', rtcPhase: 'joined' })
})

test('who is put out of the sound by another device doesn’t fight for it', async () => {
  const { town, session } = await inRoom()
  const ends: string[] = []
  session.terminations.listen(({ reason, message }) => ends.push(`${reason} ${message}`))
  town.services.rtc?.events.emit(rtcEvent('kicked'))
  // Counted after the kick. Each of the next steps would otherwise be a reason to connect again,
  // and none may cause a single call.
  const calls = town.calls.length
  for (const status of ['networkUnavailable', 'connected'] as const) town.connectionStatusStream.emit(status)
  town.services.rtc?.events.emit(rtcEvent('sdkError'))
  void session.audio.recoverRtcAfterAppResumed()
  await town.clock.pass(20_000)
  expect([ends, town.calls.length]).toEqual([['sessionReplaced 当前语音房会话已中断'], calls])
  expect(session.state).toMatchObject({ phase: 'failed', rtcRecoveryState: 'idle' })
})

test('lights show who speaks on a seat, for a moment longer than they are loud', async () => {
  const { town, session } = await inRoom()
  const { clock, services } = town
  const shown: string[][] = []
  session.audio.rtcSpeakingChanges.listen((ids) => shown.push([...ids]))
  const hear = (rtcUserId: string, volume: number) =>
    services.rtc?.events.emit(rtcEvent('liveMixMemberAudioVolume', { rtcUserId, volume }))
  // User 8 at 11 is too quiet and at 12 lights up. User 9 is loud but has no seat. The drop to 3
  // doesn't put the light out at once, so a single change is told.
  for (const [rtcUserId, volume] of [
    ['8', 11],
    ['9', 90],
    ['8', 12],
    ['8', 3],
  ] as const)
    hear(rtcUserId, volume)
  // `splice(0)` empties the list, so that each check sees only what came after the one before.
  expect([shown.splice(0), session.state.activeSpeakerRtcUserId]).toEqual([[['8']], '8'])
  await clock.pass(1_000)
  expect(shown).toEqual([])
  // The light is still on after exactly 1,000 ms and goes out one millisecond later.
  await clock.pass(1)
  expect(shown.splice(0)).toEqual([[]])

  // The user is among those who speak, unless they have muted themselves.
  town.seatMe('a', 2)
  await clock.pass(100)
  for (const muted of [true, false]) {
    await session.audio.setSelfMicrophoneMuted(muted)
    hear('7', 50)
    expect(shown.splice(0)).toEqual(muted ? [] : [['7']])
  }
  // The user's own light goes out with the muting, without the usual second.
  void session.audio.setSelfMicrophoneMuted(true)
  await clock.pass(0)
  expect(shown).toEqual([[]])
})

test('a microphone that can’t be opened is muted, and the user is told', async () => {
  const { town, session } = await inRoom()
  town.seatMe('a', 2)
  await town.clock.pass(100)
  expect(town.isMeHeardIn('a')).toBe(true)
  town.services.rtc?.events.emit(rtcEvent('microphoneFailed'))
  await town.clock.pass(10)
  // The switch has to follow the device: shown as open, it would let the user talk to nobody.
  expect([session.audio.isSelfMicrophoneMuted, town.isMicrophoneOn]).toEqual([true, false])
  expect(toasts).toContain('麦克风打开失败，已为你闭麦')
})

test('who listens with an earpiece goes on so after trouble, but not in the next room', async () => {
  const { town, session } = await inRoom()
  const { clock } = town
  // The choice lasts as long as the room does. A recovery joins the sound again and has to apply
  // it, while the next room starts loud.
  await session.audio.setSpeakerEnabled(false)
  void session.audio.retryRtcRecovery()
  await clock.pass(100)
  expect([session.state.rtcPhase, town.isLoud, session.audio.isSpeakerEnabled]).toEqual([
    'joined',
    false,
    false,
  ])
  void session.bindRoom(town.previewOf('b'))
  await clock.pass(100)
  expect([session.state.rtcPhase, town.isLoud, session.audio.isSpeakerEnabled]).toEqual([
    'joined',
    true,
    true,
  ])
})

test('the switches work without a sound service, too', async () => {
  const town = new LiveRoomTown()
  // Opened by hand, as the services have to lack the sound before the session is made.
  const session = town.open({ ...town.services, rtc: undefined })
  void session.bindRoom(town.previewOf('a'))
  await town.clock.pass(100)
  expect(await session.audio.setSelfMicrophoneMuted(true)).toBe(true)
  expect(session.audio.isSelfMicrophoneMuted).toBe(true)
  expect(await session.audio.setSpeakerEnabled(false)).toBe(true)
  void session.dispose()
  await town.clock.pass(100)
})
