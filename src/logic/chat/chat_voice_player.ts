import { Lifetime } from '../../lib_base/controller/lifetime'
import { logger } from '../../lib_base/log/x_log'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { ImChatMessageVm } from '../../model/im/im_view_models'
import type { ProfileVoiceMediaService } from '../../service/media/voice/profile_voice_media_service'
import { VoiceClipPlayer, type VoiceClipPlayerParts } from '../common/voice/voice_clip_player'
import type { ChatScope, ChatVoicePlayback } from './chat_detail'

/** Plays a chat's voice messages, one at a time. */
export class ChatVoicePlayer extends Lifetime implements ChatVoicePlayback {
  readonly #clips: VoiceClipPlayer

  constructor(
    private readonly chat: Pick<ChatScope, 'targetUserId'>,
    parts?: VoiceClipPlayerParts,
  ) {
    super()
    this.#clips = this.own(
      new VoiceClipPlayer({ name: '聊天语音', failure: '语音播放失败，请稍后重试' }, parts),
    )
  }

  get media(): ProfileVoiceMediaService {
    return this.#clips.media
  }

  isPlaying(stableKey: string): boolean {
    return stableKey !== '' && stableKey === this.#clips.playing
  }

  async toggle(row: ImChatMessageVm): Promise<void> {
    if (row.messageType !== 'voice') return
    const { stableKey: key, voiceDurationSeconds: seconds } = row
    const about = `targetUserId=${this.chat.targetUserId} localId=${key}`
    const address = row.mediaUrl.trim()
    const source = row.localPath.trim().replace(/^file:\/\//, '') || address
    if (source === '') {
      logger.warning(`聊天语音播放已拦截: ${about} 原因=source 为空`)
      AppToast.show('语音暂不可播放')
      return
    }
    logger.info(`聊天语音播放${this.isPlaying(key) ? '停止' : '开始'}: ${about}`)
    await this.#clips.toggle({ key, source, spareSource: address || source, seconds })
  }

  stop = (): Promise<void> => this.#clips.stop()
}
