import { record } from '../../lib_base/util/record'
import { nextMicros } from '../../platform/clock/clock'

interface ImageFields {
  /** Tells the tiles on the screen apart. */
  readonly id: string
  /** The address of a stored picture; '' for a new one. */
  readonly remoteUrl: string
  /** The file of a new picture; '' for a stored one. */
  readonly localPath: string
  readonly mimeType: string
}

/** A picture of a form: a stored one, or one that waits to be uploaded. */
export class ProfileEditableImage extends record<ImageFields>() {
  static remote(url: string): ProfileEditableImage {
    const remoteUrl = url.trim()
    return new ProfileEditableImage({
      id: `remote:${remoteUrl}`,
      remoteUrl,
      localPath: '',
      mimeType: 'image/jpeg',
    })
  }

  static local(path: string, mimeType: string): ProfileEditableImage {
    const localPath = path.trim()
    const id = `local:${localPath}:${nextMicros()}`
    return new ProfileEditableImage({ id, remoteUrl: '', localPath, mimeType })
  }

  /** Equal for the same picture, however often it was picked. */
  get signature(): string {
    return this.hasLocalFile ? `local:${this.localPath}` : `remote:${this.remoteUrl}`
  }

  get hasLocalFile(): boolean {
    return this.localPath !== ''
  }

  get hasRemoteUrl(): boolean {
    return this.remoteUrl !== ''
  }

  get isUsable(): boolean {
    return this.hasLocalFile || this.hasRemoteUrl
  }
}
