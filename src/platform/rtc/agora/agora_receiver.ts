/*
 * Fetches the sound and pictures of the others in a channel and hands them to the loudspeaker and
 * the views. News about a user goes through follow, which silences at once what is no longer
 * wanted and queues a #catchUp for each kind. That compares what is wanted by then with what
 * #received holds, and subscribes or unsubscribes. The turns come one after another, so a slow
 * subscribe holds up those behind it.
 */
import type { IAgoraRTCClient, IAgoraRTCRemoteUser, IRemoteTrack } from 'agora-rtc-sdk-ng'
import { logger } from '../../../lib_base/log/x_log'
import { Turns } from '../../../lib_base/util/turns'
import type { MediaKind, MemberLevel, RtcStayOptions } from '../rtc_stay'
import { SoundLevel } from '../sound_level'

const kinds = ['audio', 'video'] as const

interface Received {
  readonly track: IRemoteTrack
  readonly level: SoundLevel
}

export const sends = (user: IAgoraRTCRemoteUser, kind: MediaKind): boolean =>
  kind === 'audio' ? user.hasAudio : user.hasVideo

/** What the others send, as far as this user wants it. */
export class AgoraReceiver {
  #subscription: Readonly<Record<MediaKind, boolean>>
  readonly #received: Readonly<Record<MediaKind, Map<IAgoraRTCRemoteUser, Received>>> = {
    audio: new Map(),
    video: new Map(),
  }
  readonly #turns = new Turns()

  constructor(
    private readonly client: IAgoraRTCClient,
    private readonly options: Pick<RtcStayOptions, 'loudspeaker' | 'views' | 'request'>,
  ) {
    const { autoSubscribeAudio: audio, autoSubscribeVideo: video } = options.request.options
    this.#subscription = { audio, video }
  }

  subscribe(audio: boolean, video: boolean): void {
    this.#subscription = { audio, video }
    this.followAll()
  }

  followAll(): void {
    const { audio, video } = this.#received
    // Takes in users who are still in #received but no longer in remoteUsers, so that they are
    // stopped, too. The Set is filled before the loop, as follow deletes from these maps.
    for (const user of new Set([...audio.keys(), ...video.keys(), ...this.client.remoteUsers]))
      this.follow(user)
  }

  /** To be called whenever a user begins or stops to send something, or goes. */
  follow(user: IAgoraRTCRemoteUser): void {
    for (const kind of kinds) {
      if (!this.#wants(user, kind)) this.#play(user, kind, undefined)
      // They may begin again before this one's turn.
      if (!this.#isThere(user, kind)) this.#received[kind].delete(user)
      // A subscribe that fails leaves no entry in #received, so the next follow tries it again.
      this.#turns
        .run(() => this.#catchUp(user, kind))
        .catch((error) => logger.warning(`${kind} of ${user.uid} doesn't come: ${error}`))
    }
  }

  readLevels(): Promise<readonly MemberLevel[]> {
    const heard = [...this.#received.audio].map(async ([user, { track, level }]) => {
      // WebRTC counts both numbers up from the start, and each received track has a SoundLevel of
      // its own to read them. Without a transceiver or an inbound-rtp report they are 0 and 0.
      const reports: RTCStatsReport | undefined = await track.getRTCRtpTransceiver()?.receiver.getStats()
      const [energy, seconds] = [...(reports?.values() ?? [])]
        .filter(({ type }) => type === 'inbound-rtp')
        .map((report) => [report.totalAudioEnergy ?? 0, report.totalSamplesDuration ?? 0])
        .at(0) ?? [0, 0]
      return { uid: Number(user.uid), level: level.read({ energy, seconds }) }
    })
    return Promise.all(heard)
  }

  close(): void {
    // Comes first, so that a subscribe still under way finds its track unwanted and doesn't play
    // it.
    this.#subscription = { audio: false, video: false }
    for (const kind of kinds) {
      for (const user of this.#received[kind].keys()) this.#play(user, kind, undefined)
      this.#received[kind].clear()
    }
  }

  #wants(user: IAgoraRTCRemoteUser, kind: MediaKind): boolean {
    return this.#subscription[kind] && this.#isThere(user, kind)
  }

  #isThere(user: IAgoraRTCRemoteUser, kind: MediaKind): boolean {
    return sends(user, kind) && this.client.remoteUsers.includes(user)
  }

  async #catchUp(user: IAgoraRTCRemoteUser, kind: MediaKind): Promise<void> {
    const received = this.#received[kind]
    // Goes by the state of now, not of when the turn was queued. After off and on before the first
    // turn, that turn subscribes and the second one ends here.
    if (this.#wants(user, kind) === received.has(user)) return
    if (received.delete(user)) {
      if (this.#isThere(user, kind)) await this.client.unsubscribe(user, kind)
      return
    }
    const track =
      kind === 'audio' ? await this.client.subscribe(user, kind) : await this.client.subscribe(user, kind)
    // Who has gone and come back meanwhile is another user to the kit, with the same place in the loudspeaker.
    if (!this.#isThere(user, kind)) return
    // Stored even if this kind was switched off meanwhile: the turn that was queued by the switch
    // then finds the entry and unsubscribes.
    received.set(user, { track, level: new SoundLevel() })
    const play = () => this.#wants(user, kind) && this.#play(user, kind, track.getMediaStreamTrack())
    // After a new connection the sound or picture comes over a new MediaStreamTrack.
    track.on('track-updated', play)
    play()
  }

  #play({ uid }: IAgoraRTCRemoteUser, kind: MediaKind, track: MediaStreamTrack | undefined): void {
    const { loudspeaker, views } = this.options
    if (kind === 'video') views.set(Number(uid), track)
    else if (track) loudspeaker.play(Number(uid), track)
    else loudspeaker.stop(Number(uid))
  }
}
