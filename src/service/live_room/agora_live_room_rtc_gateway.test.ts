/*
 * Drives the gateway with a fake engine and a fake clock, and checks what it tells the engine,
 * which events it emits and how its calls end. `setUp` gives a test the gateway together with the
 * record of engine calls and a `state` object, through which the test can make the engine fail,
 * stay silent or report something. One test goes through the possible orders of four steps and
 * compares the outcome with a small model, `channelAfter`; the others look at single rules such as
 * timeouts, cancelled joins and a failing microphone.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import type { LiveRoomRtcEvent } from '../../model/live_room/session/live_room_rtc_event'
import { LiveRoomRtcJoinOptions } from '../../model/live_room/session/live_room_rtc_join_options'
import {
  type RtcEngine,
  type RtcEngineEventHandler,
  RtcError,
  type RtcJoinRequest,
  RtcQuality,
} from '../../platform/rtc/rtc_engine'
import { AgoraLiveRoomRtcGateway } from './agora_live_room_rtc_gateway'

beforeEach(() => {
  // Keeps the log lines of the many expected failures out of the test output.
  for (const method of ['info', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {})
})

const cancelled = '声网 RTC 入会已被离房操作取消'

/** Engines as the gateway makes them one after another. Every call takes a moment. */
function setUp({ appId = 'app', confirms = true } = {}) {
  const calls: string[] = []
  const clock = new FakeClock()
  // Shared with the running engine, so a test can change it midway. `channel` is where the engine
  // is, `engines` counts those made and not yet released, `failing` names the method that throws,
  // and `failure` replaces its default error.
  const state = {
    channel: '',
    engines: 0,
    confirms,
    handler: {} as RtcEngineEventHandler,
    failing: '',
    failure: undefined as Error | undefined,
  }
  const createEngine = async () => {
    let isReleased = false
    state.engines++
    const call = async (name: string, argument: unknown) => {
      // A gateway that held on to an old engine would fail here instead of going unnoticed.
      if (isReleased) throw new Error(`${name} after the release`)
      // Objects are shown as nothing, so a join reads `joinChannel()`, while plain values appear,
      // as in `enableLocalAudio(true)`.
      const shown = typeof argument === 'object' ? '' : String(argument ?? '')
      // Noted before the wait, so calls that are still running or about to fail are in the record
      // too.
      calls.push(`${name}(${shown})`)
      await settle()
      if (state.failing === name) throw state.failure ?? new Error(`${name} failed`)
      if (name === 'release') {
        isReleased = true
        state.engines--
        state.channel = ''
      }
      if (name === 'leaveChannel') state.channel = ''
      if (name !== 'joinChannel') return
      const { channelId, uid } = argument as RtcJoinRequest
      // The confirmation comes a moment after `joinChannel` itself has returned, and doesn't come
      // at all from an engine released in between.
      void settle().then(() => {
        if (isReleased || !state.confirms) return
        state.channel = channelId
        state.handler.onJoinChannelSuccess?.({ channelId, localUid: uid }, 1)
      })
    }
    return new Proxy({} as RtcEngine, {
      get: (_, name) => {
        // `createEngine` is async, so its result is checked for a `then`. If the proxy answered
        // with a function, it would be taken for a promise that doesn't settle.
        if (name === 'then') return undefined
        // Registering takes effect at once and isn't noted in `calls`.
        if (name === 'registerEventHandler')
          return (handler: RtcEngineEventHandler) => {
            state.handler = handler
          }
        return (argument: unknown) => call(String(name), argument)
      },
    })
  }
  const gateway = new AgoraLiveRoomRtcGateway({
    config: { cachedConfig: { agoraAppId: appId } },
    createEngine,
    clock,
  })
  const events: LiveRoomRtcEvent[] = []
  gateway.events.listen((event) => events.push(event))
  return { gateway, calls, clock, state, events }
}

const options = (channelId: string, changes: Partial<LiveRoomRtcJoinOptions> = {}) =>
  new LiveRoomRtcJoinOptions({
    roomId: 'r',
    rtcUserId: '7',
    role: 'host',
    appId: '',
    channelId,
    uid: 7,
    token: 't',
    microphoneMuted: false,
    publishAudio: true,
    subscribeAudio: true,
    ...changes,
  })

/** Lets the engine get on with its calls. */
const moments = async (count: number) => {
  for (let moment = 0; moment < count; moment++) await settle()
}

/**
 * Turns a failure into its message right away, so that a rejection is handled even if the test
 * looks at it much later.
 */
const outcome = (work: Promise<void>) =>
  work.then(
    () => 'done',
    (error: Error) => error.message,
  )

const steps = ['prepare', 'joinA', 'joinB', 'syncB', 'leave'] as const
type Step = (typeof steps)[number]

/** The channel one is in after a step, when all before it have ended. */
const channelAfter = (channel: string, step: Step): string => {
  if (step === 'leave') return ''
  // Syncing moves someone who is in a channel and does nothing for someone who isn't: `'A'`
  // becomes `'B'`, and `''` stays `''`.
  if (step === 'syncB') return channel && 'B'
  // `'joinA'.slice(4)` is `'A'`.
  return step === 'prepare' ? channel : step.slice(4)
}

test('prepare, join, sync and leave end well in every order, at once and one by one', async () => {
  // Five steps in four places give 625 orders, and the two pauses below make that 1250 runs.
  const orders = steps.flatMap((a) =>
    steps.flatMap((b) => steps.flatMap((c) => steps.map((d) => [a, b, c, d]))),
  )
  for (const [order, pause] of orders.flatMap((order) => [0, 3].map((pause) => [order, pause] as const))) {
    const { gateway, state } = setUp()
    const run: Record<Step, () => Promise<void>> = {
      prepare: () => gateway.prepare(),
      joinA: () => gateway.join(options('A')),
      joinB: () => gateway.join(options('B')),
      syncB: () => gateway.sync(options('B')),
      leave: () => gateway.leave(),
    }
    const outcomes: Promise<string>[] = []
    for (const step of order) {
      outcomes.push(outcome(run[step]()))
      await moments(pause)
    }
    const where = `${order.join(' ')} with ${pause} between`
    // Without a leave this is -1: no step may then be cancelled, and the slice below covers the
    // whole order.
    const lastLeave = order.lastIndexOf('leave')
    for (const [at, result] of (await Promise.all(outcomes)).entries()) {
      // A join or sync before the last leave may end either way, depending on how far it got. The
      // other steps have to succeed.
      const isCancelled = at < lastLeave && /join|sync/.test(order[at] ?? '') && result !== 'done'
      expect(result, where).toBe(isCancelled ? cancelled : 'done')
    }
    // For `joinA syncB leave joinA` the model goes through `A`, `B` and nothing, and ends in `A`.
    expect(state.channel, where).toBe(order.reduce(channelAfter, ''))
    // After the last leave only a prepare or a join makes an engine; a sync alone finds no channel
    // and makes none.
    expect(state.engines, where).toBe(order.slice(lastLeave + 1).some((step) => step !== 'syncB') ? 1 : 0)
  }
})

test('leaving fails the joins that wait at once, and what comes after it works', async () => {
  const { gateway, state, calls } = setUp({ confirms: false })
  const waiting = [gateway.join(options('A')), gateway.join(options('B'))].map(outcome)
  await moments(20)
  // The first join holds the turn while it waits for its confirmation, and the second hasn't
  // reached the engine.
  expect(calls.at(-1)).toBe('joinChannel()')
  const left = gateway.leave()
  expect(await Promise.all(waiting)).toEqual([cancelled, cancelled])
  state.confirms = true
  await Promise.all([left, gateway.join(options('C'))])
  expect([state.channel, state.engines]).toEqual(['C', 1])
  // These are the joins of A and C. The one of B was cancelled while it still waited for its turn.
  expect(calls.filter((call) => call === 'joinChannel()')).toHaveLength(2)
})

test('a join that the engine refuses, or says nothing about, fails and leaves no engine behind', async () => {
  const { gateway, state, clock, events } = setUp({ confirms: false })
  const late = outcome(gateway.join(options('A')))
  await moments(20)
  // Exactly the time that the gateway gives the engine to confirm.
  await clock.pass(12_000)
  expect(await late).toBe('声网 RTC 入会成功回调超时')
  const refused = outcome(gateway.join(options('A')))
  await moments(20)
  // Kept beyond the end of its engine, to show below that its late reports have no effect.
  const stale = state.handler
  stale.onError?.(new RtcError('tokenRefused'))
  expect(await refused).toBe('声网 RTC 入会失败: tokenRefused')
  // Events are emitted in a microtask, so they need a moment to arrive.
  await settle()
  const told = events.map(({ kind, displayMessage }) => [kind, displayMessage])
  expect(told).toEqual([['sdkError', '语音房音频服务异常(code=1)']])
  // Neither the timeout nor the refusal may leave an engine or a running timer behind.
  expect([state.engines, clock.pendingCount]).toEqual([0, 0])
  stale.onJoinChannelSuccess?.({ channelId: 'A', localUid: 7 }, 1)
  stale.onUserJoined?.({ channelId: 'A', localUid: 7 }, 8, 1)
  await settle()
  expect(events).toHaveLength(1)
})

test('joining needs an app id, a channel, a number and a token', async () => {
  const { gateway, state } = setUp({ appId: ' ' })
  // Preparing without an app id quietly does nothing, whereas joining without one fails.
  await gateway.prepare()
  expect(state.engines).toBe(0)
  expect(await outcome(gateway.join(options('A')))).toBe('声网 RTC appId 未配置')
  const incomplete = [{ token: ' ' }, { uid: 0, rtcUserId: 'x' }, { channelId: '', roomId: ' ' }]
  for (const changes of incomplete) {
    expect(await outcome(gateway.join(options('A', { appId: 'own', ...changes })))).toBe('语音房音频参数缺失')
  }
  // A blank channel falls back to the trimmed room id, and a uid of 0 to the number in
  // `rtcUserId`.
  await gateway.join(options(' ', { appId: 'own', roomId: ' r ', uid: 0, rtcUserId: '7' }))
  expect(state.channel).toBe('r')
})

test('role, publishing and microphone follow the options, in one join', async () => {
  const { gateway, calls, state } = setUp()
  await gateway.join(options('A', { publishAudio: false }))
  expect(calls).toContain('setClientRole(clientRoleBroadcaster)')
  expect(calls.filter((call) => call.includes('Local'))).toEqual([
    'enableLocalAudio(false)',
    'muteLocalAudioStream(true)',
  ])
  // Emptied in place, because the fake engine goes on pushing to this same array.
  calls.length = 0
  // Someone who doesn't publish has no microphone to open, so the engine isn't even asked whether
  // it is ready.
  await gateway.setMicrophoneMuted(false)
  expect(calls).toEqual([])
  // The channel is already joined, so only role and media change, without a second `joinChannel`.
  await gateway.join(options('A'))
  expect(calls).toEqual([
    'setClientRole(clientRoleBroadcaster)',
    'updateChannelMediaOptions()',
    'enableLocalAudio(true)',
    'muteLocalAudioStream(false)',
  ])
  calls.length = 0
  state.failing = 'microphoneReady'
  expect(await outcome(gateway.setMicrophoneMuted(false))).toBe('microphoneReady failed')
  // When the microphone doesn't become ready, the unmuting is undone before the error is passed
  // on.
  expect(calls.slice(-2)).toEqual(['muteLocalAudioStream(true)', 'enableLocalAudio(false)'])
})

test('a microphone that fails is muted and told of, once', async () => {
  const { gateway, calls, state, events } = setUp()
  await gateway.join(options('A'))
  // Lets the audio setup that follows the confirmation finish, so that it isn't counted after
  // `seated`.
  await settle()
  const fail = () =>
    state.handler.onDeviceFailed?.({ channelId: 'A', localUid: 7 }, new RtcError('microphoneUnavailable'))
  const seated = calls.length
  fail()
  await moments(5)
  expect(calls.slice(seated)).toEqual(['muteLocalAudioStream(true)', 'enableLocalAudio(false)'])
  // `splice(0)` also empties the list, which the expectation of no further event below relies on.
  expect(events.splice(0).at(-1)).toMatchObject({ kind: 'microphoneFailed', rtcUserId: '7' })

  // The call that unmutes fails, and no event repeats it.
  state.failing = 'microphoneReady'
  const unmuted = outcome(gateway.setMicrophoneMuted(false))
  // Enough for the call to finish its turn and wait for the microphone, so the failure is reported
  // in the middle of unmuting.
  await moments(3)
  fail()
  expect([await unmuted, events]).toEqual(['microphoneReady failed', []])
})

test('leaving ends the engine even when it refuses to leave, and passes that on', async () => {
  const { gateway, state } = setUp()
  await gateway.join(options('A'))
  state.failing = 'leaveChannel'
  expect(await outcome(gateway.leave())).toBe('leaveChannel failed')
  // The count is read before the join starts, since array elements are evaluated in order. The new
  // engine can join because nothing makes it leave.
  expect([state.engines, await outcome(gateway.join(options('A')))]).toEqual([0, 'done'])
})

test('the engine reports become events about the right user', async () => {
  const { gateway, state, events } = setUp()
  await gateway.join(options('A'))
  const connection = { channelId: 'A', localUid: 7 }
  const { handler } = state
  // The entry with uid 0 is the local user and has no volume of its own here, so the total of 90
  // is used. User 8 keeps the 12.
  handler.onAudioVolumeIndication?.(
    connection,
    [
      { uid: 0, isTalking: false },
      { uid: 8, volume: 12, isTalking: false },
    ],
    2,
    90,
  )
  handler.onNetworkQuality?.(connection, 0, 1, RtcQuality.qualityVbad)
  // A report without a channel is put down to the joined one, and here a remote user is named.
  handler.onNetworkQuality?.({ channelId: '', localUid: 7 }, 8, 1, RtcQuality.qualityExcellent)
  handler.onUserOffline?.(connection, 8, 'userOfflineDropped')
  handler.onTokenPrivilegeWillExpire?.(connection, 'secret')
  await settle()
  // Volume and code share a column, as the events here fill at most one of them.
  const about = events.map((event) => [
    event.kind,
    event.rtcRoomId,
    event.rtcUserId,
    event.volume || event.code,
    event.packageLostRate,
    event.displayMessage,
  ])
  expect(about).toEqual([
    ['remoteFirstFrame', 'A', '7', 0, 0, ''],
    ['liveMixMemberAudioVolume', 'A', '7', 90, 0, ''],
    ['liveMixMemberAudioVolume', 'A', '8', 12, 0, ''],
    ['networkStats', 'A', '7', 5, 0.25, ''],
    ['networkStats', 'A', '8', 1, 0, ''],
    ['remoteUserOffline', 'A', '8', 0, 0, 'userOfflineDropped'],
    ['tokenWillExpire', 'A', '7', 0, 0, '语音房音频鉴权需要刷新'],
  ])
})

test('where the browser carries no sound, the user reads so instead of being asked to try again', async () => {
  const { gateway, state } = setUp()
  // The engine fails while it is being initialised, before there is a channel to join.
  Object.assign(state, { failing: 'initialize', failure: new RtcError('unsupported') })
  await expect(gateway.join(options('a'))).rejects.toThrow('此浏览器不支持语音')
})
