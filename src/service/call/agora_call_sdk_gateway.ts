import { AppConfigManager } from '../../config/app_config_manager'
import { logger } from '../../lib_base/log/x_log'
import type { CallSessionInfo } from '../../model/call/call_session_info'
import type { CameraFacing } from '../../platform/camera/camera'
import { outsideServices } from '../../platform/outside_services'
import { type RtcEngine, RtcError } from '../../platform/rtc/rtc_engine'

export type CallDevice = 'microphone' | 'camera'

export interface CallRtcListeners {
  /** The other one has come into the channel. */
  onConnected(): void
  /** They are out of it, or have only lost the line and may come back. */
  onDisconnected(isLineLost: boolean): void
  onError(code: number): void
  onRemoteCameraChanged(isOn: boolean): void
  /** The device is wanted and can't be opened. It stays off until it's asked for again. */
  onDeviceFailed(device: CallDevice): void
}

interface Collaborators {
  readonly config?: { readonly cachedConfig?: { readonly agoraAppId: string } }
  readonly createEngine?: () => Promise<RtcEngine>
}

/** The sound and pictures of one call. After `leave` nothing more is heard of it, and no device is on. */
export class AgoraCallSdkGateway {
  #engine: RtcEngine | undefined
  #peerUid = 0
  #hasLeft = false
  readonly #config
  readonly #createEngine

  constructor(
    private readonly listeners: CallRtcListeners,
    {
      config = AppConfigManager.instance,
      createEngine = outsideServices.createRtcEngine,
    }: Collaborators = {},
  ) {
    this.#config = config
    this.#createEngine = createEngine
  }

  async joinCall(info: CallSessionInfo): Promise<void> {
    try {
      await this.#join(info)
    } catch (error) {
      if (!this.#hasLeft)
        logger.error(`声网入会失败，释放旧引擎: callId=${info.callId} channel=${info.channelId}`, { error })
      this.leave()
      throw error
    }
  }

  async #join({ agoraAppId, channelId, local, mediaMode, peer, token }: CallSessionInfo): Promise<void> {
    const appId = agoraAppId.trim() || this.#config.cachedConfig?.agoraAppId.trim()
    if (!appId) throw new Error('声网 appId 未配置')
    const isVideo = mediaMode === 'video'
    this.#peerUid = peer.agoraUid
    const engine = await this.#createEngine()
    this.#engine = engine
    // From here on `leave` finds the engine and releases it: then it opens and joins nothing.
    if (this.#hasLeft) throw new RtcError('released')
    await engine.initialize({ appId, channelProfile: 'channelProfileCommunication' })
    this.#listen(engine)
    await engine.enableAudio()
    if (isVideo) {
      await engine.enableVideo()
      this.enableCamera(true)
    }
    await engine.joinChannel({
      token,
      channelId,
      uid: local.agoraUid,
      options: {
        publishCameraTrack: isVideo,
        publishMicrophoneTrack: true,
        autoSubscribeAudio: true,
        autoSubscribeVideo: isVideo,
        clientRoleType: 'clientRoleBroadcaster',
        channelProfile: 'channelProfileCommunication',
      },
    })
  }

  #listen(engine: RtcEngine): void {
    const { listeners } = this
    engine.registerEventHandler({
      onError: ({ code }) => listeners.onError(code),
      onUserJoined: () => listeners.onConnected(),
      onUserOffline: (_, __, reason) => listeners.onDisconnected(reason === 'userOfflineDropped'),
      onUserMuteVideo: (_, uid, isMuted) =>
        uid === this.#peerUid && listeners.onRemoteCameraChanged(!isMuted),
      onDeviceFailed: (_, { kind }) =>
        listeners.onDeviceFailed(kind === 'cameraUnavailable' ? 'camera' : 'microphone'),
    })
  }

  /** The devices go off at once. */
  leave(): void {
    this.#hasLeft = true
    this.#engine?.release().catch((error) => logger.error('声网通话挂断失败', { error }))
  }

  enableMicrophone(isEnabled: boolean): void {
    void this.#engine?.muteLocalAudioStream(!isEnabled)
  }

  enableCamera(isEnabled: boolean): void {
    const engine = this.#engine
    void engine?.muteLocalVideoStream(!isEnabled)
    if (isEnabled)
      engine?.startPreview().catch(() => !this.#hasLeft && this.listeners.onDeviceFailed('camera'))
    else void engine?.stopPreview()
  }

  /** The phone's other camera takes over. */
  turnCamera(facing: CameraFacing): void {
    void this.#engine?.setCamera(facing)
  }

  /** Fails when the sound can't be sent to the chosen output. */
  async enableSpeaker(isEnabled: boolean): Promise<void> {
    if (!this.#engine) throw new RtcError('released')
    await this.#engine.setEnableSpeakerphone(isEnabled)
  }

  /** Shows the picture of the local user or the other one until released. */
  showVideo(isSelf: boolean, element: HTMLVideoElement): () => void {
    return this.#engine?.showVideo(isSelf ? 0 : this.#peerUid, element) ?? (() => {})
  }
}
