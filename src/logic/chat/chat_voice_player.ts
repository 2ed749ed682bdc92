import { Lifetime } from '../../lib_base/controller/lifetime'
import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { errorToastText } from '../../lib_base/net/exception_handle'
import { loggableAddress } from '../../lib_base/util/address'
import { Attempts } from '../../lib_base/util/attempts'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { giveWayToCalls } from '../../manager/media/media_session_coordinator'
import type { ImChatMessageVm } from '../../model/im/im_view_models'
import type { Clock } from '../../platform/clock/clock'
import { DefaultProfileVoiceMediaService } from '../../service/media/voice/default_profile_voice_media_service'
import type { ProfileVoiceMediaService } from '../../service/media/voice/profile_voice_media_service'
import type { ChatScope, ChatVoicePlayback } from './chat_detail'

export interface ChatVoicePlayerOptions {
  readonly clock?: Clock
  readonly createMedia?: () => ProfileVoiceMediaService
}

/** Plays a chat's voice messages, one at a time. */
export class ChatVoicePlayer extends Lifetime implements ChatVoicePlayback {
  @reactive private accessor playingKey = ''
  readonly #playbacks = new Attempts(this)
  readonly #createMedia: () => ProfileVoiceMediaService
  #media: ProfileVoiceMediaService | undefined
  #cancelTimer = () => {}

  constructor(
    private readonly chat: Pick<ChatScope, 'targetUserId'>,
    { clock, createMedia = () => new DefaultProfileVoiceMediaService() }: ChatVoicePlayerOptions = {},
  ) {
    super(clock)
    this.#createMedia = createMedia
    giveWayToCalls(this, () => this.stop())
  }

  get media(): ProfileVoiceMediaService {
    this.#media ??= this.#open()
    return this.#media
  }

  isPlaying(stableKey: string): boolean {
    return stableKey !== '' && stableKey === this.playingKey
  }

  async toggle(row: ImChatMessageVm): Promise<void> {
    if (row.messageType !== 'voice') return
    const about = `${this.#about} localId=${row.stableKey}`
    const source = row.localPath.trim().replace(/^file:\/\//, '') || row.mediaUrl.trim()
    if (source === '') {
      logger.warning(`聊天语音播放已拦截: ${about} 原因=source 为空`)
      AppToast.show('语音暂不可播放')
    } else if (this.isPlaying(row.stableKey)) {
      logger.info(`聊天语音播放停止: ${about}`)
      await this.stop()
    } else {
      await this.#play(row, source, about)
    }
  }

  async stop(): Promise<void> {
    this.#playbacks.cancel()
    this.#rest()
    await this.#media?.stopPlayback()
  }

  /** The player stops by itself what it played before. */
  async #play(row: ImChatMessageVm, source: string, about: string): Promise<void> {
    const { stableKey, voiceDurationSeconds = 0 } = row
    const address = row.mediaUrl.trim()
    const playback = this.#playbacks.begin()
    this.#rest()
    this.playingKey = stableKey
    // A player may never say that it has come to the end.
    if (voiceDurationSeconds > 0)
      this.#cancelTimer = this.after(voiceDurationSeconds * 1000, () => this.#rest())
    logger.info(`聊天语音播放开始: ${about} duration=${voiceDurationSeconds}`)
    try {
      await this.media.play(source).catch((error) => {
        // Of an old message the file may have made room for others.
        if (!playback.isCurrent || ['', source].includes(address)) throw error
        return this.media.play(address)
      })
      if (playback.isCurrent) this.#rest()
    } catch (error) {
      if (!playback.isCurrent) return
      const session = playback.number
      logger.error(`聊天语音播放失败: ${this.#about} session=${session} source=${loggableAddress(source)}`, {
        error,
      })
      this.#rest()
      const text = errorToastText(error, '语音播放失败，请稍后重试')
      if (text) AppToast.show(text)
    }
  }

  #rest(): void {
    this.#cancelTimer()
    this.playingKey = ''
  }

  #open(): ProfileVoiceMediaService {
    const media = this.#createMedia()
    this.own(() => {
      media.dispose().catch((error) => logger.error('聊天语音播放器释放失败', { error }))
    })
    return media
  }

  get #about(): string {
    return `targetUserId=${this.chat.targetUserId}`
  }
}
