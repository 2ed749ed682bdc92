import { Lifetime } from '../../lib_base/controller/lifetime'
import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { giveWayToCalls } from '../../manager/media/media_session_coordinator'
import type { Clock } from '../../platform/clock/clock'
import { fileStore } from '../../platform/files/browser_file_store'
import type { FileStore } from '../../platform/files/file_store'
import { type AppLifeCycle, browserLifeCycle } from '../../platform/host/app_life_cycle'
import type {
  ProfileVoiceMediaService,
  ProfileVoiceRecordResult,
} from '../../service/media/voice/profile_voice_media_service'
import type { AppPermissionService } from '../../service/permission/app_permission_service'

const shortestMs = 800
const longestMs = 60_000
const tickMs = 250

export interface ChatVoiceRecordingParts {
  readonly media: ProfileVoiceMediaService
  readonly permissions: Pick<AppPermissionService, 'request'>
  readonly files?: Pick<FileStore, 'delete'>
  readonly lifeCycle?: Pick<AppLifeCycle, 'onChange'>
  readonly clock?: Clock
}

/** Records one voice message. Whatever isn't taken by the time this closes leaves no file behind. */
export class ChatVoiceRecording extends Lifetime {
  @reactive accessor phase: 'idle' | 'starting' | 'recording' | 'stopping' = 'idle'
  @reactive accessor draft: ProfileVoiceRecordResult | undefined
  @reactive private accessor elapsedMs = 0
  readonly #parts: ChatVoiceRecordingParts
  readonly #files: Pick<FileStore, 'delete'>
  #stopTicking = () => {}

  constructor(parts: ChatVoiceRecordingParts) {
    super(parts.clock)
    this.#parts = parts
    this.#files = parts.files ?? fileStore
    const { lifeCycle = browserLifeCycle } = parts
    this.own(lifeCycle.onChange((state) => state === 'hidden' && void this.finish()))
    // What was said before a call is kept, and nothing of the call.
    giveWayToCalls(this, () => this.finish())
  }

  get isRecording(): boolean {
    return this.phase === 'recording' || this.phase === 'stopping'
  }
  get isBusy(): boolean {
    return this.phase === 'starting' || this.phase === 'stopping'
  }
  /** Of what is recorded now, or was. */
  get durationMs(): number {
    return this.isRecording ? this.elapsedMs : (this.draft?.durationMs ?? 0)
  }

  async toggle(): Promise<void> {
    if (this.phase === 'idle') await this.#start()
    else await this.finish()
  }

  /** Ends the recording, if there is one: the user has tapped, or nobody sees any more that the microphone is on. */
  async finish(): Promise<void> {
    if (this.isAlive && this.phase === 'recording') await this.#finish()
  }

  /** The recording, whose file is the caller's from now on. */
  take(): ProfileVoiceRecordResult | undefined {
    const { draft } = this
    this.draft = undefined
    return draft
  }

  override close(): void {
    if (!this.isAlive) return
    if (this.phase === 'starting' || this.phase === 'recording') this.#cancel()
    void this.#discardDraft()
    super.close()
  }

  async #start(): Promise<void> {
    const { media, permissions } = this.#parts
    this.phase = 'starting'
    try {
      if ((await permissions.request('chatVoiceRecord')) !== 'granted' || !this.isAlive) return
      await this.#discardDraft()
      if (!this.isAlive) return
      await media.startRecording()
      // The recorder may have found nothing to cancel when this closed.
      if (!this.isAlive) return this.#cancel()
      const startedAt = this.clock.elapsed()
      this.elapsedMs = 0
      this.phase = 'recording'
      this.#stopTicking = this.every(tickMs, () => {
        this.elapsedMs = Math.min(longestMs, this.clock.elapsed() - startedAt)
        if (this.elapsedMs === longestMs) void this.#finish()
      })
    } catch (error) {
      this.#fail('开始录音失败，请稍后重试', error)
    } finally {
      if (this.phase === 'starting') this.phase = 'idle'
    }
  }

  async #finish(): Promise<void> {
    this.phase = 'stopping'
    this.#stopTicking()
    try {
      const recorded = await this.#parts.media.stopRecording()
      if (this.isAlive && recorded.durationMs >= shortestMs) {
        this.draft = recorded
        return
      }
      await this.#delete(recorded)
      if (this.isAlive) AppToast.show('语音消息过短，请重新录制')
    } catch (error) {
      this.#fail('结束录音失败，请重新录制', error)
      this.#cancel()
    } finally {
      this.phase = 'idle'
    }
  }

  #fail(text: string, error: unknown): void {
    logger.error(`聊天语音录制失败: ${text}`, { error })
    if (this.isAlive) AppToast.show(text)
  }

  #cancel(): void {
    this.#parts.media
      .cancelRecording()
      .catch((error) => logger.warning(`聊天语音取消录制失败: error=${error}`))
  }

  async #discardDraft(): Promise<void> {
    const draft = this.take()
    if (draft) await this.#delete(draft)
  }

  /** What can't be deleted goes with the other temporary files. */
  async #delete({ path }: ProfileVoiceRecordResult): Promise<void> {
    if (path.trim() !== '') await this.#files.delete(path.trim()).catch(() => {})
  }
}
