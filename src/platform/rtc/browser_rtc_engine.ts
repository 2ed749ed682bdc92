/*
 * Turns the caller's requests into the state of the devices and hands their tracks to the stay
 * that is open. Setters such as setClientRole or muteLocalAudioStream record a wish and then call
 * #apply, which works out everything anew from the recorded fields. A device whose track changes
 * comes back through onChange and ends in #publish. A join opens a stay and a leave closes it,
 * while the captures, the loudspeaker and the views belong to the engine and outlast a single
 * channel.
 */
import type { CameraFacing } from '../camera/camera'
import { Capture } from '../capture/capture'
import { type Clock, systemClock } from '../clock/clock'
import { Loudspeaker } from './loudspeaker'
import {
  canCarrySound,
  type RtcChannelMediaOptions,
  type RtcChannelProfile,
  type RtcClientRole,
  type RtcEngine,
  type RtcEngineEventHandler,
  RtcError,
  type RtcJoinRequest,
  type RtcVolumeIndication,
} from './rtc_engine'
import type { OpenRtcStay, RtcStay } from './rtc_stay'
import { VideoViews } from './video_views'
import { VolumeReports } from './volume_reports'

const cameraFacing = (facingMode: CameraFacing): MediaStreamConstraints => ({
  video: { facingMode, width: 640, height: 480, frameRate: 24 },
})

/** Looks after the devices, the loudspeaker, the pictures and the volumes, whatever service carries them. */
export class BrowserRtcEngine implements RtcEngine {
  #handler: RtcEngineEventHandler = {}
  #appId = ''
  #profile: RtcChannelProfile = 'channelProfileLiveBroadcasting'
  #role: RtcClientRole = 'clientRoleAudience'
  #media: RtcChannelMediaOptions | undefined
  #stay: RtcStay | undefined
  /**
   * Read when a stay is opened, so enableVideo counts for the joins that come after it.
   */
  #hasVideo = false
  #isAudioEnabled = false
  #isAudioMuted = false
  #isPreviewing = false
  #isVideoMuted = false
  #facing: CameraFacing = 'user'
  #isReleased = false
  readonly #loudspeaker = new Loudspeaker()
  readonly #views = new VideoViews()
  readonly #microphone = new Capture(
    { audio: { channelCount: 1 } },
    { onChange: () => this.#publish(), onFail: (cause) => this.#tellOf('microphoneUnavailable', cause) },
  )
  readonly #camera = new Capture(cameraFacing('user'), {
    onChange: () => {
      // The user's own picture goes under uid 0, and the flag is true only for the camera that
      // faces the user. No stay is needed for this, so a preview shows before joining.
      this.#views.set(0, this.#camera.track, this.#facing === 'user')
      this.#publish()
    },
    onFail: (cause) => this.#tellOf('cameraUnavailable', cause),
  })
  readonly #volumes: VolumeReports

  constructor(
    private readonly openStay: OpenRtcStay,
    clock: Clock = systemClock,
  ) {
    this.#volumes = new VolumeReports(clock)
  }

  async initialize(context: { appId: string; channelProfile: RtcChannelProfile }): Promise<void> {
    if (!canCarrySound()) throw new RtcError('unsupported')
    this.#appId = context.appId
    this.#profile = context.channelProfile
  }

  registerEventHandler(handler: RtcEngineEventHandler): void {
    this.#handler = handler
  }

  async setChannelProfile(profile: RtcChannelProfile): Promise<void> {
    this.#profile = profile
  }

  async setClientRole(role: RtcClientRole): Promise<void> {
    this.#role = role
    this.#apply()
  }

  async joinChannel(request: RtcJoinRequest): Promise<void> {
    this.#assertAlive()
    // A second join replaces the stay without onLeaveChannel, which this engine sends only from
    // leaveChannel.
    this.#stay?.close()
    this.#media = request.options
    this.#role = request.options.clientRoleType
    this.#stay = this.openStay({
      appId: this.#appId,
      profile: this.#profile,
      request,
      withVideo: this.#hasVideo,
      // Handed over as a function, so that a handler registered later, or the empty one set by
      // release, also counts for a stay that is already open.
      handler: () => this.#handler,
      loudspeaker: this.#loudspeaker,
      views: this.#views,
      onRightsChanged: () => this.#apply(),
    })
    // Callbacks from the stay find it in #stay only after openStay has returned. This call gives
    // the new stay the role and whatever tracks there are.
    this.#apply()
  }

  async updateChannelMediaOptions(options: RtcChannelMediaOptions): Promise<void> {
    this.#media = options
    this.#role = options.clientRoleType
    this.#stay?.subscribe(options.autoSubscribeAudio, options.autoSubscribeVideo)
    this.#apply()
  }

  async renewToken(token: string): Promise<void> {
    this.#stay?.renew(token)
  }

  async leaveChannel(): Promise<void> {
    const stay = this.#stay
    // Cleared before closing, so that #apply finds no stay, turns the microphone off and publishes
    // nothing more. The local variable keeps the connection for the event, which is left out when
    // there was no stay.
    this.#stay = undefined
    stay?.close()
    this.#apply()
    if (stay) this.#handler.onLeaveChannel?.(stay.connection)
  }

  async release(): Promise<void> {
    this.#isReleased = true
    // Emptied first, so the leave that follows reaches no handler.
    this.#handler = {}
    await this.leaveChannel()
    // Leaving turns off the microphone but not the camera, which depends on the preview alone.
    this.#isPreviewing = false
    this.#apply()
    this.#volumes.close()
    this.#loudspeaker.close()
    this.#views.close()
  }

  async enableAudio(): Promise<void> {
    await this.enableLocalAudio(true)
  }

  async enableLocalAudio(enabled: boolean): Promise<void> {
    this.#isAudioEnabled = enabled
    this.#apply()
  }

  async muteLocalAudioStream(muted: boolean): Promise<void> {
    this.#isAudioMuted = muted
    this.#apply()
  }

  async microphoneReady(): Promise<void> {
    await this.#microphone.ready().catch((cause) => {
      throw new RtcError('microphoneUnavailable', cause)
    })
  }

  setEnableSpeakerphone(enabled: boolean): Promise<void> {
    return this.#loudspeaker.useEarpiece(!enabled)
  }

  async enableAudioVolumeIndication(options: RtcVolumeIndication): Promise<void> {
    this.#assertAlive()
    // These are functions because the stay and the track can change while the reports run. Without
    // a stay the others count as an empty list, and no report goes to the handler.
    this.#volumes.start(options, {
      microphone: () => this.#microphone.track,
      others: async () => (await this.#stay?.readLevels()) ?? [],
      report: (speakers, totalVolume) => {
        const connection = this.#stay?.connection
        if (connection)
          this.#handler.onAudioVolumeIndication?.(connection, speakers, speakers.length, totalVolume)
      },
    })
  }

  async enableVideo(): Promise<void> {
    this.#hasVideo = true
  }

  async startPreview(): Promise<void> {
    this.#assertAlive()
    this.#isPreviewing = true
    this.#apply()
    await this.#camera.ready().catch((cause) => {
      throw new RtcError('cameraUnavailable', cause)
    })
  }

  async stopPreview(): Promise<void> {
    this.#isPreviewing = false
    this.#apply()
  }

  async setCamera(facing: CameraFacing): Promise<void> {
    if (facing === this.#facing) return
    // Set before the change, because the camera's onChange reads it to fill the own view.
    this.#facing = facing
    this.#camera.change(cameraFacing(facing))
  }

  async muteLocalVideoStream(muted: boolean): Promise<void> {
    this.#isVideoMuted = muted
    this.#apply()
  }

  showVideo(uid: number, element: HTMLVideoElement): () => void {
    return this.#views.show(uid, element)
  }

  #assertAlive(): void {
    if (this.#isReleased) throw new RtcError('released')
  }

  #tellOf(kind: 'microphoneUnavailable' | 'cameraUnavailable', cause: unknown): void {
    // The event names a connection, so without a stay a failure isn't told here.
    if (this.#stay) this.#handler.onDeviceFailed?.(this.#stay.connection, new RtcError(kind, cause))
  }

  get #speaks(): boolean {
    return this.#role === 'clientRoleBroadcaster'
  }

  get #mayPublish(): boolean {
    return this.#speaks && this.#stay?.hasJoined === true && this.#stay.mayPublish
  }

  /** Brings the devices, and with them what goes out, in line with everything that was asked for. */
  #apply(): void {
    // Muting gives the microphone back instead of sending silence: a joined broadcaster with
    // publishMicrophoneTrack true, audio enabled and muted true ends in want(false). The camera
    // follows only the preview, so it can run outside a channel.
    const publishes = this.#mayPublish && this.#media?.publishMicrophoneTrack === true
    this.#microphone.want(publishes && this.#isAudioEnabled && !this.#isAudioMuted)
    this.#camera.want(this.#isPreviewing)
    this.#publish()
  }

  #publish(): void {
    // Muting the video withholds the copy from the stay and leaves the preview running.
    const showsCamera = this.#mayPublish && this.#media?.publishCameraTrack === true && !this.#isVideoMuted
    // The role is passed on even when there are no tracks, so a broadcaster who is muted still
    // counts as one who speaks.
    this.#stay?.publish(this.#speaks, {
      audio: this.#microphone.copy,
      video: showsCamera ? this.#camera.copy : undefined,
    })
  }
}
