import { extensionOf } from '../../lib_base/util/file_name'
import { record } from '../../lib_base/util/record'

interface VoiceFields {
  /** The stored clip; '' for a new recording. */
  readonly remoteUrl: string
  /** A new recording; '' for the stored clip. */
  readonly localPath: string
  readonly mimeType: string
  /** 0 until it is measured. */
  readonly durationMs: number
}

/** The type of a recording, by its file's name: not every browser can make an M4A. */
export const voiceMimeType = (path: string): string =>
  ['ogg', 'webm'].includes(extensionOf(path)) ? `audio/${extensionOf(path)}` : 'audio/mp4'

/** A voice introduction that is being edited: the stored one, or a new recording. */
export class ProfileVoiceDraft extends record<VoiceFields>() {
  static remote(url: string, { durationMs = 0 } = {}): ProfileVoiceDraft {
    return new ProfileVoiceDraft({ remoteUrl: url.trim(), localPath: '', mimeType: 'audio/mp4', durationMs })
  }

  static local(path: string, durationMs: number): ProfileVoiceDraft {
    const localPath = path.trim()
    return new ProfileVoiceDraft({ remoteUrl: '', localPath, mimeType: voiceMimeType(localPath), durationMs })
  }

  /** Equal for what sounds the same. */
  get signature(): string {
    return this.hasLocalFile
      ? `local:${this.localPath}:${Math.trunc(this.durationMs)}`
      : `remote:${this.remoteUrl}`
  }

  get hasValue(): boolean {
    return this.playbackSource !== ''
  }

  get hasLocalFile(): boolean {
    return this.localPath !== ''
  }

  /** Whole seconds; what was measured at all has at least one. */
  get durationSeconds(): number {
    return Math.max(Math.trunc(this.durationMs / 1000), this.durationMs >= 1 ? 1 : 0)
  }

  get playbackSource(): string {
    return this.localPath || this.remoteUrl
  }

  /** What the back end takes. */
  get hasAllowedLength(): boolean {
    return this.durationSeconds >= 7 && this.durationSeconds <= 15
  }
}
