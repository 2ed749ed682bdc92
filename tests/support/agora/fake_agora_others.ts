import type { IAgoraRTCRemoteUser, IRemoteTrack } from 'agora-rtc-sdk-ng'
import { Turns } from '../../../src/lib_base/util/turns'
import type { Clock } from '../../../src/platform/clock/clock'
import type { MediaKind } from '../../../src/platform/rtc/rtc_stay'
import type { AgoraCarrier } from './agora_lines'
import type { AgoraNews } from './agora_service'
import type { FakeAgoraConnection } from './fake_agora_connection'
import { AgoraFault, isFault, lineLost } from './fake_agora_link'

const kinds = ['audio', 'video'] as const

/** What comes from somebody who is subscribed to. */
class RemoteTrack implements Pick<IRemoteTrack, 'on' | 'getMediaStreamTrack' | 'getRTCRtpTransceiver'> {
  #media: MediaStreamTrack | undefined
  #onUpdated = () => {}

  constructor(private readonly carrier: AgoraCarrier) {}

  on(_: string, listener: unknown): void {
    this.#onUpdated = listener as () => void
  }
  getMediaStreamTrack(): MediaStreamTrack {
    return this.#media!
  }
  getRTCRtpTransceiver(): RTCRtpTransceiver | undefined {
    return this.carrier.transceiverOf?.(this.#media!)
  }

  fetch(uid: number, kind: MediaKind): Promise<void> {
    return new Promise((done) =>
      this.carrier.receive(uid, kind, (track) => {
        this.end()
        track.enabled = true
        this.#media = track
        this.#onUpdated()
        done()
      }),
    )
  }
  end(): void {
    if (this.#media) this.#media.enabled = false
  }
}

/** What the kit knows of somebody's sound or picture. */
class RemoteMedia {
  isAdded = false
  /** The service has said so since the connection came back. */
  isConfirmed = true
  /** It was subscribed to when the connection was lost, and will be again. */
  isPending = false
  track: RemoteTrack | undefined

  end(): void {
    this.track?.end()
    this.track = undefined
  }
}

class RemoteUser implements IAgoraRTCRemoteUser {
  isThere = true
  readonly audio = new RemoteMedia()
  readonly video = new RemoteMedia()
  constructor(readonly uid: number) {}
  get hasAudio(): boolean {
    return this.audio.isAdded
  }
  get hasVideo(): boolean {
    return this.video.isAdded
  }
}

/** After a new connection, whoever and whatever hasn't been told of again by then is gone. */
const [goneAfterMs, removedAfterMs] = [3_000, 1_000]

/** Those who speak in the channel, in one stay, and what comes from them. */
export class FakeAgoraOthers {
  users: readonly RemoteUser[] = []
  readonly #turns = new Turns()
  #timers: (() => void)[] = []

  constructor(
    private readonly connection: FakeAgoraConnection,
    private readonly carrier: AgoraCarrier,
    private readonly clock: Clock,
    private readonly emit: (event: string, ...told: unknown[]) => void,
  ) {}

  hear(news: AgoraNews): void {
    if (!('uid' in news)) return
    const { uid } = news
    const user = this.users.find((each) => each.uid === uid)
    if (news.news === 'signal') this.carrier.hear(uid, news.visit, news.signal)
    else if (news.news === 'online') this.#meet(user ?? new RemoteUser(uid))
    else if (user && news.news === 'offline') this.#forget(user, news.reason)
    else if (user && news.news !== 'offline') this.#setAdded(user, news.kind, news.news === 'added')
  }

  #meet(user: RemoteUser): void {
    user.isThere = true
    if (this.users.includes(user)) return
    this.users = [...this.users, user]
    this.emit('user-joined', user)
  }

  #forget(user: RemoteUser, reason: string): void {
    for (const kind of kinds) this.#setAdded(user, kind, false)
    this.users = this.users.filter((each) => each !== user)
    // Who only listens now may soon speak again.
    if (reason !== 'BecomeAudience') this.carrier.drop(user.uid)
    this.emit('user-left', user, reason)
  }

  #setAdded(user: RemoteUser, kind: MediaKind, isAdded: boolean): void {
    const media = user[kind]
    const wasAdded = media.isAdded
    media.isAdded = isAdded
    media.isConfirmed = true
    if (!isAdded) media.end()
    if (isAdded !== wasAdded) this.emit(isAdded ? 'user-published' : 'user-unpublished', user, kind)
    if (isAdded && media.isPending) this.#subscribe(user, kind).catch(() => {})
    media.isPending = false
  }

  async subscribe(user: RemoteUser, kind: MediaKind): Promise<RemoteTrack> {
    this.connection.assertInside()
    const { isAdded, isConfirmed } = user[kind]
    if (!this.users.includes(user) || !isAdded) throw new AgoraFault('INVALID_REMOTE_USER')
    if (!isConfirmed) throw new AgoraFault('REMOTE_USER_IS_NOT_PUBLISHED')
    return this.#subscribe(user, kind)
  }

  #subscribe(user: RemoteUser, kind: MediaKind): Promise<RemoteTrack> {
    return this.#turns.run(async () => {
      const { uid } = user
      const media = user[kind]
      media.track ??= new RemoteTrack(this.carrier)
      const { track } = media
      await track.fetch(uid, kind)
      try {
        await this.connection.ask({ op: 'subscribe', uid, kind }, true)
      } catch (cause) {
        if (!isFault(cause, lineLost)) {
          media.end()
          throw cause
        }
        track.end()
        media.isPending = true
      }
      if (!media.track) throw new AgoraFault('UNEXPECTED_ERROR', 'can not find remote track in user object')
      return track
    })
  }

  unsubscribe(user: RemoteUser, kind: MediaKind): Promise<void> {
    return this.#turns.run(() => {
      user[kind].isPending = false
      user[kind].end()
    })
  }

  onLost(): void {
    this.#stopTimers()
    for (const user of this.users) {
      user.isThere = false
      for (const media of [user.audio, user.video]) {
        media.isConfirmed = false
        media.isPending ||= media.track !== undefined
      }
    }
  }

  onConnected(): void {
    const forgetMedia = () => {
      for (const user of this.users)
        for (const kind of kinds) if (!user[kind].isConfirmed) this.#setAdded(user, kind, false)
    }
    const forgetUsers = () => {
      for (const user of this.users) if (!user.isThere) this.#forget(user, 'ServerTimeOut')
    }
    this.#timers = [this.clock.after(removedAfterMs, forgetMedia), this.clock.after(goneAfterMs, forgetUsers)]
  }

  close(): void {
    this.#stopTimers()
    for (const { audio, video } of this.users) for (const media of [audio, video]) media.end()
    this.users = []
  }

  #stopTimers(): void {
    for (const cancel of this.#timers.splice(0)) cancel()
  }
}
