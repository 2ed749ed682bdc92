import type { IAgoraRTCRemoteUser } from 'agora-rtc-sdk-ng'
import { expect, test } from 'vitest'
import { FakeClock, settle } from '../../../lib_base/testing/fake_clock'
import type { RtcEngineEventHandler } from '../rtc_engine'
import { type AgoraKit, AgoraRtcStay } from './agora_rtc_stay'

/** A stay whose service does what the test says. */
function open(
  join: () => Promise<unknown>,
  { publish = async () => {}, channelId = 'c', hasLeft = Promise.resolve() } = {},
) {
  const listeners = new Map<string, (...told: unknown[]) => void>()
  const calls: string[] = []
  const note = (name: string) => async () => void calls.push(name)
  const remoteUsers: IAgoraRTCRemoteUser[] = []
  const client = {
    mode: 'live',
    role: 'audience',
    remoteUsers,
    on: (event: string, listener: () => void) => listeners.set(event, listener),
    join,
    publish,
    leave: () => {
      calls.push('leave')
      return hasLeft
    },
    setClientRole: note('role'),
    unpublish: note('unpublish'),
    subscribe: async ({ uid }: IAgoraRTCRemoteUser) => {
      calls.push(`subscribe ${uid}`)
      throw new Error('REMOTE_USER_IS_NOT_PUBLISHED')
    },
  }
  const local = { close: () => calls.push('device off') }
  const kit = { createClient: () => client, createCustomAudioTrack: () => local } as unknown as AgoraKit
  const told: string[] = []
  const handler: RtcEngineEventHandler = {
    onJoinChannelSuccess: () => told.push('joined'),
    onLeaveChannel: () => told.push('left'),
    onError: ({ kind }) => told.push(kind),
    onRequestToken: () => told.push('token is over'),
  }
  const clock = new FakeClock()
  const options = {
    publishCameraTrack: false,
    publishMicrophoneTrack: true,
    autoSubscribeAudio: true,
    autoSubscribeVideo: false,
    clientRoleType: 'clientRoleBroadcaster',
    channelProfile: 'channelProfileLiveBroadcasting',
  } as const
  const stay = new AgoraRtcStay(
    kit,
    {
      appId: 'app',
      profile: 'channelProfileLiveBroadcasting',
      request: { token: 't', channelId, uid: 1, options },
      withVideo: false,
      handler: () => handler,
      loudspeaker: { play: () => {}, stop: () => {} },
      views: { set: () => {} },
      onRightsChanged: () => told.push(stay.mayPublish ? 'may speak' : 'may not speak'),
    },
    clock,
  )
  const hear = (event: string, ...news: unknown[]) => listeners.get(event)?.(...news)
  const connection = (state: string, reason?: string) => hear('connection-state-change', state, '', reason)
  return { stay, clock, calls, told, connection, remoteUsers, hear }
}

test('a service that can’t be reached is told of once, and nothing after leaving', async () => {
  const { stay, clock, told, calls, connection } = open(() => new Promise(() => {}))
  connection('CONNECTING')
  await clock.pass(60_000)
  expect(told).toEqual(['serviceUnreachable'])
  connection('RECONNECTING')
  stay.close()
  await clock.pass(60_000)
  expect([told.length, calls, clock.pendingCount]).toEqual([1, ['leave'], 0])
})

test('who leaves while the service lets them in is out again as soon as they are in', async () => {
  let letIn = () => {}
  const { stay, calls, told } = open(
    () =>
      new Promise<void>((done) => {
        letIn = done
      }),
  )
  await settle()
  stay.close()
  letIn()
  await settle()
  expect([calls, told]).toEqual([['leave', 'leave'], []])
})

test('who leaves a channel on a bad line is let into another one at once, and into the same one afterwards', async () => {
  let leave = () => {}
  const hasLeft = new Promise<void>((done) => {
    leave = done
  })
  const here = { channelId: 'here', hasLeft }
  open(async () => {}, here).stay.close()
  const [again, elsewhere] = [open(async () => {}, here), open(async () => {}, { channelId: 'elsewhere' })]
  await settle()
  expect([again.told, elsewhere.told]).toEqual([[], ['joined', 'may speak']])
  leave()
  await settle()
  expect(again.told).toEqual(['joined', 'may speak'])
})

test('who is refused, put out or not let through hears so, and no device stays on', async () => {
  const refused = open(() => Promise.reject(new Error('no')))
  await settle()
  expect(refused.told).toEqual(['tokenRefused'])

  const silenced = open(async () => {}, { publish: () => Promise.reject(new Error('no')) })
  await settle()
  silenced.stay.publish(true, { audio: {} as MediaStreamTrack, video: undefined })
  await settle()
  expect(silenced.told).toEqual(['joined', 'may speak', 'may not speak', 'notPublished'])
  silenced.connection('DISCONNECTED', 'UID_BANNED')
  expect(silenced.told.slice(4)).toEqual(['may not speak', 'left'])
  expect(silenced.calls).toContain('device off')
})

test('what the kit refuses or forgets while it comes back is asked of it again', async () => {
  const { calls, connection, remoteUsers, hear } = open(async () => {})
  remoteUsers.push({ uid: 7, hasAudio: true, hasVideo: false })
  await settle()
  calls.length = 0
  connection('CONNECTED')
  hear('network-quality', {})
  await settle()
  expect(calls).toEqual(['role', 'subscribe 7', 'subscribe 7'])
})

test('a new token is asked for until it comes', async () => {
  const { stay, clock, told, hear } = open(async () => {})
  await settle()
  told.length = 0
  hear('token-privilege-did-expire')
  await clock.pass(30_000)
  expect(told).toEqual(['may not speak', ...Array.from({ length: 3 }, () => 'token is over')])
  stay.renew('new')
  await clock.pass(60_000)
  expect(told.slice(4)).toEqual(['may speak'])
})
