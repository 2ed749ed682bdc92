/*
 * Lets tests run several engines against one another in memory. FakeRtc creates the engines and
 * keeps them, and an engine finds the others in its channel by comparing channelId and then calls
 * their handlers directly. Creating, joining and losing the connection all wait on the shared
 * clock, so a test decides when they happen by moving it. The methods with empty bodies accept a
 * call and do nothing.
 */
import type { Clock } from '../clock/clock'
import {
  type RtcChannelMediaOptions,
  type RtcEngine,
  type RtcEngineEventHandler,
  RtcError,
  type RtcJoinRequest,
} from './rtc_engine'

/** How long the service keeps a place for who has lost the connection, and how long an engine waits for the service. */
const placeLimitMs = 10_000
/**
 * Longer than the place limit: after 12 seconds offline an engine is already gone for the others,
 * but has not yet had its own error.
 */
const silenceLimitMs = 16_000

/** For tests: an RTC service in memory, as slow as the test says. */
export class FakeRtc {
  /**
   * Engines are never taken out. One that has left or was released drops out of othersIn because
   * its channelId is undefined.
   */
  readonly #engines = new Set<FakeRtcEngine>()

  constructor(
    readonly clock: Clock,
    readonly delayMs: () => number = () => 0,
  ) {}

  readonly create = async (): Promise<FakeRtcEngine> => {
    await this.pause()
    const engine = new FakeRtcEngine(this)
    this.#engines.add(engine)
    return engine
  }

  /**
   * Even a delay of 0 goes through the clock, so create and joinChannel go on only when the clock
   * calls back.
   */
  pause = (): Promise<void> => new Promise((done) => void this.clock.after(this.delayMs(), done))

  othersIn(channelId: string, engine: FakeRtcEngine): readonly FakeRtcEngine[] {
    return [...this.#engines].filter((other) => other !== engine && other.channelId === channelId)
  }
}

/** One user's engine. A test reads which devices are on, and cuts its connection. */
export class FakeRtcEngine implements RtcEngine {
  /** The channel in which the service knows this engine. */
  channelId: string | undefined
  isCameraOn = false
  isLoud = true
  /** The newest token that the engine was given. */
  token = ''
  #handler: RtcEngineEventHandler = {}
  #request: RtcJoinRequest | undefined
  #media: RtcChannelMediaOptions | undefined
  #isAudioEnabled = true
  #isMuted = false
  #isReleased = false
  #hasMetSomebody = false
  #timers: (() => void)[] = []

  constructor(private readonly rtc: FakeRtc) {}

  registerEventHandler(handler: RtcEngineEventHandler): void {
    if (!this.#isReleased) this.#handler = handler
  }

  async joinChannel(request: RtcJoinRequest): Promise<void> {
    if (this.#isReleased) throw new RtcError('released')
    this.#request = request
    await this.rtc.pause()
    // The engine may have been released during the pause. Without this check it would still enter
    // the channel and be met by the others.
    if (this.#isReleased) return
    this.token = request.token
    this.#media = request.options
    this.#enter()
    this.#handler.onJoinChannelSuccess?.(this.connection, 1)
  }

  get isMicrophoneOn(): boolean {
    // #media is undefined before the first join and after leaving, which makes the microphone
    // count as off.
    return this.#media?.publishMicrophoneTrack === true && this.#isAudioEnabled && !this.#isMuted
  }

  #enter(): void {
    const { channelId } = this.#request!
    this.channelId = channelId
    const others = this.rtc.othersIn(channelId, this)
    // Both sides are told, the newcomer of each engine present and each of those of the newcomer.
    for (const other of others) {
      this.#meet(other)
      other.#meet(this)
    }
    // Who left while this engine had no place could not be reported to it. Finding the channel
    // empty makes up for that, with uid 0 in place of a particular member.
    if (this.#hasMetSomebody && others.length === 0)
      this.#handler.onUserOffline?.(this.connection, 0, 'userOfflineQuit')
  }

  #meet(other: FakeRtcEngine): void {
    this.#hasMetSomebody = true
    this.#handler.onUserJoined?.(this.connection, other.connection.localUid, 1)
  }

  #vanish(): void {
    const { channelId } = this
    // Cleared before anyone is told, so a second call does nothing: if the place limit has passed
    // and the engine then leaves, the others hear of it once.
    this.channelId = undefined
    if (channelId === undefined) return
    for (const other of this.rtc.othersIn(channelId, this))
      other.#handler.onUserOffline?.(other.connection, this.connection.localUid, 'userOfflineQuit')
  }

  get connection() {
    return { channelId: this.#request?.channelId ?? '', localUid: this.#request?.uid ?? 0 }
  }

  /** As when the phone loses its network, or gets it back. */
  setOnline(isOnline: boolean): void {
    // Taking the timers out and cancelling them means that going offline twice starts both limits
    // from zero.
    for (const cancel of this.#timers.splice(0)) cancel()
    if (this.#isReleased || !this.#request) return
    if (!isOnline) {
      const { clock } = this.rtc
      const silence = () => this.#handler.onError?.(new RtcError('serviceUnreachable'))
      this.#timers = [clock.after(placeLimitMs, () => this.#vanish()), clock.after(silenceLimitMs, silence)]
    } else if (this.channelId === undefined) this.#enter()
  }

  async leaveChannel(): Promise<void> {
    for (const cancel of this.#timers.splice(0)) cancel()
    this.#media = undefined
    this.#vanish()
  }

  async release(): Promise<void> {
    this.#isReleased = true
    this.#handler = {}
    this.isCameraOn = false
    await this.leaveChannel()
  }

  async muteLocalAudioStream(isMuted: boolean): Promise<void> {
    this.#isMuted = isMuted
  }

  async enableLocalAudio(isEnabled: boolean): Promise<void> {
    this.#isAudioEnabled = isEnabled
  }

  async updateChannelMediaOptions(options: RtcChannelMediaOptions): Promise<void> {
    // Options count only between a join and a leave; outside of that they are dropped.
    if (this.#media) this.#media = options
  }

  async setEnableSpeakerphone(isEnabled: boolean): Promise<void> {
    this.isLoud = isEnabled
  }

  async renewToken(token: string): Promise<void> {
    this.token = token
  }

  async startPreview(): Promise<void> {
    if (this.#isReleased) throw new RtcError('released')
    this.isCameraOn = true
  }

  async stopPreview(): Promise<void> {
    this.isCameraOn = false
  }

  /**
   * Callers get a function to end the showing, so one that does nothing is returned.
   */
  showVideo = () => () => {}
  async initialize() {}
  async setChannelProfile() {}
  async setClientRole() {}
  async enableAudio() {}
  async microphoneReady() {}
  async enableAudioVolumeIndication() {}
  async enableVideo() {}
  async setCamera() {}
  async muteLocalVideoStream() {}
}
