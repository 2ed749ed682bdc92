import { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import { logger } from '../../../lib_base/log/x_log'
import type { Route } from '../../../lib_base/routers/route'
import type { ProfileVoiceDraft } from '../../../model/auth/profile_voice_draft'
import type { FileStore } from '../../../platform/files/file_store'
import { DefaultProfileVoiceMediaService } from '../../../service/media/voice/default_profile_voice_media_service'
import type { ProfileVoiceMediaService } from '../../../service/media/voice/profile_voice_media_service'
import { showProfileEditVoiceSheet } from '../../../service/media/voice/profile_voice_sheet'
import { deleteRecording } from './voice_recording'

export interface VoiceIntroductionParts {
  readonly createMedia?: () => ProfileVoiceMediaService
  readonly files?: Pick<FileStore, 'delete'>
  /** For a form that is continued later: closing leaves it the file of the last recording. */
  readonly keepsRecording?: boolean
}

/**
 * The voice clip of a form. The files of its recordings are its own: each goes when another clip takes its place, and
 * the last one when this closes.
 *
 *   readonly voice = this.own(new VoiceIntroduction())
 *   this.voice.draft = ProfileVoiceDraft.remote(url)
 *   <button onClick={() => logic.voice.edit(route)}>
 */
export class VoiceIntroduction extends Lifetime {
  @reactive accessor draft: ProfileVoiceDraft | undefined
  readonly #createMedia: () => ProfileVoiceMediaService
  readonly #files: VoiceIntroductionParts['files']
  readonly #keepsRecording: boolean
  #media: ProfileVoiceMediaService | undefined

  constructor({
    createMedia = () => new DefaultProfileVoiceMediaService(),
    files,
    keepsRecording = false,
  }: VoiceIntroductionParts = {}) {
    super()
    this.#createMedia = createMedia
    this.#files = files
    this.#keepsRecording = keepsRecording
  }

  /** Records and plays; made when it is first needed. */
  get media(): ProfileVoiceMediaService {
    this.#media ??= this.#open()
    return this.#media
  }

  /** Shows the sheet on which the clip is recorded, heard and deleted. */
  readonly edit = async (page: Route): Promise<void> => {
    const { draft, media } = this
    const result = await showProfileEditVoiceSheet(page, { draft, media })
    if (result?.confirmed) this.apply(result.draft)
  }

  apply(draft: ProfileVoiceDraft | undefined): void {
    const before = this.draft
    this.draft = draft?.hasValue ? draft : undefined
    if (before && before.localPath !== this.draft?.localPath) this.#delete(before)
    // The clip was confirmed just when the page closed: nobody needs it any more.
    if (!this.isAlive) this.#delete(this.draft)
  }

  /** The clip with its length, measured when nobody knows that yet. Fails with a text for the user. */
  async measure(): Promise<ProfileVoiceDraft | undefined> {
    const { draft } = this
    if (!draft || draft.durationSeconds >= 1) return draft
    const durationMs = (await this.media.probeDuration(draft.playbackSource)) ?? 0
    if (durationMs < 1) throw new Error('无法识别语音介绍时长，请重新录制')
    const measured = draft.copyWith({ durationMs })
    if (this.draft === draft) this.draft = measured
    return measured
  }

  override close(): void {
    if (!this.isAlive) return
    if (!this.#keepsRecording) this.#delete(this.draft)
    super.close()
  }

  #delete(draft: ProfileVoiceDraft | undefined): void {
    if (draft) void deleteRecording(draft.localPath, this.#files)
  }

  #open(): ProfileVoiceMediaService {
    const media = this.#createMedia()
    this.own(() => {
      media.dispose().catch((error) => logger.warning(`语音介绍释放失败: error=${error}`))
    })
    return media
  }
}
