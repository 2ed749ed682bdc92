/*
 * Tests the call gateway against a recording engine, and the token gateway against a fake HTTP
 * client. `setUp` builds a fresh gateway whose engine is a proxy: method calls land in `calls` by
 * name and argument, while what the listeners hear lands in `told`. The call tests join first,
 * then compare these lists or fire the captured event handler by hand.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import type { CallMediaMode } from '../../model/call/call_mini_overlay_data'
import { type RtcEngine, type RtcEngineEventHandler, RtcError } from '../../platform/rtc/rtc_engine'
import { AgoraCallSdkGateway } from './agora_call_sdk_gateway'
import { CallRtcTokenGateway } from './call_rtc_token_gateway'

beforeEach(() => {
  for (const method of ['info', 'warn', 'error'] as const)
    vi.spyOn(console, method).mockImplementation(() => {})
})

function setUp(failing = '') {
  const calls: unknown[] = []
  const told: unknown[] = []
  const note = (name: string) => (value: unknown) => void told.push([name, value])
  let handler: RtcEngineEventHandler = {}
  // The proxy answers to whatever method name the gateway uses, so the engine interface needn't be
  // written out. A call is recorded before `failing` makes it reject, so a failed step still shows
  // in `calls`.
  const engine = new Proxy({} as RtcEngine, {
    get: (_, name) => {
      // `createEngine` resolves with this proxy, and a promise calls `then` on an object that has
      // one. Without this line the proxy would pass for a thenable that never settles, and
      // `joinCall` would hang.
      if (name === 'then') return undefined
      return async (argument: unknown) => {
        if (name === 'registerEventHandler') handler = argument as RtcEngineEventHandler
        else calls.push([name, argument])
        if (name === failing) throw new RtcError('cameraUnavailable')
      }
    },
  })
  const gateway = new AgoraCallSdkGateway(
    {
      onConnected: () => note('connected')(undefined),
      onDisconnected: () => note('disconnected')(undefined),
      onError: note('error'),
      onRemoteCameraChanged: note('remoteCamera'),
      onDeviceFailed: note('deviceFailed'),
    },
    { config: {}, createEngine: async () => engine },
  )
  const join = (mediaMode: CallMediaMode, agoraAppId = 'app') =>
    gateway.joinCall({
      callId: 'c',
      mediaMode,
      isCaller: true,
      channelId: 'ch',
      agoraAppId,
      token: 't',
      local: { userId: 'ann', agoraUid: 1 },
      peer: { userId: 'bo', agoraUid: 2 },
    })
  // `handler` is handed out as a function because the variable is replaced during `join`; its
  // plain value would stay the empty object.
  return { calls, told, gateway, join, handler: () => handler }
}

test('a call joins with its camera only when it has pictures, and without an app id not at all', async () => {
  for (const mediaMode of ['audio', 'video'] as const) {
    const { calls, join } = setUp()
    await join(mediaMode)
    const isVideo = mediaMode === 'video'
    expect(calls.some((call) => (call as string[])[0] === 'startPreview')).toBe(isVideo)
    expect(calls.at(-1)).toMatchObject([
      'joinChannel',
      { token: 't', uid: 1, options: { publishCameraTrack: isVideo, autoSubscribeVideo: isVideo } },
    ])
  }
  // The id ' ' trims to nothing and the config given in `setUp` has no cached one to fall back on.
  await expect(setUp().join('audio', ' ')).rejects.toThrow('声网 appId 未配置')
})

test('a camera that doesn’t open leaves the call as it is; a channel that can’t be joined frees everything', async () => {
  const broken = setUp('startPreview')
  await broken.join('video')
  expect(broken.told).toEqual([['deviceFailed', 'camera']])
  const refused = setUp('joinChannel')
  await expect(refused.join('video')).rejects.toBeInstanceOf(RtcError)
  // The gateway calls `leave` before it rethrows, so `release` is the last thing the engine hears.
  expect(refused.calls.at(-1)).toEqual(['release', undefined])
})

test('only the other one’s camera counts', async () => {
  const { told, join, handler } = setUp()
  await join('video')
  const connection = { channelId: 'ch', localUid: 1 }
  // The peer joined with uid 2, so the event for uid 9 is dropped, and only the next one reaches
  // `told`, with muted `true` turned into camera `false`.
  handler().onUserMuteVideo?.(connection, 9, true)
  handler().onUserMuteVideo?.(connection, 2, true)
  handler().onDeviceFailed?.(connection, new RtcError('microphoneUnavailable'))
  expect(told).toEqual([
    ['remoteCamera', false],
    ['deviceFailed', 'microphone'],
  ])
})

test('the caller asks for a channel, the callee for the one of the invitation', async () => {
  const bodies: unknown[] = []
  const http = new FakeHttp().on('POST /api/v1/rtc/agora/call-token', ({ body }) => {
    bodies.push(body)
    return { agora_app_id: 'app', agora_uid: '7' }
  })
  const tokens = new CallRtcTokenGateway(new ApiClient(http))
  // The padded ' bo ' goes out trimmed, and the uid that arrives as the text '7' is read as the
  // number 7.
  expect(await tokens.issueCallToken('audio', ' bo ')).toMatchObject({ agoraAppId: 'app', agoraUid: 7 })
  await tokens.issueCallToken('video', 'ann', 'ch')
  expect(bodies).toEqual([
    { targetUserId: 'bo', callType: 'VOICE' },
    { targetUserId: 'ann', callType: 'VIDEO', channelId: 'ch' },
  ])
})
