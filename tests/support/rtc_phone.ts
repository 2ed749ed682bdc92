import { agoraRtcStays } from '../../src/platform/rtc/agora/agora_rtc_stay'
import { BrowserRtcEngine } from '../../src/platform/rtc/browser_rtc_engine'
import { createLocalRtcEngine } from '../../src/platform/rtc/local/local_rtc_engine'
import type { RtcChannelProfile, RtcEngine, RtcEngineEventHandler } from '../../src/platform/rtc/rtc_engine'
import type { OpenRtcStay } from '../../src/platform/rtc/rtc_stay'
import { type AgoraCarrierOptions, AgoraLines } from './agora/agora_lines'
import { fakeAgora } from './agora/fake_agora'

export { lights, tracks } from './devices'

/** One window's part in an RTC channel, with its events noted and everything it opened at hand. Runs in the page. */

export interface Noted {
  readonly name: string
  readonly uid: number
  readonly value: unknown
  readonly at: number
}

export const events: Noted[] = []
export const connections: RTCPeerConnection[] = []
const players = new Set<HTMLMediaElement>()
export let engine: RtcEngine

const { play } = HTMLMediaElement.prototype
HTMLMediaElement.prototype.play = function () {
  players.add(this)
  return play.call(this)
}
const OwnConnection = RTCPeerConnection
globalThis.RTCPeerConnection = class extends OwnConnection {
  constructor(configuration?: RTCConfiguration) {
    super(configuration)
    connections.push(this)
  }
}
/** The service that carries the sound: the sandbox's, or the official one, played by a fake of its kit. */
export type RtcService = 'sandbox' | 'agora'

export interface Ticket {
  readonly service: RtcService
  readonly origin: string
  readonly channelId: string
  readonly uid: number
  readonly token: string
  readonly publishes: boolean
  readonly withVideo?: boolean
}

let agoraStays: OpenRtcStay | undefined
/** A page has one kit. */
function agoraStaysAt(origin: string): OpenRtcStay {
  const openSocket = () => new WebSocket(`${origin.replace(/^http/, 'ws')}/agora`)
  const openCarrier = (options: AgoraCarrierOptions) => new AgoraLines(options, connections)
  agoraStays ??= agoraRtcStays(fakeAgora({ openSocket, openCarrier }))
  return agoraStays
}

/** What the latest join was given. */
export let ticket: Ticket

export async function join(given: Ticket): Promise<void> {
  ticket = given
  const { service, origin, publishes, withVideo = false, ...request } = given
  const channelProfile: RtcChannelProfile = withVideo
    ? 'channelProfileCommunication'
    : 'channelProfileLiveBroadcasting'
  engine = service === 'sandbox' ? createLocalRtcEngine(origin) : new BrowserRtcEngine(agoraStaysAt(origin))
  await engine.initialize({ appId: 'test', channelProfile })
  const note = (name: string, uid: number, value?: unknown) =>
    events.push({ name, uid, value, at: performance.now() })
  const handler: RtcEngineEventHandler = {
    onUserJoined: (_, uid) => note('joined', uid),
    onUserOffline: (_, uid, reason) => note('offline', uid, reason),
    onUserMuteAudio: (_, uid, muted) => note('audioMuted', uid, muted),
    onUserMuteVideo: (_, uid, muted) => note('videoMuted', uid, muted),
    onRequestToken: ({ localUid }) => note('tokenRequested', localUid),
    onTokenPrivilegeWillExpire: ({ localUid }) => note('tokenWillExpire', localUid),
    onLeaveChannel: ({ localUid }) => note('left', localUid),
    onNetworkQuality: (_, uid, _tx, rx) => note('quality', uid, rx),
    onAudioVolumeIndication: (_, speakers) => {
      for (const { uid, volume } of speakers) note('volume', uid, volume)
    },
  }
  const joined = new Promise<void>((done, fail) =>
    engine.registerEventHandler({ ...handler, onJoinChannelSuccess: () => done(), onError: fail }),
  )
  await engine.enableAudio()
  if (withVideo) {
    await engine.enableVideo()
    await engine.startPreview()
  }
  await engine.joinChannel({
    ...request,
    options: {
      publishCameraTrack: withVideo,
      publishMicrophoneTrack: publishes,
      autoSubscribeAudio: true,
      autoSubscribeVideo: withVideo,
      clientRoleType: publishes ? 'clientRoleBroadcaster' : 'clientRoleAudience',
      channelProfile,
    },
  })
  await joined
  await engine.enableAudioVolumeIndication({ intervalMs: 300, smooth: 3, reportVad: true })
}

/** The loudest moment of what this window plays, within some time: 0 is silence, 1 the most. */
export async function listen(ms: number): Promise<number> {
  const context = new AudioContext()
  const meter = context.createAnalyser()
  for (const { srcObject } of players) {
    if (srcObject instanceof MediaStream && srcObject.getAudioTracks().length > 0)
      context.createMediaStreamSource(srcObject).connect(meter)
  }
  const samples = new Float32Array(meter.fftSize)
  let loudest = 0
  for (const end = performance.now() + ms; performance.now() < end; ) {
    meter.getFloatTimeDomainData(samples)
    loudest = Math.max(loudest, ...samples)
    await new Promise((wait) => setTimeout(wait, 20))
  }
  await context.close()
  return loudest
}

/** How many new pictures of a user this window shows within a moment. */
export async function framesOf(uid: number): Promise<number> {
  let element = document.querySelector<HTMLVideoElement>(`#user${uid}`)
  if (!element) {
    element = document.body.appendChild(document.createElement('video'))
    element.id = `user${uid}`
    engine.showVideo(uid, element)
  }
  let frames = 0
  let next = 0
  const count = () => {
    next = element.requestVideoFrameCallback(() => {
      frames++
      count()
    })
  }
  count()
  await new Promise((wait) => setTimeout(wait, 700))
  element.cancelVideoFrameCallback(next)
  return frames
}

/** How many of the others have been heard in the volume reports so far. */
export function voices(): number {
  const heard = events.filter(({ name, uid, value }) => name === 'volume' && uid !== 0 && Number(value) > 12)
  return new Set(heard.map(({ uid }) => uid)).size
}

/** Waits until sound is heard, and says how long that took. */
export async function untilHeard(limitMs = 120_000): Promise<number> {
  const start = performance.now()
  while ((await listen(200)) < 0.1)
    if (performance.now() - start > limitMs) throw new Error('nothing is heard')
  return performance.now() - start
}

/** How much has arrived over all lines, whether it was played or not. */
export async function bytesReceived(): Promise<number> {
  let bytes = 0
  for (const connection of connections) {
    for (const report of (await connection.getStats()).values())
      if (report.type === 'inbound-rtp') bytes += report.bytesReceived
  }
  return bytes
}

/** Goes on as if it may publish, whatever the service says. */
export function disobey(): void {
  const { parse } = JSON
  JSON.parse = (text) => {
    const message = parse(text)
    return message?.type === 'channel' ? { ...message, mayPublish: true } : message
  }
}
