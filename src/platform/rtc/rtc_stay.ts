import { type Clock, systemClock } from '../clock/clock'
import type { Loudspeaker } from './loudspeaker'
import {
  type RtcConnection,
  type RtcEngineEventHandler,
  RtcError,
  type RtcJoinRequest,
  RtcQuality,
} from './rtc_engine'
import { type MediaKind, RtcLine } from './rtc_line'
import { RtcLink } from './rtc_link'
import {
  type FromRtcService,
  RtcClose,
  type RtcMember,
  type RtcPresence,
  type ToRtcService,
} from './rtc_signals'
import type { VideoViews } from './video_views'

const QUALITY_EVERY_MS = 2_000

export interface RtcStayOptions {
  readonly serviceUrl: string
  readonly request: RtcJoinRequest
  readonly withVideo: boolean
  readonly packetMs: number
  readonly handler: RtcEngineEventHandler
  readonly loudspeaker: Loudspeaker
  readonly views: VideoViews
  /** The stay has begun, or the right to publish has come or gone. */
  onRightsChanged(): void
}

interface Peer {
  readonly member: RtcMember
  readonly line: RtcLine
  readonly tracks: Map<MediaKind, MediaStreamTrack>
  /** What had been heard when its level was last read. */
  readonly sound: { energy: number; seconds: number }
}

/** One stay in a channel, from joining to leaving, over every loss of the connection. */
export class RtcStay {
  readonly connection: RtcConnection
  mayPublish = false
  #hasJoined = false
  /** The connection was lost and has just been made again. */
  #isBack = false
  #token: string
  #presence: RtcPresence = { speaks: false, audio: false, video: false }
  #subscription: Readonly<Record<MediaKind, boolean>>
  /** After the token has run out there is none until a new one comes. */
  #link: RtcLink | undefined
  readonly #visit = crypto.randomUUID()
  readonly #peers = new Map<number, Peer>()
  readonly #sent = new Map<MediaKind, MediaStreamTrack | undefined>()
  readonly #startedAt: number
  readonly #stopQuality
  #traffic = { received: 0, lost: 0 }

  constructor(
    private readonly options: RtcStayOptions,
    private readonly clock: Clock = systemClock,
  ) {
    const { channelId, uid, token, options: media } = options.request
    this.connection = { channelId, localUid: uid }
    this.#token = token
    this.#subscription = { audio: media.autoSubscribeAudio, video: media.autoSubscribeVideo }
    this.#startedAt = clock.elapsed()
    this.#stopQuality = clock.every(QUALITY_EVERY_MS, () => void this.#reportQuality())
    this.#connect()
  }

  get hasJoined(): boolean {
    return this.#hasJoined
  }

  /** The members that are heard now, and how loud each was since the last time, from 0 to 1. */
  readLevels(): Promise<readonly { readonly uid: number; readonly level: number }[]> {
    const heard = [...this.#peers].filter(([, { member }]) => member.audio && this.#subscription.audio)
    return Promise.all(
      heard.map(async ([uid, { line, sound }]) => {
        const { energy, seconds } = await line.traffic()
        const level = Math.sqrt(Math.max(0, energy - sound.energy) / Math.max(0.001, seconds - sound.seconds))
        Object.assign(sound, { energy, seconds })
        return { uid, level }
      }),
    )
  }

  renew(token: string): void {
    this.#token = token
    if (this.#link) this.#link.send({ type: 'renew', token })
    else this.#connect()
  }

  /** What goes out from now on. */
  publish(speaks: boolean, tracks: Readonly<Record<MediaKind, MediaStreamTrack | undefined>>): void {
    for (const kind of ['audio', 'video'] as const) {
      if (this.#sent.get(kind) === tracks[kind]) continue
      this.#sent.set(kind, tracks[kind])
      for (const { line } of this.#peers.values()) line.send(kind, tracks[kind])
    }
    const presence = { speaks, audio: tracks.audio !== undefined, video: tracks.video !== undefined }
    const isNews = JSON.stringify(presence) !== JSON.stringify(this.#presence)
    this.#presence = presence
    if (isNews) this.#link?.send({ type: 'presence', presence })
  }

  subscribe(audio: boolean, video: boolean): void {
    this.#subscription = { audio, video }
    for (const peer of this.#peers.values()) this.#playAllowed(peer)
  }

  close(): void {
    this.#stopQuality()
    this.#link?.close()
    for (const uid of [...this.#peers.keys()]) this.#drop(uid)
  }

  #connect(): void {
    this.#link = new RtcLink(this.options.serviceUrl, {
      hello: () => this.#hello(),
      onMessage: (message) => this.#receive(message),
      onEnd: (code) => this.#end(code),
    })
  }

  #hello(): ToRtcService {
    this.#isBack = this.#hasJoined
    const { channelId, localUid: uid } = this.connection
    return { type: 'join', token: this.#token, channelId, uid, visit: this.#visit, presence: this.#presence }
  }

  #end(code: number): void {
    const { handler } = this.options
    this.#link = undefined
    if (code === RtcClose.removed) {
      this.close()
      handler.onLeaveChannel?.(this.connection)
    } else if (this.#hasJoined) handler.onRequestToken?.(this.connection)
    else handler.onError?.(new RtcError('tokenRefused', 'the token does not admit to this channel'))
  }

  #receive(message: FromRtcService): void {
    const { handler } = this.options
    if (message.type === 'signal') this.#peers.get(message.from)?.line.receive(message.signal)
    if (message.type === 'tokenWillExpire') handler.onTokenPrivilegeWillExpire?.(this.connection, this.#token)
    if (message.type !== 'channel') return
    const isNew = !this.#hasJoined
    this.#hasJoined = true
    const hadRights = this.mayPublish
    this.mayPublish = message.mayPublish
    if (isNew) handler.onJoinChannelSuccess?.(this.connection, this.#elapsedMs)
    if (isNew || hadRights !== this.mayPublish) this.options.onRightsChanged()
    this.#meet(message.members, message.left)
    if (this.#isBack) for (const { line } of this.#peers.values()) line.wake()
    this.#isBack = false
  }

  #meet(members: readonly RtcMember[], left: { uid: number; dropped: boolean } | undefined): void {
    const present = new Set(members.map(({ uid }) => uid))
    for (const [uid, { member }] of [...this.#peers]) {
      if (present.has(uid)) continue
      this.#drop(uid)
      if (!member.speaks) continue
      const reason =
        left?.uid !== uid
          ? 'userOfflineBecomeAudience'
          : left.dropped
            ? 'userOfflineDropped'
            : 'userOfflineQuit'
      this.options.handler.onUserOffline?.(this.connection, uid, reason)
    }
    for (const member of members) {
      const before = this.#peers.get(member.uid)
      const isBack = before !== undefined && before.member.visit !== member.visit
      if (isBack) this.#drop(member.uid)
      const peer = before && !isBack ? { ...before, member } : this.#dial(member)
      this.#peers.set(member.uid, peer)
      this.#playAllowed(peer)
      this.#announce(before?.member, member)
    }
  }

  #announce(before: RtcMember | undefined, { uid, speaks, audio, video }: RtcMember): void {
    const { handler } = this.options
    if (speaks && !before?.speaks) handler.onUserJoined?.(this.connection, uid, this.#elapsedMs)
    if (!speaks && before?.speaks) handler.onUserOffline?.(this.connection, uid, 'userOfflineBecomeAudience')
    if (!speaks) return
    // Who has just come is taken to be heard and seen until told otherwise.
    if (audio !== (before?.speaks ? before.audio : true))
      handler.onUserMuteAudio?.(this.connection, uid, !audio)
    if (video !== (before?.speaks ? before.video : true))
      handler.onUserMuteVideo?.(this.connection, uid, !video)
  }

  #dial(member: RtcMember): Peer {
    const { uid } = member
    const tracks: Peer['tracks'] = new Map()
    const line = new RtcLine({
      calls: this.connection.localUid < uid,
      withVideo: this.options.withVideo,
      packetMs: this.options.packetMs,
      send: (signal) => this.#link?.send({ type: 'signal', to: uid, signal }),
      onTrack: (track) => {
        tracks.set(track.kind as MediaKind, track)
        const peer = this.#peers.get(uid)
        if (peer) this.#playAllowed(peer)
        if (track.kind === 'audio') this.options.loudspeaker.play(uid, track)
      },
    })
    for (const [kind, track] of this.#sent) line.send(kind, track)
    return { member, line, tracks, sound: { energy: 0, seconds: 0 } }
  }

  /** Whatever a member sends, only what it may send and this user wants is played. */
  #playAllowed({ member, tracks }: Peer): void {
    const [audio, video] = [tracks.get('audio'), tracks.get('video')]
    if (audio) audio.enabled = member.audio && this.#subscription.audio
    if (video) video.enabled = member.video && this.#subscription.video
    this.options.views.set(member.uid, video?.enabled ? video : undefined)
  }

  #drop(uid: number): void {
    this.#peers.get(uid)?.line.close()
    this.#peers.delete(uid)
    this.options.loudspeaker.stop(uid)
    this.options.views.set(uid, undefined)
  }

  async #reportQuality(): Promise<void> {
    if (!this.#hasJoined) return
    const lines = [...this.#peers.values()].map(({ line }) => line)
    const all = await Promise.all(lines.map((line) => line.traffic()))
    const received = all.reduce((sum, each) => sum + each.received, 0)
    const lost = all.reduce((sum, each) => sum + each.lost, 0)
    // A line that was made anew counts from nothing.
    const newlyLost = Math.max(0, lost - this.#traffic.lost)
    const newlyReceived = Math.max(0, received - this.#traffic.received)
    this.#traffic = { received, lost }
    const isDown = !this.#link?.isOpen || (lines.length > 0 && lines.every((line) => line.isBroken))
    const rx = isDown ? RtcQuality.qualityDown : qualityOf(newlyLost / Math.max(1, newlyLost + newlyReceived))
    const tx = isDown
      ? RtcQuality.qualityDown
      : qualityOf(Math.max(0, ...all.map((each) => each.lostOnTheWay)))
    this.options.handler.onNetworkQuality?.(this.connection, 0, tx, rx)
  }

  get #elapsedMs(): number {
    return Math.round(this.clock.elapsed() - this.#startedAt)
  }
}

/** By the share of packets that don't arrive. */
function qualityOf(loss: number): RtcQuality {
  if (loss >= 0.25) return RtcQuality.qualityVbad
  if (loss >= 0.12) return RtcQuality.qualityBad
  if (loss >= 0.05) return RtcQuality.qualityPoor
  return loss >= 0.01 ? RtcQuality.qualityGood : RtcQuality.qualityExcellent
}
