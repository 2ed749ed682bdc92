import { RtcLine } from '../../../src/platform/rtc/local/rtc_line'
import type { MediaKind } from '../../../src/platform/rtc/rtc_stay'

/** Brings what members send to those who subscribe to it. */
export interface AgoraCarrier {
  send(kind: MediaKind, track: MediaStreamTrack | undefined): void
  /** Calls `onTrack` with what a member sends, and again whenever it comes over another track. */
  receive(uid: number, kind: MediaKind, onTrack: (track: MediaStreamTrack) => void): void
  transceiverOf?(track: MediaStreamTrack): RTCRtpTransceiver | undefined
  /** Something that the member's carrier says to this one. */
  hear(uid: number, visit: string, signal: unknown): void
  drop(uid: number): void
  close(): void
}

export interface AgoraCarrierOptions {
  readonly channelId: string
  readonly uid: number
  readonly withVideo: boolean
  readonly say: (uid: number, signal: unknown) => void
}

interface Peer {
  readonly line: RtcLine
  /** The stay of the other one's that the line belongs to, once they have said something. */
  visit: string | undefined
  readonly tracks: Map<MediaKind, MediaStreamTrack>
  readonly listeners: Map<MediaKind, (track: MediaStreamTrack) => void>
}

/** Real sound and pictures from page to page, over a line between each two of whom one has subscribed to the other. */
export class AgoraLines implements AgoraCarrier {
  readonly #sent = new Map<MediaKind, MediaStreamTrack | undefined>()
  readonly #peers = new Map<number, Peer>()

  constructor(
    private readonly options: AgoraCarrierOptions,
    private readonly connections: readonly RTCPeerConnection[],
  ) {}

  send(kind: MediaKind, track: MediaStreamTrack | undefined): void {
    this.#sent.set(kind, track)
    for (const { line } of this.#peers.values()) line.send(kind, track)
  }

  receive(uid: number, kind: MediaKind, onTrack: (track: MediaStreamTrack) => void): void {
    const { tracks, listeners } = this.#peers.get(uid) ?? this.#dial(uid)
    listeners.set(kind, onTrack)
    const track = tracks.get(kind)
    if (track) onTrack(track)
  }

  transceiverOf(track: MediaStreamTrack): RTCRtpTransceiver | undefined {
    const all = this.connections.flatMap((connection) => connection.getTransceivers())
    return all.find(({ receiver }) => receiver.track === track)
  }

  hear(uid: number, visit: string, signal: unknown): void {
    let peer = this.#peers.get(uid)
    if (!peer || (peer.visit !== undefined && peer.visit !== visit)) {
      peer?.line.close()
      peer = this.#dial(uid, peer?.listeners)
    }
    peer.visit = visit
    if (signal !== callMe) peer.line.receive(signal)
  }

  #dial(uid: number, listeners: Peer['listeners'] = new Map()): Peer {
    const calls = this.options.uid < uid
    const tracks: Peer['tracks'] = new Map()
    const line = new RtcLine({
      calls,
      withVideo: this.options.withVideo,
      packetMs: 20,
      send: (signal) => this.options.say(uid, signal),
      onTrack: (track) => {
        const kind = track.kind as MediaKind
        tracks.set(kind, track)
        listeners.get(kind)?.(track)
      },
    })
    for (const [kind, track] of this.#sent) line.send(kind, track)
    const peer = { line, visit: undefined, tracks, listeners }
    this.#peers.set(uid, peer)
    if (!calls) this.options.say(uid, callMe)
    return peer
  }

  drop(uid: number): void {
    this.#peers.get(uid)?.line.close()
    this.#peers.delete(uid)
  }

  close(): void {
    for (const uid of [...this.#peers.keys()]) this.drop(uid)
  }
}

const callMe = 'call me'
