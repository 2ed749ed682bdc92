/*
 * Plays the client's part of the signalling for sound while nothing is recorded or played. Joining
 * opens a link whose hello carries the token and the presence, and the channel messages that come
 * back are turned into the handler's events. Whether it would send sound follows from the media
 * options, the mute switches and the service's permission; whom it would play follows from the
 * last channel message. Register the handler before joining, since events without one are dropped.
 */
import type { Clock } from '../../../src/platform/clock/clock'
import { RtcLink } from '../../../src/platform/rtc/local/rtc_link'
import { type FromRtcService, RtcClose, type RtcPresence } from '../../../src/platform/rtc/local/rtc_signals'
import {
  type RtcChannelMediaOptions,
  type RtcEngine,
  type RtcEngineEventHandler,
  RtcError,
  type RtcJoinRequest,
} from '../../../src/platform/rtc/rtc_engine'

/** An engine without devices: it says what it would send, and knows whom it would play, as the service tells it. */
export class SilentRtcEngine implements RtcEngine {
  #handler: RtcEngineEventHandler = {}
  #request: RtcJoinRequest | undefined
  #media: RtcChannelMediaOptions | undefined
  #link: RtcLink | undefined
  #token = ''
  #hasJoined = false
  #mayPublish = false
  #isAudioEnabled = true
  #isMuted = false
  #isReleased = false
  isCameraOn = false
  #speakers: readonly number[] = []
  #heard: readonly number[] = []
  /**
   * Shared by the engines of the process, so that no two connections carry the same visit, even
   * for the same uid or after a reconnect.
   */
  static #visits = 0

  constructor(
    private readonly serviceUrl: string,
    private readonly openSocket: (url: string) => WebSocket,
    private readonly clock: Clock,
  ) {}

  /**
   * False until a channel message has granted publishing, whatever the options say. Muting and
   * disabling are separate switches: undoing one doesn't undo the other.
   */
  get isMicrophoneOn(): boolean {
    const { clientRoleType, publishMicrophoneTrack } = this.#media ?? {}
    const isWanted = publishMicrophoneTrack === true && this.#isAudioEnabled && !this.#isMuted
    return this.#mayPublish && clientRoleType === 'clientRoleBroadcaster' && isWanted
  }

  /** The numbers of those whose sound it plays. */
  get heard(): readonly number[] {
    return this.#media?.autoSubscribeAudio ? this.#heard : []
  }

  registerEventHandler(handler: RtcEngineEventHandler): void {
    if (!this.#isReleased) this.#handler = handler
  }

  get #connection() {
    return { channelId: this.#request?.channelId ?? '', localUid: this.#request?.uid ?? 0 }
  }

  /**
   * A muted broadcaster still speaks but has no audio, so the others drop the uid from what they
   * hear without being told that the user went offline.
   */
  get #presence(): RtcPresence {
    const speaks = this.#media?.clientRoleType === 'clientRoleBroadcaster'
    return { speaks, audio: this.isMicrophoneOn, video: false }
  }

  async joinChannel(request: RtcJoinRequest): Promise<void> {
    if (this.#isReleased) throw new RtcError('released')
    this.#request = request
    this.#media = request.options
    this.#token = request.token
    // This returns before the service has answered. Success or refusal comes later, through the
    // handler.
    this.#connect()
  }

  #connect(): void {
    const visit = `visit ${++SilentRtcEngine.#visits}`
    const events = {
      // Reads the fields when it is called, so a token renewed or a switch turned in the meantime
      // goes along.
      hello: () => {
        const { channelId, localUid: uid } = this.#connection
        const presence = this.#presence
        return { type: 'join', token: this.#token, channelId, uid, visit, presence } as const
      },
      onMessage: (message: FromRtcService) => this.#receive(message),
      onSilence: () => this.#handler.onError?.(new RtcError('serviceUnreachable')),
      onEnd: (code: number) => this.#end(code),
    }
    this.#link = new RtcLink(this.serviceUrl, events, this.clock, this.openSocket)
  }

  #end(code: number): void {
    // Cleared before the handler hears of the end: a renewToken called from within onRequestToken
    // then opens a new link rather than writing to the ended one.
    this.#link = undefined
    this.#mayPublish = false
    if (code === RtcClose.removed) {
      this.#forget()
      // An end after joining asks for a token and keeps #hasJoined and #speakers. The next
      // connection therefore reports no second join, only who came or went meanwhile. An end
      // before the first channel message counts as a refused token.
      this.#handler.onLeaveChannel?.(this.#connection)
    } else if (this.#hasJoined) this.#handler.onRequestToken?.(this.#connection)
    else this.#handler.onError?.(new RtcError('tokenRefused'))
  }

  #receive(message: FromRtcService): void {
    if (message.type === 'tokenWillExpire')
      this.#handler.onTokenPrivilegeWillExpire?.(this.#connection, this.#token)
    if (message.type !== 'channel') return
    // Has to come before #tell, whose presence depends on it.
    this.#mayPublish = message.mayPublish
    if (!this.#hasJoined) {
      this.#hasJoined = true
      this.#handler.onJoinChannelSuccess?.(this.#connection, 1)
    }
    // Compares the speakers with those of the last message. If they were 1 and 2 and are now 2 and
    // 3, then 3 joined and 1 went offline, as dropped only if the message says so of 1. Somebody
    // who stays as a mere listener goes offline too. The old list is replaced after both loops,
    // since both read it.
    const speakers = message.members.filter(({ speaks }) => speaks).map(({ uid }) => uid)
    for (const uid of speakers)
      if (!this.#speakers.includes(uid)) this.#handler.onUserJoined?.(this.#connection, uid, 1)
    const { left } = message
    for (const uid of this.#speakers) {
      const reason = left?.uid === uid && left.dropped ? 'userOfflineDropped' : 'userOfflineQuit'
      if (!speakers.includes(uid)) this.#handler.onUserOffline?.(this.#connection, uid, reason)
    }
    this.#speakers = speakers
    this.#heard = message.members.filter(({ audio }) => audio).map(({ uid }) => uid)
    this.#tell()
  }

  #tell(): void {
    // Without a link nothing is sent; the next hello brings the presence then.
    this.#link?.send({ type: 'presence', presence: this.#presence })
  }

  #forget(): void {
    this.#hasJoined = false
    this.#mayPublish = false
    this.#speakers = []
    this.#heard = []
  }

  async leaveChannel(): Promise<void> {
    this.#link?.close()
    this.#link = undefined
    this.#forget()
  }

  async release(): Promise<void> {
    this.#isReleased = true
    this.isCameraOn = false
    // Emptied before leaving, so that nothing the closing link sets off reaches the former
    // handler.
    this.#handler = {}
    await this.leaveChannel()
  }

  async renewToken(token: string): Promise<void> {
    this.#token = token
    if (this.#link) this.#link.send({ type: 'renew', token })
    else if (this.#request) this.#connect()
  }

  async updateChannelMediaOptions(options: RtcChannelMediaOptions): Promise<void> {
    // Options count only after a join has set the first ones. They replace the old ones as a
    // whole, so one that is left out is gone.
    if (this.#media) this.#media = options
    this.#tell()
  }

  async muteLocalAudioStream(isMuted: boolean): Promise<void> {
    this.#isMuted = isMuted
    this.#tell()
  }

  async enableLocalAudio(isEnabled: boolean): Promise<void> {
    this.#isAudioEnabled = isEnabled
    this.#tell()
  }

  async startPreview(): Promise<void> {
    if (this.#isReleased) throw new RtcError('released')
    this.isCameraOn = true
  }

  async stopPreview(): Promise<void> {
    this.isCameraOn = false
  }

  showVideo = () => () => {}
  async initialize() {}
  async setChannelProfile() {}
  async setClientRole() {}
  async enableAudio() {}
  async microphoneReady() {}
  async enableAudioVolumeIndication() {}
  async setEnableSpeakerphone() {}
  async enableVideo() {}
  async setCamera() {}
  async muteLocalVideoStream() {}
}
