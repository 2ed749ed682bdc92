import { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import { logger } from '../../../lib_base/log/x_log'
import type { Route } from '../../../lib_base/routers/route'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { shareSound } from '../../../manager/media/media_session_coordinator'
import type { Clock } from '../../../platform/clock/clock'
import { fileStore } from '../../../platform/files/browser_file_store'
import type { FileStore } from '../../../platform/files/file_store'
import { type AppLifeCycle, browserLifeCycle } from '../../../platform/host/app_life_cycle'
import type {
  ProfileVoiceMediaService,
  ProfileVoiceRecordResult,
} from '../../../service/media/voice/profile_voice_media_service'
import type {
  AppPermissionScenario,
  AppPermissionService,
} from '../../../service/permission/app_permission_service'

const tickMs = 250
/** How long after its answer the system's question for the microphone may still hide the app. */
const questionGoesMs = 500

export interface VoiceRecordingParts {
  readonly media: ProfileVoiceMediaService
  readonly permissions: Pick<AppPermissionService, 'request'>
  /** Where the user sees that the microphone is on. */
  readonly route?: Pick<Route, 'isVisible'>
  readonly files?: Pick<FileStore, 'delete'>
  readonly lifeCycle?: Pick<AppLifeCycle, 'onChange'>
  readonly clock?: Clock
}

export interface VoiceRecordingRules {
  /** For the log. */
  readonly name: string
  readonly scenario: AppPermissionScenario
  readonly longestMs: number
  readonly startFailure: string
  readonly stopFailure: string
  /** The microphone is allowed, and about to be switched on. */
  readonly onStart?: () => Promise<void>
  /** The file is the listener's from now on. */
  readonly onRecorded: (recorded: ProfileVoiceRecordResult, isFull: boolean) => unknown
}

/**
 * Records one clip after the other, each up to a limit. It ends when nobody sees any more that the microphone is on,
 * and when a call begins. What isn't finished by the time this closes leaves no file behind.
 */
export class VoiceRecording extends Lifetime {
  @reactive accessor phase: 'idle' | 'starting' | 'recording' | 'stopping' = 'idle'
  @reactive accessor elapsedMs = 0
  readonly #parts: VoiceRecordingParts
  readonly #rules: VoiceRecordingRules
  readonly #beginSound: () => void
  #stopTicking = () => {}
  #isHidden = false

  constructor(parts: VoiceRecordingParts, rules: VoiceRecordingRules) {
    super(parts.clock)
    this.#parts = parts
    this.#rules = rules
    const { lifeCycle = browserLifeCycle, route } = parts
    this.own(
      lifeCycle.onChange((state) => {
        this.#isHidden = state === 'hidden'
        if (this.#isHidden) void this.finish()
      }),
    )
    // What was said before a call is kept, and nothing of the call.
    this.#beginSound = shareSound(this, () => this.finish())
    this.effect(() => {
      if (route?.isVisible === false && this.phase === 'recording') void this.finish()
    })
  }

  async start(): Promise<void> {
    if (!this.isAlive || this.phase !== 'idle') return
    const { media, permissions } = this.#parts
    const { longestMs, onStart, scenario, startFailure } = this.#rules
    this.elapsedMs = 0
    this.phase = 'starting'
    try {
      if ((await permissions.request(scenario)) !== 'granted' || !this.isAlive) return
      await onStart?.()
      if (!this.isAlive) return
      this.#beginSound()
      await media.startRecording()
      // The recorder may have found nothing to cancel when this closed.
      if (!this.isAlive) return this.#cancel()
      const startedAt = this.clock.elapsed()
      this.#stopTicking = this.every(tickMs, () => {
        this.elapsedMs = Math.min(longestMs, this.clock.elapsed() - startedAt)
        if (this.elapsedMs === longestMs) void this.#finish(true)
      })
      // Where a call has covered the page meanwhile, this ends it at once.
      this.phase = 'recording'
      if (this.#isHidden) this.after(questionGoesMs, () => this.#isHidden && void this.finish())
    } catch (error) {
      this.#fail(startFailure, error)
    } finally {
      if (this.phase === 'starting') this.phase = 'idle'
    }
  }

  /** Ends the recording, if there is one. */
  async finish(): Promise<void> {
    if (this.isAlive && this.phase === 'recording') await this.#finish(false)
  }

  override close(): void {
    if (!this.isAlive) return
    if (this.phase === 'starting' || this.phase === 'recording') this.#cancel()
    super.close()
  }

  async #finish(isFull: boolean): Promise<void> {
    this.phase = 'stopping'
    this.#stopTicking()
    try {
      const recorded = await this.#parts.media.stopRecording()
      if (this.isAlive) await this.#rules.onRecorded(recorded, isFull)
      else await deleteRecording(recorded.path, this.#parts.files)
    } catch (error) {
      this.#fail(this.#rules.stopFailure, error)
    } finally {
      this.phase = 'idle'
    }
  }

  #fail(text: string, error: unknown): void {
    logger.error(`${this.#rules.name}录制失败: ${text}`, { error })
    if (this.isAlive) AppToast.show(text)
    this.#cancel()
  }

  #cancel(): void {
    this.#parts.media
      .cancelRecording()
      .catch((error) => logger.warning(`${this.#rules.name}取消录制失败: error=${error}`))
  }
}

/** What can't be deleted goes with the other temporary files. */
export async function deleteRecording(
  path: string,
  files: Pick<FileStore, 'delete'> = fileStore,
): Promise<void> {
  if (path.trim() === '') return
  await files
    .delete(path.trim())
    .catch((error) => logger.warning(`临时语音删除失败: path=${path} error=${error}`))
}
