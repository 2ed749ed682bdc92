import type AgoraRTC from 'agora-rtc-sdk-ng'
import type { ConnectionState, IAgoraRTCClient, IAgoraRTCRemoteUser, UID } from 'agora-rtc-sdk-ng'
import { type Clock, systemClock } from '../../clock/clock'
import { type RtcEngineEventHandler, RtcError, type RtcOfflineReason } from '../rtc_engine'
import type { MediaKind, MemberLevel, OpenRtcStay, RtcStay, RtcStayOptions, SentTracks } from '../rtc_stay'
import { AgoraReceiver, sends } from './agora_receiver'
import { AgoraSender } from './agora_sender'

/** What the app needs of the kit. */
export type AgoraKit = Pick<
  typeof AgoraRTC,
  'createClient' | 'createCustomAudioTrack' | 'createCustomVideoTrack'
>

const SILENCE_LIMIT_MS = 16_000
/** The pause before a new token is asked for again: whoever fetches it may have got no answer. */
const TOKEN_PAUSE_MS = 15_000

const reasons: Readonly<Record<string, RtcOfflineReason>> = {
  Quit: 'userOfflineQuit',
  ServerTimeOut: 'userOfflineDropped',
  BecomeAudience: 'userOfflineBecomeAudience',
}
/** The service doesn't let this member in again, or has let in another one in its place. */
const removals: readonly (string | undefined)[] = [
  'UID_BANNED',
  'IP_BANNED',
  'CHANNEL_BANNED',
  'UID_CONFLICT',
]

/** Stays at the official service. A page has one kit, and takes all of them from the same call. */
export function agoraRtcStays(kit: AgoraKit, clock: Clock = systemClock): OpenRtcStay {
  const leaves: Leaves = new Map()
  return (options) => new AgoraRtcStay(kit, options, leaves, clock)
}

/**
 * Who is on their way out, by the channel. The kit lets nobody into a channel again before it has left it, and waits up to
 * three seconds for the service to say so. On a bad line the app leaves and comes back at once.
 */
type Leaves = Map<string, Promise<unknown>>

class AgoraRtcStay implements RtcStay {
  readonly connection
  hasJoined = false
  mayPublish = false
  #isClosed = false
  /** The token has run out. */
  #isCutOff = false
  #token: string
  /** What each member was last said to send. */
  readonly #members = new Map<UID, Readonly<Record<MediaKind, boolean>>>()
  readonly #client: IAgoraRTCClient
  readonly #sender: AgoraSender
  readonly #receiver: AgoraReceiver
  readonly #startedAt: number
  /** Ends the wait for a connection. Present while there is none. */
  #stopPatience: (() => void) | undefined
  #stopAsking = () => {}

  constructor(
    kit: AgoraKit,
    private readonly options: RtcStayOptions,
    private readonly leaves: Leaves,
    private readonly clock: Clock,
  ) {
    const { channelId, uid, token } = options.request
    this.connection = { channelId, localUid: uid }
    this.#token = token
    this.#startedAt = clock.elapsed()
    const mode = options.profile === 'channelProfileCommunication' ? 'rtc' : 'live'
    this.#client = kit.createClient({ mode, codec: 'vp8' })
    this.#sender = new AgoraSender(kit, this.#client, (cause) => {
      this.#setRights(false)
      this.#fail('notPublished', cause)
    })
    this.#receiver = new AgoraReceiver(this.#client, options)
    this.#listen()
    void this.#join()
  }

  publish(speaks: boolean, tracks: SentTracks): void {
    this.#sender.send(speaks, tracks)
  }

  subscribe(audio: boolean, video: boolean): void {
    this.#receiver.subscribe(audio, video)
  }

  renew(token: string): void {
    this.#token = token
    if (this.#isCutOff) void this.#join()
    else
      this.#client.renewToken(token).then(
        () => this.#setRights(true),
        (cause) => this.#fail('tokenRefused', cause),
      )
  }

  readLevels(): Promise<readonly MemberLevel[]> {
    return this.#receiver.readLevels()
  }

  close(): void {
    this.#isClosed = true
    this.mayPublish = false
    this.#stopPatience?.()
    this.#stopAsking()
    this.#sender.close()
    this.#receiver.close()
    this.#leave()
  }

  #leave(): void {
    const { channelId } = this.connection
    this.leaves.set(channelId, Promise.allSettled([this.leaves.get(channelId), this.#client.leave()]))
  }

  get #handler(): RtcEngineEventHandler {
    return this.#isClosed ? {} : this.options.handler()
  }

  /** The service never says whether this user may publish: they may until it refuses something. */
  #setRights(mayPublish: boolean): void {
    if (this.#isClosed) return
    this.mayPublish = mayPublish
    this.options.onRightsChanged()
  }

  #fail(kind: RtcError['kind'], cause?: unknown): void {
    this.#handler.onError?.(new RtcError(kind, cause))
  }

  /** Without a network it goes on trying until this user leaves. */
  async #join(): Promise<void> {
    this.#isCutOff = false
    this.#stopAsking()
    const { channelId, localUid } = this.connection
    try {
      // With a token that has run out the kit still takes itself to be in the channel.
      if (this.hasJoined) this.#leave()
      await this.leaves.get(channelId)
      if (this.#isClosed) return
      await this.#client.join(this.options.appId, channelId, this.#token, localUid)
    } catch (cause) {
      return this.#fail('tokenRefused', cause)
    }
    // The user has left while the kit was joining.
    if (this.#isClosed) return this.#leave()
    if (!this.hasJoined) {
      this.hasJoined = true
      this.#handler.onJoinChannelSuccess?.(this.connection, this.#elapsedMs)
    }
    this.#setRights(true)
    for (const user of this.#client.remoteUsers) this.#meet(user)
  }

  #listen(): void {
    const client = this.#client
    const connection = this.connection
    client.on('connection-state-change', (state, _, reason) => this.#followConnection(state, reason))
    client.on('user-joined', (user) => this.#meet(user))
    client.on('user-published', (user) => this.#meet(user))
    client.on('user-unpublished', (user) => this.#meet(user))
    client.on('user-left', (user, reason) => {
      this.#receiver.follow(user)
      if (this.#members.delete(user.uid))
        this.#handler.onUserOffline?.(connection, Number(user.uid), reasons[reason] ?? 'userOfflineDropped')
    })
    client.on('network-quality', ({ uplinkNetworkQuality: tx, downlinkNetworkQuality: rx }) => {
      // For a moment after a new connection the kit refuses to fetch what the others send, and doesn't say when it would.
      // This it tells every two seconds.
      if (!this.#stopPatience) this.#receiver.followAll()
      this.#handler.onNetworkQuality?.(connection, 0, tx, rx)
    })
    client.on('token-privilege-will-expire', () =>
      this.#handler.onTokenPrivilegeWillExpire?.(connection, this.#token),
    )
    client.on('token-privilege-did-expire', () => this.#cutOff())
  }

  #followConnection(state: ConnectionState, reason?: string): void {
    if (this.#isClosed) return
    if (state === 'CONNECTING' || state === 'RECONNECTING') {
      const giveUp = () => this.#fail('serviceUnreachable')
      this.#stopPatience ??= this.clock.after(SILENCE_LIMIT_MS, giveUp)
      return
    }
    this.#stopPatience?.()
    this.#stopPatience = undefined
    if (state === 'CONNECTED') this.#sender.repeatRole()
    this.#receiver.followAll()
    if (reason === 'TOKEN_EXPIRE') this.#cutOff()
    else if (removals.includes(reason)) {
      const { onLeaveChannel } = this.#handler
      this.close()
      this.options.onRightsChanged()
      onLeaveChannel?.(this.connection)
    } else if (reason !== undefined && reason !== 'LEAVE') this.#fail('serviceUnreachable', reason)
  }

  #cutOff(): void {
    if (this.#isCutOff || !this.hasJoined) return
    this.#isCutOff = true
    this.#members.clear()
    this.#setRights(false)
    this.#askForToken()
  }

  #askForToken(): void {
    this.#stopAsking = this.clock.after(TOKEN_PAUSE_MS, () => this.#askForToken())
    this.#handler.onRequestToken?.(this.connection)
  }

  /** Who has just come is taken to be heard and seen until told otherwise. */
  #meet(user: IAgoraRTCRemoteUser): void {
    this.#receiver.follow(user)
    if (!this.hasJoined) return
    const uid = Number(user.uid)
    const told = this.#members.get(user.uid) ?? { audio: true, video: true }
    if (!this.#members.has(user.uid)) this.#handler.onUserJoined?.(this.connection, uid, this.#elapsedMs)
    this.#members.set(user.uid, { audio: sends(user, 'audio'), video: sends(user, 'video') })
    if (told.audio !== user.hasAudio) this.#handler.onUserMuteAudio?.(this.connection, uid, !user.hasAudio)
    if (told.video !== user.hasVideo) this.#handler.onUserMuteVideo?.(this.connection, uid, !user.hasVideo)
  }

  get #elapsedMs(): number {
    return Math.round(this.clock.elapsed() - this.#startedAt)
  }
}
