import { Lifetime } from '../../lib_base/controller/lifetime'
import { reactive } from '../../lib_base/controller/reactive'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { ProfileVoiceRecordResult } from '../../service/media/voice/profile_voice_media_service'
import { deleteRecording, VoiceRecording, type VoiceRecordingParts } from '../common/voice/voice_recording'

const shortestMs = 800
const longestMs = 60_000

/** Records one voice message. Whatever isn't taken by the time this closes leaves no file behind. */
export class ChatVoiceRecording extends Lifetime {
  @reactive accessor draft: ProfileVoiceRecordResult | undefined
  readonly #parts: VoiceRecordingParts
  readonly #recording: VoiceRecording

  constructor(parts: VoiceRecordingParts) {
    super(parts.clock)
    this.#parts = parts
    this.#recording = this.own(
      new VoiceRecording(parts, {
        name: '聊天语音',
        scenario: 'chatVoiceRecord',
        longestMs,
        startFailure: '开始录音失败，请稍后重试',
        stopFailure: '结束录音失败，请重新录制',
        onStart: () => this.#discardDraft(),
        onRecorded: (recorded) => this.#keep(recorded),
      }),
    )
  }

  get isRecording(): boolean {
    return ['recording', 'stopping'].includes(this.#recording.phase)
  }
  get isBusy(): boolean {
    return ['starting', 'stopping'].includes(this.#recording.phase)
  }
  /** The length of what is being recorded, or was recorded last. */
  get durationMs(): number {
    return this.isRecording ? this.#recording.elapsedMs : (this.draft?.durationMs ?? 0)
  }

  async toggle(): Promise<void> {
    if (this.#recording.phase === 'idle') await this.#recording.start()
    else await this.#recording.finish()
  }

  /** The recording, whose file is the caller's from now on. With a reason why it can't be sent it stays here. */
  take(unavailableReason = ''): ProfileVoiceRecordResult | undefined {
    if (unavailableReason !== '') {
      AppToast.show(unavailableReason)
      return undefined
    }
    const { draft } = this
    this.draft = undefined
    return draft
  }

  override close(): void {
    if (!this.isAlive) return
    void this.#discardDraft()
    super.close()
  }

  async #keep(recorded: ProfileVoiceRecordResult): Promise<void> {
    if (recorded.durationMs >= shortestMs) {
      this.draft = recorded
      return
    }
    AppToast.show('语音消息过短，请重新录制')
    await deleteRecording(recorded.path, this.#parts.files)
  }

  async #discardDraft(): Promise<void> {
    const draft = this.take()
    if (draft) await deleteRecording(draft.path, this.#parts.files)
  }
}
