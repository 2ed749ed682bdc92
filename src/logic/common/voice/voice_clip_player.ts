import { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import { logger } from '../../../lib_base/log/x_log'
import { loggableAddress } from '../../../lib_base/util/address'
import { Attempts } from '../../../lib_base/util/attempts'
import { toastError } from '../../../lib_base/widgets/basic/toast_error'
import { shareSound } from '../../../manager/media/media_session_coordinator'
import type { Clock } from '../../../platform/clock/clock'
import { DefaultProfileVoiceMediaService } from '../../../service/media/voice/default_profile_voice_media_service'
import type { ProfileVoiceMediaService } from '../../../service/media/voice/profile_voice_media_service'

export interface VoiceClip {
  /** What it is known by among the others. */
  readonly key: string
  /** A file's path or an address. */
  readonly source: string
  /** Where else it may be, when the first has made room for others. */
  readonly spareSource?: string
  /** 0 when nobody knows. */
  readonly seconds?: number
}

export interface VoiceClipPlayerParts {
  readonly clock?: Clock
  readonly createMedia?: () => ProfileVoiceMediaService
}

interface Words {
  /** How the log calls the clips. */
  readonly name: string
  /** What the user reads when one can't be played, and the error has no words of its own. */
  readonly failure: string
}

/** Plays the voice clips of a page, one at a time. */
export class VoiceClipPlayer extends Lifetime {
  /** The key of the clip that plays; '' for none. */
  @reactive accessor playing = ''
  readonly #words: Words
  readonly #playbacks = new Attempts(this)
  readonly #createMedia: () => ProfileVoiceMediaService
  readonly #beginSound: () => void
  #media: ProfileVoiceMediaService | undefined
  #cancelTimer = () => {}

  constructor(
    words: Words,
    { clock, createMedia = () => new DefaultProfileVoiceMediaService() }: VoiceClipPlayerParts = {},
  ) {
    super(clock)
    this.#words = words
    this.#createMedia = createMedia
    this.#beginSound = shareSound(this, () => this.stop())
  }

  /** The player, which records as well, so that nothing plays into what is recorded. */
  get media(): ProfileVoiceMediaService {
    this.#media ??= this.#open()
    return this.#media
  }

  /** Plays a clip from its start, or stops it. Done when it has ended. */
  toggle(clip: VoiceClip): Promise<void> {
    return clip.key === this.playing ? this.stop() : this.#play(clip)
  }

  async stop(): Promise<void> {
    this.#playbacks.cancel()
    this.#rest()
    await this.#media?.stopPlayback()
  }

  /** The player stops by itself what it played before. */
  async #play({ key, source, spareSource = source, seconds = 0 }: VoiceClip): Promise<void> {
    const { name, failure } = this.#words
    this.#beginSound()
    const playback = this.#playbacks.begin()
    this.#rest()
    this.playing = key
    // A player may never say that it has come to the end.
    if (seconds > 0) this.#cancelTimer = this.after(seconds * 1000, () => this.#rest())
    try {
      await this.media.play(source).catch((error) => {
        if (!playback.isCurrent || spareSource === source) throw error
        return this.media.play(spareSource)
      })
      if (playback.isCurrent) this.#rest()
    } catch (error) {
      if (!playback.isCurrent) return
      logger.error(`${name}播放失败: source=${loggableAddress(source)} session=${playback.number}`, { error })
      this.#rest()
      toastError(error, failure)
    }
  }

  #rest(): void {
    this.#cancelTimer()
    this.playing = ''
  }

  #open(): ProfileVoiceMediaService {
    const media = this.#createMedia()
    this.own(() => {
      media.dispose().catch((error) => logger.warning(`${this.#words.name}播放器释放失败: error=${error}`))
    })
    return media
  }
}
