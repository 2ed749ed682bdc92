/*
 * Keeps one user in one channel, with a link to the service and a line to each member it lists. A
 * channel message brings the whole list of members; it is compared with #peers, lines are closed
 * or dialled to match, and the differences become handler events. The signals by which lines are
 * set up travel over the same link. In the other direction, publish gives tracks to the lines and
 * tells the service only of a changed presence. The link can end and be made anew while the lines
 * stay.
 */
import { type Clock, systemClock } from '../../clock/clock'
import {
  type RtcConnection,
  type RtcEngineEventHandler,
  RtcError,
  type RtcOfflineReason,
  RtcQuality,
} from '../rtc_engine'
import type { MediaKind, MemberLevel, OpenRtcStay, RtcStay, RtcStayOptions, SentTracks } from '../rtc_stay'
import { SoundLevel } from '../sound_level'
import { LineQuality } from './line_quality'
import { RtcLine } from './rtc_line'
import { RtcLink } from './rtc_link'
import {
  type FromRtcService,
  RtcClose,
  type RtcMember,
  type RtcPresence,
  type ToRtcService,
} from './rtc_signals'

const QUALITY_EVERY_MS = 2_000

interface Peer {
  readonly member: RtcMember
  readonly line: RtcLine
  readonly tracks: Map<MediaKind, MediaStreamTrack>
  readonly level: SoundLevel
}

/** Stays at the sandbox's service, which lies at an HTTP origin. */
export const localRtcStays =
  (origin: string): OpenRtcStay =>
  (options) =>
    new LocalRtcStay(`${origin.replace(/^http/, 'ws')}/rtc`, options)

type Departure = NonNullable<(FromRtcService & { type: 'channel' })['left']>

/** Who is still in the channel but needs no line any more has become a listener. */
function reasonOf(uid: number, left: Departure | undefined): RtcOfflineReason {
  // A message names at most one departure. If 5 and 7 are both missing and left names 5 as
  // dropped, 5 gets userOfflineDropped and 7 userOfflineBecomeAudience.
  if (left?.uid !== uid) return 'userOfflineBecomeAudience'
  return left.dropped ? 'userOfflineDropped' : 'userOfflineQuit'
}

/** Over the browser's own WebRTC: every member has a line to every other one that it needs. */
export class LocalRtcStay implements RtcStay {
  readonly connection: RtcConnection
  /**
   * What the service granted last; false until its first channel message, and again once the link
   * has ended or the stay is closed.
   */
  mayPublish = false
  #hasJoined = false
  #isClosed = false
  /** The connection was lost and has just been made again. */
  #isBack = false
  #token: string
  #presence: RtcPresence = { speaks: false, audio: false, video: false }
  #subscription: Readonly<Record<MediaKind, boolean>>
  /** The way to the service. After the token has run out there is none until a new token comes. */
  #link: RtcLink | undefined
  /**
   * Stays the same for every join message of this stay, so the other members can tell a regained
   * connection from a user who came anew.
   */
  readonly #visit = crypto.randomUUID()
  readonly #peers = new Map<number, Peer>()
  /**
   * Remembered so that a line dialled later starts with the tracks of the moment.
   */
  readonly #sent = new Map<MediaKind, MediaStreamTrack | undefined>()
  readonly #startedAt: number
  readonly #stopQuality
  readonly #quality = new LineQuality()

  constructor(
    private readonly serviceUrl: string,
    private readonly options: RtcStayOptions,
    private readonly clock: Clock = systemClock,
  ) {
    const { channelId, uid, token, options: media } = options.request
    this.connection = { channelId, localUid: uid }
    this.#token = token
    this.#subscription = { audio: media.autoSubscribeAudio, video: media.autoSubscribeVideo }
    this.#startedAt = clock.elapsed()
    this.#stopQuality = clock.every(QUALITY_EVERY_MS, () => void this.#reportQuality())
    // Comes last, because the link's callbacks use the connection, the token and the start time.
    this.#connect()
  }

  get #handler(): RtcEngineEventHandler {
    return this.options.handler()
  }

  get hasJoined(): boolean {
    return this.#hasJoined
  }

  readLevels(): Promise<readonly MemberLevel[]> {
    // Members who send no sound, or whom this user doesn't listen to, are left out instead of
    // listed with level 0.
    const heard = [...this.#peers].filter(([, { member }]) => member.audio && this.#subscription.audio)
    return Promise.all(
      heard.map(async ([uid, { line, level }]) => ({ uid, level: level.read(await line.traffic()) })),
    )
  }

  renew(token: string): void {
    this.#token = token
    // Without a link the earlier token has ended, so the new one is used to join again.
    if (this.#link) this.#link.send({ type: 'renew', token })
    else this.#connect()
  }

  publish(speaks: boolean, tracks: SentTracks): void {
    for (const kind of ['audio', 'video'] as const) {
      // Compared by identity, so a line is touched only when the track is really another one.
      if (this.#sent.get(kind) === tracks[kind]) continue
      this.#sent.set(kind, tracks[kind])
      for (const { line } of this.#peers.values()) line.send(kind, tracks[kind])
    }
    const presence = { speaks, audio: tracks.audio !== undefined, video: tracks.video !== undefined }
    // Both objects are built with the same order of keys, so equal text means equal presence.
    // Swapping one camera track for another reaches the lines but sends the service nothing.
    const isNews = JSON.stringify(presence) !== JSON.stringify(this.#presence)
    // Kept even while there is no link, since the next join message carries it.
    this.#presence = presence
    if (isNews) this.#link?.send({ type: 'presence', presence })
  }

  subscribe(audio: boolean, video: boolean): void {
    this.#subscription = { audio, video }
    // Subscribing is settled on this side alone, by enabling or disabling tracks that have already
    // arrived.
    for (const peer of this.#peers.values()) this.#playAllowed(peer)
  }

  close(): void {
    this.#isClosed = true
    this.mayPublish = false
    this.#stopQuality()
    this.#link?.close()
    for (const uid of [...this.#peers.keys()]) this.#drop(uid)
  }

  #connect(): void {
    this.#link = new RtcLink(this.serviceUrl, {
      hello: () => this.#hello(),
      onMessage: (message) => this.#receive(message),
      onSilence: () => this.#handler.onError?.(new RtcError('serviceUnreachable')),
      onEnd: (code) => this.#end(code),
    })
  }

  #hello(): ToRtcService {
    // False for the first join and true for later ones, where the next channel message then wakes
    // the lines.
    this.#isBack = this.#hasJoined
    const { channelId, localUid: uid } = this.connection
    return { type: 'join', token: this.#token, channelId, uid, visit: this.#visit, presence: this.#presence }
  }

  #end(code: number): void {
    // Cleared first, so that renew makes a new link instead of sending over the ended one.
    this.#link = undefined
    // Nothing goes out any more, so the devices go off.
    this.mayPublish = false
    this.options.onRightsChanged()
    // Being removed ends the stay for good. A link that ends after joining asks for a new token
    // and leaves the lines open; one that ends before joining counts as a refused token.
    if (code === RtcClose.removed) {
      this.close()
      this.#handler.onLeaveChannel?.(this.connection)
    } else if (this.#hasJoined) this.#handler.onRequestToken?.(this.connection)
    else this.#handler.onError?.(new RtcError('tokenRefused'))
  }

  #receive(message: FromRtcService): void {
    // A signal from someone without a peer here is dropped.
    if (message.type === 'signal') this.#peers.get(message.from)?.line.receive(message.signal)
    if (message.type === 'tokenWillExpire')
      this.#handler.onTokenPrivilegeWillExpire?.(this.connection, this.#token)
    if (message.type !== 'channel') return
    const isNew = !this.#hasJoined
    // Set before the callbacks run, because the engine reads hasJoined when it decides whether it
    // may publish.
    this.#hasJoined = true
    const hadRights = this.mayPublish
    this.mayPublish = message.mayPublish
    if (isNew) this.#handler.onJoinChannelSuccess?.(this.connection, this.#elapsedMs)
    // The first message counts as a change even if mayPublish is still false. The handler has by
    // then heard of its own join, and hears of the members afterwards.
    if (isNew || hadRights !== this.mayPublish) this.options.onRightsChanged()
    this.#meet(message.members, message.left)
    // Comes after #meet, so that lines to members who left or came anew are already replaced. A
    // line that isn't broken ignores the call.
    if (this.#isBack) for (const { line } of this.#peers.values()) line.wake()
    this.#isBack = false
  }

  #meet(members: readonly RtcMember[], left: Departure | undefined): void {
    const present = new Set(members.map(({ uid }) => uid))
    for (const [uid, { member }] of [...this.#peers]) {
      if (present.has(uid)) continue
      this.#drop(uid)
      // A listener was never announced as joined, or was already reported when it stopped
      // speaking, so it goes without an event.
      if (!member.speaks) continue
      this.#handler.onUserOffline?.(this.connection, uid, reasonOf(uid, left))
    }
    for (const member of members) {
      const before = this.#peers.get(member.uid)
      // The same uid with another visit is a user who started anew, whose old line has no other
      // end. It gets a fresh line, but no offline and joined events if it speaks as before.
      const isBack = before !== undefined && before.member.visit !== member.visit
      if (isBack) this.#drop(member.uid)
      // A known member gets a new object with the same line, tracks and level, so a changed
      // presence doesn't interrupt the sound.
      const peer = before && !isBack ? { ...before, member } : this.#dial(member)
      this.#peers.set(member.uid, peer)
      this.#playAllowed(peer)
      this.#announce(before?.member, member)
    }
  }

  /**
   * A newcomer who speaks with audio false and video true causes onUserJoined and then
   * onUserMuteAudio with true, and nothing about video.
   */
  #announce(before: RtcMember | undefined, { uid, speaks, audio, video }: RtcMember): void {
    if (speaks && !before?.speaks) this.#handler.onUserJoined?.(this.connection, uid, this.#elapsedMs)
    if (!speaks && before?.speaks)
      this.#handler.onUserOffline?.(this.connection, uid, 'userOfflineBecomeAudience')
    if (!speaks) return
    // Who has just come is taken to be heard and seen until told otherwise.
    if (audio !== (before?.speaks ? before.audio : true))
      this.#handler.onUserMuteAudio?.(this.connection, uid, !audio)
    if (video !== (before?.speaks ? before.video : true))
      this.#handler.onUserMuteVideo?.(this.connection, uid, !video)
  }

  #dial(member: RtcMember): Peer {
    const { uid } = member
    const tracks: Peer['tracks'] = new Map()
    // The lower uid calls: between 3 and 8, 3 calls and 8 answers. Both ends reach the same result
    // without asking each other.
    const line = new RtcLine({
      calls: this.connection.localUid < uid,
      withVideo: this.options.withVideo,
      // Longer packets cost less for a room's many lines; shorter ones come sooner in a call.
      packetMs: this.options.profile === 'channelProfileCommunication' ? 20 : 60,
      send: (signal) => this.#link?.send({ type: 'signal', to: uid, signal }),
      onTrack: (track) => {
        tracks.set(track.kind as MediaKind, track)
        const peer = this.#peers.get(uid)
        // A missing peer is no loss: the track is already in the map, and #meet applies the rules
        // once the peer is stored.
        if (peer) this.#playAllowed(peer)
        if (track.kind === 'audio') this.options.loudspeaker.play(uid, track)
      },
    })
    for (const [kind, track] of this.#sent) line.send(kind, track)
    return { member, line, tracks, level: new SoundLevel() }
  }

  /** Whatever a member sends, only what it may send and this user wants is played. */
  #playAllowed({ member, tracks }: Peer): void {
    const [audio, video] = [tracks.get('audio'), tracks.get('video')]
    if (audio) audio.enabled = member.audio && this.#subscription.audio
    if (video) video.enabled = member.video && this.#subscription.video
    // A disabled track would leave a black picture, so the view is emptied instead.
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
    const { tx, rx } = await this.#quality.read([...this.#peers.values()].map(({ line }) => line))
    // With the link down both directions are reported as down, whatever the lines still carry.
    const down = this.#link?.isOpen ? undefined : RtcQuality.qualityDown
    // The stay may have been closed while the lines were being read. Uid 0 stands for this user.
    if (!this.#isClosed) this.#handler.onNetworkQuality?.(this.connection, 0, down ?? tx, down ?? rx)
  }

  get #elapsedMs(): number {
    return Math.round(this.clock.elapsed() - this.#startedAt)
  }
}
