import { Lifetime } from '../../lib_base/controller/lifetime'
import { reactive } from '../../lib_base/controller/reactive'
import { UserAction } from '../../lib_base/controller/user_action'
import { logger } from '../../lib_base/log/x_log'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { CallMediaMode } from '../../model/call/call_mini_overlay_data'
import type { CallSessionInfo } from '../../model/call/call_session_info'
import type {
  AgoraCallSdkGateway,
  CallDevice,
  CallRtcListeners,
} from '../../service/call/agora_call_sdk_gateway'

export type CallRtc = Pick<AgoraCallSdkGateway, keyof AgoraCallSdkGateway>
export type CreateCallRtc = (listeners: CallRtcListeners) => CallRtc

/** What a call hears and shows: its channel, and the switches that people have for it. */
export class CallMedia extends Lifetime {
  @reactive accessor isMicrophoneEnabled = true
  @reactive accessor isSpeakerEnabled = false
  @reactive accessor isCameraEnabled: boolean
  @reactive accessor isFrontCamera = true
  @reactive accessor isRemoteCameraEnabled: boolean
  /** The other one fills the page, and the user's own picture is the small one. */
  @reactive accessor isPeerOnPrimaryStage = true
  readonly #isVideo: boolean
  readonly #rtc: CallRtc
  readonly #speaker = new UserAction(this, { fallback: '扬声器切换失败', afterClose: 'keepQuiet' })

  constructor(
    mediaMode: CallMediaMode,
    createRtc: CreateCallRtc,
    listeners: Pick<CallRtcListeners, 'onConnected' | 'onDisconnected' | 'onError'>,
  ) {
    super()
    this.#isVideo = mediaMode === 'video'
    this.isCameraEnabled = this.#isVideo
    this.isRemoteCameraEnabled = this.#isVideo
    this.#rtc = createRtc({
      ...listeners,
      onRemoteCameraChanged: (isOn) => {
        this.isRemoteCameraEnabled = isOn
      },
      onDeviceFailed: (device) => this.#giveUp(device),
    })
    this.own(() => this.#rtc.leave())
  }

  async join(info: CallSessionInfo): Promise<void> {
    await this.#rtc.joinCall(info)
    try {
      await this.#rtc.enableSpeaker(this.#isVideo)
      this.isSpeakerEnabled = this.#isVideo
    } catch (error) {
      // Without an earpiece the sound stays on the loudspeaker.
      this.isSpeakerEnabled = true
      const about = `callId=${info.callId} channel=${info.channelId} speakerOn=${this.#isVideo}`
      logger.warning(`声网通话初始音频路由配置失败，继续等待通话建立: ${about} error=${error}`)
    }
  }

  toggleMicrophone = (): void => {
    this.isMicrophoneEnabled = !this.isMicrophoneEnabled
    this.#rtc.enableMicrophone(this.isMicrophoneEnabled)
  }

  toggleCamera = (): void => {
    this.isCameraEnabled = !this.isCameraEnabled
    this.#rtc.enableCamera(this.isCameraEnabled)
  }

  turnCamera = (): void => {
    this.isFrontCamera = !this.isFrontCamera
    this.#rtc.turnCamera(this.isFrontCamera ? 'user' : 'environment')
  }

  toggleSpeaker = (): Promise<void> =>
    this.#speaker.run(async () => {
      const isEnabled = !this.isSpeakerEnabled
      await this.#rtc.enableSpeaker(isEnabled)
      this.isSpeakerEnabled = isEnabled
    })

  swapVideoUsers = (): void => {
    this.isPeerOnPrimaryStage = !this.isPeerOnPrimaryStage
  }

  showVideo(isSelf: boolean, element: HTMLVideoElement): () => void {
    return this.#rtc.showVideo(isSelf, element)
  }

  /** The call goes on without the device. */
  #giveUp(device: CallDevice): void {
    if (device === 'microphone') {
      if (!this.isMicrophoneEnabled) return
      this.toggleMicrophone()
      AppToast.show('麦克风切换失败')
    } else if (this.isCameraEnabled) {
      this.toggleCamera()
      AppToast.show('摄像头切换失败')
    }
  }
}
