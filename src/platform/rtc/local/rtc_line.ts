import { type Clock, systemClock } from '../../clock/clock'
import type { MediaKind } from '../rtc_stay'

/** How long a try may take. On a busy machine, starting anew too soon is what keeps a line from coming up. */
const TRY_LIMIT_MS = 20_000
/** How long a broken line may take to come back by itself, as it often does. */
const PATIENCE_MS = 3_000

type Signal = { readonly attempt: number } & (
  | { readonly description: RTCSessionDescriptionInit }
  | { readonly candidate: RTCIceCandidateInit }
  /** The answering side asks for a new try. */
  | { readonly retry: true }
)

export interface RtcLineOptions {
  /** This end calls, and the other one answers. */
  readonly calls: boolean
  readonly withVideo: boolean
  /** How much sound one packet holds. Longer ones cost less where there are many lines. */
  readonly packetMs: number
  send(signal: unknown): void
  onTrack(track: MediaStreamTrack): void
}

/** What has arrived over a line since it was made. */
export interface LineTraffic {
  readonly received: number
  readonly lost: number
  /** How much was lost of what was sent lately, from 0 to 1. */
  readonly lostOnTheWay: number
  /** The energy of the sound that was played, and how many seconds that took. */
  readonly energy: number
  readonly seconds: number
}

/**
 * The line to one other member, for sound and pictures in both directions. What is sent can change at any time
 * without a word to the other end. A line that breaks is made anew.
 */
export class RtcLine {
  #connection: RTCPeerConnection | undefined
  /** Names a try by when the calling end began it, so that a later one is known by its number. */
  #attempt = 0
  #tries = 0
  #wasUp = false
  #isClosed = false
  #stopWatch = () => {}
  readonly #sent = new Map<MediaKind, MediaStreamTrack | null>()

  constructor(
    private readonly options: RtcLineOptions,
    private readonly clock: Clock = systemClock,
  ) {
    if (options.calls) this.#call()
    else this.#watch(TRY_LIMIT_MS)
  }

  get isUp(): boolean {
    return this.#connection?.connectionState === 'connected'
  }

  /** It worked before, or should by now, and doesn't. */
  get isBroken(): boolean {
    return !this.isUp && (this.#wasUp || this.#tries > 1)
  }

  /** The network is back: there is no need to wait any longer. */
  wake(): void {
    if (this.isBroken) this.#retry()
  }

  send(kind: MediaKind, track: MediaStreamTrack | undefined): void {
    this.#sent.set(kind, track ?? null)
    void this.#sender(kind)?.replaceTrack(track ?? null)
  }

  receive(signal: unknown): void {
    this.#handle(signal as Signal).catch(() => this.#watch(PATIENCE_MS))
  }

  /** What the line has carried since it was made. Asked now and then: a report costs something. */
  async traffic(): Promise<LineTraffic> {
    let [received, lost, lostOnTheWay, energy, seconds] = [0, 0, 0, 0, 0]
    const reports: RTCStatsReport | undefined = await this.#connection?.getStats()
    for (const report of reports?.values() ?? []) {
      if (report.type === 'inbound-rtp') {
        received += report.packetsReceived
        lost += Math.max(0, report.packetsLost)
        energy += report.totalAudioEnergy ?? 0
        seconds += report.totalSamplesDuration ?? 0
      }
      if (report.type === 'remote-inbound-rtp')
        lostOnTheWay = Math.max(lostOnTheWay, report.fractionLost ?? 0)
    }
    return { received, lost, lostOnTheWay, energy, seconds }
  }

  close(): void {
    this.#isClosed = true
    this.#stopWatch()
    this.#connection?.close()
    this.#connection = undefined
  }

  #call(): void {
    const connection = this.#connect(Math.max(this.#attempt + 1, this.clock.elapsed()))
    connection.addTransceiver('audio')
    if (this.options.withVideo) connection.addTransceiver('video')
    this.#describe(connection).catch(() => this.#watch(PATIENCE_MS))
  }

  async #handle(signal: Signal): Promise<void> {
    if (this.#isClosed) return
    if ('retry' in signal) {
      // The other end may have lost a line that still looks good from here.
      if (!this.isUp || signal.attempt === this.#attempt) this.#call()
    } else if ('description' in signal && signal.description.type === 'offer') {
      if (signal.attempt <= this.#attempt) return
      const connection = this.#connect(signal.attempt)
      await connection.setRemoteDescription(this.#tuned(signal.description))
      for (const transceiver of connection.getTransceivers()) transceiver.direction = 'sendrecv'
      await this.#describe(connection)
    } else if (signal.attempt === this.#attempt) {
      if ('description' in signal)
        await this.#connection?.setRemoteDescription(this.#tuned(signal.description))
      else await this.#connection?.addIceCandidate(signal.candidate)
    }
  }

  async #describe(connection: RTCPeerConnection): Promise<void> {
    const attempt = this.#attempt
    for (const [kind, track] of this.#sent) await this.#sender(kind)?.replaceTrack(track)
    await connection.setLocalDescription()
    if (connection === this.#connection)
      this.options.send({ attempt, description: connection.localDescription })
  }

  #connect(attempt: number): RTCPeerConnection {
    this.#connection?.close()
    const connection = new RTCPeerConnection({ bundlePolicy: 'max-bundle' })
    this.#connection = connection
    this.#attempt = attempt
    this.#tries++
    this.#watch(TRY_LIMIT_MS)
    connection.onicecandidate = ({ candidate }) => {
      if (candidate) this.options.send({ attempt, candidate })
    }
    connection.ontrack = ({ track }) => this.options.onTrack(track)
    connection.onconnectionstatechange = () => {
      if (this.isUp) {
        this.#wasUp = true
        this.#stopWatch()
      } else if (connection.connectionState === 'disconnected') this.#watch(PATIENCE_MS)
      else if (connection.connectionState === 'failed') this.#watch(0)
    }
    return connection
  }

  /** Tries again unless the line is up by then. */
  #watch(ms: number): void {
    this.#stopWatch()
    if (this.#isClosed) return
    // The calling end tries first.
    this.#stopWatch = this.clock.after(this.options.calls ? ms : ms + PATIENCE_MS, () => {
      if (!this.isUp) this.#retry()
    })
  }

  #retry(): void {
    if (this.options.calls) this.#call()
    else {
      this.options.send({ attempt: this.#attempt, retry: true })
      this.#watch(TRY_LIMIT_MS)
    }
  }

  /** By the other end's description the browser sends sound: in longer packets, and little in silence. */
  #tuned({ type, sdp = '' }: RTCSessionDescriptionInit): RTCSessionDescriptionInit {
    const opus = /a=rtpmap:(\d+) opus/i.exec(sdp)?.[1]
    const ptime = `\r\na=ptime:${this.options.packetMs}`
    return { type, sdp: sdp.replace(new RegExp(`a=fmtp:${opus} .*`), (line) => `${line};usedtx=1${ptime}`) }
  }

  #sender(kind: MediaKind): RTCRtpSender | undefined {
    const transceivers = this.#connection?.getTransceivers()
    return transceivers?.find(({ receiver }) => receiver.track.kind === kind)?.sender
  }
}
