/*
 * Plays Agora’s web kit in a page on top of a local RTC stay. Joining opens a stay whose callbacks
 * become the kit’s events, and whose incoming tracks are kept by user and kind until somebody
 * subscribes. Publishing, unpublishing, a new role and a replaced track all end in one method that
 * hands the stay the current tracks. Clients share one set of channel members, so a user who has
 * just left can’t come in again at once.
 */
import type { IAgoraRTCClient, IAgoraRTCRemoteUser, ILocalVideoTrack, IRemoteTrack } from 'agora-rtc-sdk-ng'
import type { AgoraKit } from '../../src/platform/rtc/agora/agora_rtc_stay'
import { localRtcStays } from '../../src/platform/rtc/local/local_rtc_stay'
import type { RtcEngineEventHandler } from '../../src/platform/rtc/rtc_engine'
import type { MediaKind, RtcStay, SentTracks } from '../../src/platform/rtc/rtc_stay'

/** The kit's methods and events as its own types say, over the sandbox's service. Runs in the page. */
export function fakeAgora(serviceOrigin: string, connections: readonly RTCPeerConnection[]): AgoraKit {
  const localTrack = ({ mediaStreamTrack }: { mediaStreamTrack: MediaStreamTrack }) =>
    new FakeLocalTrack(mediaStreamTrack) as unknown as ILocalVideoTrack
  return {
    createClient: ({ mode }) => {
      // Typed as the picked members first, so that the compiler checks these against the kit’s
      // types before the cast claims the whole client.
      const client: UsedClient = new FakeAgoraClient(serviceOrigin, mode, connections)
      return client as IAgoraRTCClient
    },
    createCustomAudioTrack: localTrack as never,
    createCustomVideoTrack: localTrack,
  }
}

type UsedClient = Pick<
  IAgoraRTCClient,
  | 'mode'
  | 'role'
  | 'remoteUsers'
  | 'on'
  | 'join'
  | 'leave'
  | 'publish'
  | 'unpublish'
  | 'subscribe'
  | 'unsubscribe'
  | 'setClientRole'
  | 'renewToken'
>

class FakeLocalTrack implements Pick<ILocalVideoTrack, 'close' | 'replaceTrack'> {
  /**
   * Does nothing until the track is published. Then the client puts its own sending here, so that
   * a replacement reaches the others.
   */
  onReplaced = () => {}
  /** The kit measures with it how loud the sound is. It keeps the microphone on, too. */
  readonly #copy: MediaStreamTrack | undefined

  constructor(public track: MediaStreamTrack) {
    if (track.kind === 'audio') this.#copy = track.clone()
  }

  /**
   * Both have to stop: a copy that is still live keeps the microphone on, even when the track
   * itself has ended.
   */
  close(): void {
    this.track.stop()
    this.#copy?.stop()
  }

  /**
   * Without stopOldTrack the old track goes on, and whoever opened it has to stop it. The new one
   * is in place before onReplaced runs, because sending reads it from here.
   */
  async replaceTrack(track: MediaStreamTrack, stopOldTrack: boolean): Promise<void> {
    if (stopOldTrack) this.track.stop()
    this.track = track
    this.onReplaced()
  }
}

/** Who is in which channel. The kit lets nobody in again before the service has answered that they left. */
const members = new Set<string>()
/**
 * For these milliseconds after leaving, a join with the same channel and uid fails with
 * UID_CONFLICT.
 */
const leaveMs = 100

class FakeAgoraClient implements UsedClient {
  role: 'host' | 'audience' = 'audience'
  remoteUsers: IAgoraRTCRemoteUser[] = []
  #stay: RtcStay | undefined
  #member = ''
  #isTokenOver = false
  #sent: readonly FakeLocalTrack[] = []
  readonly #listeners: [event: string, listener: (...told: unknown[]) => void][] = []
  readonly #tracks = new Map<string, MediaStreamTrack>()
  /**
   * What to call when a subscribed track is replaced, under the same “uid kind” key as the tracks.
   * A later listener for that key takes the place of the earlier one.
   */
  readonly #updated = new Map<string, () => void>()

  constructor(
    private readonly serviceOrigin: string,
    readonly mode: IAgoraRTCClient['mode'],
    private readonly connections: readonly RTCPeerConnection[],
  ) {}

  on = (event: string, listener: unknown) => void this.#listeners.push([event, listener as () => void])

  #emit(event: string, ...told: unknown[]): void {
    for (const [name, listener] of this.#listeners) if (name === event) listener(...told)
  }

  async join(appId: string, channelId: string, token: string | null, uid?: number | string | null) {
    const profile = this.mode === 'rtc' ? 'channelProfileCommunication' : 'channelProfileLiveBroadcasting'
    const options = {
      publishCameraTrack: true,
      publishMicrophoneTrack: true,
      autoSubscribeAudio: true,
      autoSubscribeVideo: true,
      clientRoleType: 'clientRoleBroadcaster',
      channelProfile: profile,
    } as const
    // Serves for playing, stopping and showing alike: with a track it keeps it, without one it
    // forgets it. The audio of user 7 is kept under “7 audio”, which is what subscribe waits for.
    const keep = (kind: MediaKind) => (from: number, track?: MediaStreamTrack) => {
      const key = `${from} ${kind}`
      if (track) this.#tracks.set(key, track)
      else this.#tracks.delete(key)
      // Comes after the map has changed, so that a listener who asks for the track gets the new
      // one.
      if (track) this.#updated.get(key)?.()
    }
    if (this.#stay) throw new Error('INVALID_OPERATION: already in a channel')
    // Channel and uid together: the same user may be in two channels at once, but not twice in
    // one. The name is taken before anything is awaited, so two joins in a row can’t both pass.
    const member = `${channelId} ${uid}`
    if (members.has(member)) throw new Error('UID_CONFLICT')
    members.add(member)
    this.#member = member
    this.#isTokenOver = false
    // Settles with the first success or error. A later error changes nothing about a join that is
    // done.
    await new Promise<void>((done, onError) => {
      const handler: RtcEngineEventHandler = {
        ...this.#handler,
        onJoinChannelSuccess: () => done(),
        onError,
      }
      this.#stay = localRtcStays(this.serviceOrigin)({
        appId,
        profile,
        request: { token: token ?? '', channelId, uid: Number(uid), options },
        withVideo: this.mode === 'rtc',
        handler: () => handler,
        loudspeaker: { play: keep('audio'), stop: keep('audio') },
        views: { set: keep('video') },
        // The official kit doesn't hear of changed rights.
        onRightsChanged: () => {},
      })
    })
    // The others hear at once of a host who comes.
    this.#send()
    return Number(uid)
  }

  /**
   * Each read makes new callbacks with a set of mutes of their own. A join reads it once, so mutes
   * from an earlier channel don’t carry over.
   */
  get #handler(): RtcEngineEventHandler {
    const userOf = (uid: number) => this.remoteUsers.find((user) => user.uid === uid)
    // Tells of a change, not of a state: a second mute in a row gives no event. The flag is set
    // first, so listeners see the user as they now are.
    const sends = (uid: number, kind: MediaKind, isSent: boolean) => {
      const user = userOf(uid)
      const name = kind === 'audio' ? 'hasAudio' : 'hasVideo'
      if (!user || user[name] === isSent) return
      user[name] = isSent
      this.#emit(isSent ? 'user-published' : 'user-unpublished', user, kind)
    }
    const reasons = {
      userOfflineQuit: 'Quit',
      userOfflineDropped: 'ServerTimeOut',
      userOfflineBecomeAudience: 'BecomeAudience',
    }
    const muted = new Set<string>()
    return {
      onUserJoined: (_, uid) => {
        const user = { uid, hasAudio: false, hasVideo: false }
        this.remoteUsers = [...this.remoteUsers, user]
        this.#emit('user-joined', user)
        // Waits until the current callbacks are through, so that a mute told right after the
        // arrival still counts. If user 7 joins and is muted for audio in the same turn, “7 audio”
        // is in the set by now, and just the video is published.
        queueMicrotask(() => {
          for (const kind of ['audio', 'video'] as const) sends(uid, kind, !muted.has(`${uid} ${kind}`))
        })
      },
      onUserOffline: (_, uid, reason) => {
        const user = userOf(uid)
        this.remoteUsers = this.remoteUsers.filter((other) => other !== user)
        this.#emit('user-left', user, reasons[reason])
      },
      onUserMuteAudio: (_, uid, isMuted) => {
        muted[isMuted ? 'add' : 'delete'](`${uid} audio`)
        sends(uid, 'audio', !isMuted)
      },
      onUserMuteVideo: (_, uid, isMuted) => {
        muted[isMuted ? 'add' : 'delete'](`${uid} video`)
        sends(uid, 'video', !isMuted)
      },
      onNetworkQuality: (_, _uid, uplinkNetworkQuality, downlinkNetworkQuality) =>
        this.#emit('network-quality', { uplinkNetworkQuality, downlinkNetworkQuality }),
      onTokenPrivilegeWillExpire: () => this.#emit('token-privilege-will-expire'),
      // From here on renewToken fails, until the next join clears the flag.
      onRequestToken: () => {
        this.#isTokenOver = true
        this.#emit('token-privilege-did-expire')
      },
      // The service has put the user out, so the name is free at once, without the wait that leave
      // has.
      onLeaveChannel: () => {
        this.#end('UID_BANNED')
        members.delete(this.#member)
      },
    }
  }

  async leave(): Promise<void> {
    if (!this.#stay) return
    this.#end('LEAVE')
    await new Promise((wait) => setTimeout(wait, leaveMs))
    members.delete(this.#member)
  }

  /**
   * The event comes last: whoever hears it finds no stay and no remote users any more, and may act
   * on that.
   */
  #end(reason: string): void {
    this.#stay?.close()
    this.#stay = undefined
    this.remoteUsers = []
    this.#emit('connection-state-change', 'DISCONNECTED', 'CONNECTED', reason)
  }

  async setClientRole(role: 'host' | 'audience'): Promise<void> {
    // A host has to unpublish everything before stepping down to the audience.
    if (role === 'audience' && this.#sent.length > 0) throw new Error('still publishing')
    this.role = role
    this.#send()
  }

  /**
   * Needs a stay, the right to publish and, in live mode, the host’s role, which has to be set
   * before. In rtc mode the role doesn’t matter.
   */
  async publish(local: unknown): Promise<never> {
    if (!this.#stay) throw new Error('not in a channel')
    if (!this.#stay.mayPublish) throw new Error('no right to publish')
    if (this.mode === 'live' && this.role === 'audience') throw new Error('audience can not publish')
    const track = local as FakeLocalTrack
    track.onReplaced = () => this.#send()
    this.#sent = [...this.#sent, track]
    this.#send()
    return undefined as never
  }

  async unpublish(local?: unknown): Promise<void> {
    this.#sent = this.#sent.filter((sent) => sent !== local)
    this.#send()
  }

  /**
   * Hands over the whole state each time, so calls may repeat. The first sent track of each kind
   * counts, and a kind without one is undefined. Before a join it does nothing, which is why join
   * calls it again.
   */
  #send(): void {
    const trackOf = (kind: MediaKind) => this.#sent.find(({ track }) => track.kind === kind)?.track
    const tracks: SentTracks = { audio: trackOf('audio'), video: trackOf('video') }
    this.#stay?.publish(this.mode === 'rtc' || this.role === 'host', tracks)
  }

  async subscribe(user: IAgoraRTCRemoteUser | number | string, kind: string): Promise<never> {
    const key = `${(user as IAgoraRTCRemoteUser).uid} ${kind}`
    // The event may come before the track does. This looks every 20 milliseconds and has no time
    // limit, so it goes on for as long as no track comes.
    while (!this.#tracks.has(key)) await new Promise((wait) => setTimeout(wait, 20))
    // Looked up at each call, not held, so that after a replacement the same remote track gives
    // the new media.
    const track = () => this.#tracks.get(key)!
    const used: Pick<IRemoteTrack, 'on' | 'getMediaStreamTrack' | 'getRTCRtpTransceiver'> = {
      on: (_: string, listener: unknown) => void this.#updated.set(key, listener as () => void),
      getMediaStreamTrack: track,
      // Found by the receiver that carries the current track, among the connections that were
      // passed in. Undefined if none has it.
      getRTCRtpTransceiver: () =>
        this.connections
          .flatMap((connection) => connection.getTransceivers())
          .find(({ receiver }) => receiver.track === track()),
    }
    return used as never
  }

  async unsubscribe(): Promise<void> {}

  async renewToken(token: string): Promise<void> {
    if (this.#isTokenOver) throw new Error('INVALID_OPERATION: to be called before the token is over')
    this.#stay?.renew(token)
  }
}
