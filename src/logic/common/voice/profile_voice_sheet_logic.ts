import { BaseLogic } from '../../../lib_base/controller/base_logic'
import { reactive } from '../../../lib_base/controller/reactive'
import { registry } from '../../../lib_base/controller/registry'
import type { Route } from '../../../lib_base/routers/route'
import { Attempts } from '../../../lib_base/util/attempts'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { shareSound } from '../../../manager/media/media_session_coordinator'
import { ProfileVoiceDraft } from '../../../model/auth/profile_voice_draft'
import type { ProfileVoiceRecordResult } from '../../../service/media/voice/profile_voice_media_service'
import type {
  ProfileVoiceSheetArgs,
  ProfileVoiceSheetResult,
} from '../../../service/media/voice/profile_voice_sheet'
import { AppPermissionService } from '../../../service/permission/app_permission_service'
import { deleteRecording, VoiceRecording, type VoiceRecordingParts } from './voice_recording'

const lengthRule = '语音介绍时长需为7-15秒'

/** The sheet on which the user records a voice clip. It never deletes the file that it was handed. */
export class ProfileVoiceSheetLogic extends BaseLogic {
  @reactive accessor draft: ProfileVoiceDraft | undefined
  @reactive accessor isPlaying = false
  @reactive accessor isProbing = false
  readonly recording: VoiceRecording
  readonly #route: Route
  readonly #args: ProfileVoiceSheetArgs
  readonly #files: VoiceRecordingParts['files']
  readonly #playbacks = new Attempts(this)
  readonly #beginSound: () => void
  #isFingerDown = false
  #isConfirmed = false
  #cancelTimer = () => {}

  constructor(route: Route, parts: Partial<Omit<VoiceRecordingParts, 'media'>> = {}) {
    super({ viewState: 'idle', clock: parts.clock })
    this.#route = route
    this.#args = route.args as ProfileVoiceSheetArgs
    this.#files = parts.files
    if (this.#args.draft?.hasValue) this.draft = this.#args.draft
    const permissions = parts.permissions ?? registry.find(AppPermissionService)
    this.recording = this.own(
      new VoiceRecording(
        { route, ...parts, permissions, media: this.#args.media },
        {
          name: '语音介绍',
          scenario: 'profileVoiceRecord',
          longestMs: 15_000,
          startFailure: '开始录音失败，请重新长按录制',
          stopFailure: '结束录音失败，本次录音未保存，请重新长按录制',
          onRecorded: (recorded, isFull) => this.#keep(recorded, isFull),
        },
      ),
    )
    this.#beginSound = shareSound(this, () => this.#stopPlayback())
  }

  protected override async onInit(): Promise<void> {
    const { draft } = this
    if (!draft || draft.durationSeconds >= 1) return
    this.isProbing = true
    try {
      const durationMs = (await this.#args.media.probeDuration(draft.playbackSource)) ?? 0
      if (durationMs >= 1 && this.draft?.signature === draft.signature) {
        this.draft = draft.copyWith({ durationMs })
      }
    } finally {
      this.isProbing = false
    }
  }

  /** From the first touch on, also while the system still asks for the microphone, until the clip is there. */
  get isRecording(): boolean {
    return this.recording.phase !== 'idle'
  }

  get displaySeconds(): number {
    return this.isRecording ? Math.trunc(this.recording.elapsedMs / 1000) : (this.draft?.durationSeconds ?? 0)
  }

  get canConfirm(): boolean {
    if (this.isRecording) return false
    return this.draft ? this.draft.hasAllowedLength : this.#isDeleted
  }

  get description(): string {
    if (this.isRecording) return `松开结束录制，${lengthRule}`
    if (!this.draft)
      return this.#isDeleted ? '语音介绍已删除，点击确定后保存' : '长按开始录音，时长需为7-15秒'
    if (this.isProbing) return '正在识别语音时长，请稍候'
    return this.canConfirm ? '点击播放试听，也可以删除后重新录制' : `${lengthRule}，请删除后重新录制`
  }

  readonly hold = async (): Promise<void> => {
    if (this.draft || this.isRecording) return
    this.#isFingerDown = true
    await this.recording.start()
    // The finger may have been lifted while the system asked, or while the microphone was switched on.
    if (!this.#isFingerDown) await this.recording.finish()
  }

  readonly letGo = (): void => {
    this.#isFingerDown = false
    void this.recording.finish()
  }

  readonly togglePlayback = async (): Promise<void> => {
    const { draft } = this
    if (!draft || this.isRecording) return
    if (this.isPlaying) return this.#stopPlayback()
    this.#beginSound()
    const playback = this.#playbacks.begin()
    this.isPlaying = true
    // A player may never say that it has come to the end.
    if (draft.durationMs >= 1) this.#cancelTimer = this.after(draft.durationMs, () => this.#rest())
    try {
      await this.#args.media.play(draft.playbackSource)
    } finally {
      if (playback.isCurrent) this.#rest()
    }
  }

  readonly remove = async (): Promise<void> => {
    const { draft } = this
    this.draft = undefined
    await this.#stopPlayback()
    await this.#deleteOwn(draft)
    if (this.isAlive) AppToast.show('语音介绍已删除')
  }

  readonly confirm = (): void => {
    if (!this.canConfirm) return
    this.#isConfirmed = true
    this.#close({ confirmed: true, draft: this.draft })
  }

  readonly cancel = (): void => this.#close({ confirmed: false })

  protected override onClose(): void {
    void this.#stopPlayback()
    if (!this.#isConfirmed) void this.#deleteOwn(this.draft)
  }

  get #isDeleted(): boolean {
    return !this.isRecording && !this.draft && this.#args.draft?.hasValue === true
  }

  #keep({ path, durationMs }: ProfileVoiceRecordResult, isFull: boolean): void {
    this.#isFingerDown = false
    this.draft = ProfileVoiceDraft.local(path, durationMs)
    if (isFull) AppToast.show('已达到15秒上限，录制已自动结束')
    if (!this.draft.hasAllowedLength) AppToast.show(lengthRule)
  }

  async #stopPlayback(): Promise<void> {
    this.#playbacks.cancel()
    this.#rest()
    await this.#args.media.stopPlayback()
  }

  #rest(): void {
    this.#cancelTimer()
    this.isPlaying = false
  }

  async #deleteOwn(draft: ProfileVoiceDraft | undefined): Promise<void> {
    if (!draft || draft.localPath === this.#args.draft?.localPath) return
    await deleteRecording(draft.localPath, this.#files)
  }

  #close(result: ProfileVoiceSheetResult): void {
    this.#route.close(result)
  }
}
