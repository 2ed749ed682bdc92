import { record } from '../../../lib_base/util/record'

export type LiveRoomRtcEventKind =
  | 'sdkError'
  | 'kicked'
  | 'remoteUserJoined'
  | 'remoteUserOffline'
  | 'remoteFirstFrame'
  | 'networkStats'
  | 'liveMixMemberAudioVolume'
  | 'tokenWillExpire'
  | 'tokenRequested'
  /** The user has a seat, and is muted because the microphone can't be opened. */
  | 'microphoneFailed'

interface LiveRoomRtcEventFields {
  readonly kind: LiveRoomRtcEventKind
  readonly atMillis: number
  /** The channel that it happened in. */
  readonly rtcRoomId: string
  /** Whom it is about; empty when nobody. */
  readonly rtcUserId: string
  /** An error's code or a network quality. */
  readonly code: number
  readonly message: string
  /** From 0 to 255. */
  readonly volume: number
  /** From 0 to 1. */
  readonly packageLostRate: number
}

/** What happened in the audio channel of a voice room. */
export class LiveRoomRtcEvent extends record<LiveRoomRtcEventFields>() {
  constructor(
    fields: Pick<LiveRoomRtcEventFields, 'kind' | 'atMillis' | 'rtcRoomId'> & Partial<LiveRoomRtcEventFields>,
  ) {
    super({ rtcUserId: '', code: 0, message: '', volume: 0, packageLostRate: 0, ...fields })
  }

  get displayMessage(): string {
    const message = this.message.trim()
    if (message !== '') return message
    switch (this.kind) {
      case 'kicked':
        return '你已离开语音房音频频道'
      case 'sdkError':
        return this.code === 0 ? '语音房音频服务异常' : `语音房音频服务异常(code=${this.code})`
      case 'tokenWillExpire':
      case 'tokenRequested':
        return '语音房音频鉴权需要刷新'
      case 'microphoneFailed':
        return '麦克风打开失败，已为你闭麦'
      default:
        return ''
    }
  }
}
