/*
 * Uploads a video and its cover one after the other, and returns both addresses with the cover's
 * dimensions. The cover is the caller's file if it can be read, otherwise a frame extracted from
 * the video, which is deleted again at the end. Measuring may fail without stopping the upload,
 * whereas a failed extraction or upload rejects the whole call.
 */
import { logger } from '../../lib_base/log/x_log'
import { fileStore } from '../../platform/files/browser_file_store'
import type { FileStore } from '../../platform/files/file_store'
import type { PictureSize } from '../../platform/image_edit/picture_edit'
import { sizeOfPicture } from '../../platform/image_edit/picture_size'
import { LocalVideoCoverExtractor } from '../media/video/local_video_preview_preprocessor'
import { AppUploadService } from './app_upload_service'

export interface DynamicVideoUpload {
  readonly videoPath: string
  readonly mimeType: string
  readonly duration?: number
  /** The video's first frame when left out or missing. */
  readonly coverPath?: string
  readonly coverWidth?: number
  readonly coverHeight?: number
  readonly aspectRatio?: number
}

export interface DynamicVideoUploadResult {
  readonly videoUrl: string
  readonly coverUrl: string
  readonly coverWidth?: number
  readonly coverHeight?: number
  /** Width over height. */
  readonly aspectRatio: number
  readonly duration?: number
}

interface Collaborators {
  readonly uploader?: Pick<AppUploadService, 'uploadLocalFile'>
  readonly covers?: Pick<LocalVideoCoverExtractor, 'extractFirstFrame'>
  readonly files?: FileStore
  readonly measure?: (picture: Blob) => Promise<PictureSize>
}

/** Uploads the video of a post, with the picture that stands for it. */
export class DynamicVideoUploadService {
  /**
   * These fields have no written type; TypeScript infers it from the assignments in the
   * constructor.
   */
  readonly #uploader
  readonly #covers
  readonly #files
  readonly #measure

  constructor({
    uploader = new AppUploadService(),
    covers = new LocalVideoCoverExtractor(),
    files = fileStore,
    measure = sizeOfPicture,
  }: Collaborators = {}) {
    this.#uploader = uploader
    this.#covers = covers
    this.#files = files
    this.#measure = measure
  }

  async uploadVideoWithCover(upload: DynamicVideoUpload): Promise<DynamicVideoUploadResult> {
    const { videoPath, mimeType, duration } = upload
    const given = upload.coverPath?.trim() ?? ''
    // The file is read just to learn whether it exists. A blank path is not looked up, and a path
    // without a file counts as no cover.
    const isGiven = given !== '' && (await this.#files.read(given)) !== undefined
    // Stands outside the try because the cleanup needs the path, which exists only once the
    // extraction has succeeded.
    const coverPath = isGiven ? given : (await this.#covers.extractFirstFrame(videoPath)).path
    try {
      const size = await this.#sizeOf(coverPath)
      const ratio = upload.aspectRatio ?? 0
      // The cover waits for the video, so a failed video leaves no cover uploaded.
      const video = await this.#uploader.uploadLocalFile(videoPath, 'dynamicVideo', { mimeType })
      const cover = await this.#uploader.uploadLocalFile(coverPath, 'dynamicVideoCover', {
        mimeType: 'image/jpeg',
      })
      // Width and height fall back to the measured size separately. The ratio takes the given
      // value only if it is finite and above zero, then the measured size, then 1; it ignores a
      // given width or height. Width 50 with a frame of 400 by 200 yields 50, 200 and a ratio of
      // 2.
      return {
        videoUrl: video.accessUrl,
        coverUrl: cover.accessUrl,
        coverWidth: upload.coverWidth ?? size?.width,
        coverHeight: upload.coverHeight ?? size?.height,
        aspectRatio: Number.isFinite(ratio) && ratio > 0 ? ratio : size ? size.width / size.height : 1,
        duration,
      }
    } finally {
      // Runs after a failure too. Only the extracted frame is deleted; a given cover belongs to
      // the caller and must stay.
      if (!isGiven) await this.#files.delete(coverPath)
    }
  }

  /** Undefined when the cover can't be measured; it can still be uploaded. */
  async #sizeOf(path: string): Promise<PictureSize | undefined> {
    try {
      const picture = await this.#files.read(path)
      const size = picture && (await this.#measure(picture))
      // A size with a zero side is dropped, which also keeps the ratio from dividing by zero.
      return size && size.width > 0 && size.height > 0 ? size : undefined
    } catch (error) {
      logger.error(`动态视频封面尺寸解析失败: localPath=${path}`, { error })
      return undefined
    }
  }
}
