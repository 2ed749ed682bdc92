import { normalizeAspectRatio } from '../../../lib_base/util/aspect_ratio'
import { record } from '../../../lib_base/util/record'
import { postAspectRatios } from '../../../model/dynamic/dynamic_post'

export interface SelectedDynamicImage {
  readonly localPath: string
  readonly mimeType: string
}

/** A video on this device, with a picture of its first frame that belongs to whoever has the record. */
export class SelectedDynamicVideo extends record<{
  readonly localPath: string
  readonly mimeType: string
  readonly coverLocalPath: string
  readonly width?: number
  readonly height?: number
  /** Width over height. */
  readonly aspectRatio: number
  readonly durationSeconds?: number
}>() {
  get fileName(): string {
    return this.localPath.split(/[\\/]/).at(-1)?.trim() || '已选择视频'
  }

  get safeAspectRatio(): number {
    return normalizeAspectRatio(this.aspectRatio, postAspectRatios)
  }

  /** "1:15", or nothing when it isn't known. */
  get durationText(): string {
    const seconds = this.durationSeconds ?? 0
    return seconds > 0 ? `${Math.trunc(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}` : ''
  }
}
