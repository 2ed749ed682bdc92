import { registry } from '../../../lib_base/controller/registry'
import { logger } from '../../../lib_base/log/x_log'
import type { Route } from '../../../lib_base/routers/route'
import type { DynamicPublishImageReq, DynamicPublishVideoReq } from '../../../model/dynamic/dynamic_publish'
import { fileStore } from '../../../platform/files/browser_file_store'
import type { FileStore } from '../../../platform/files/file_store'
import type { PictureSize } from '../../../platform/image_edit/picture_edit'
import { sizeOfPicture } from '../../../platform/image_edit/picture_size'
import { AppMediaPickerService } from '../../../service/media/picker/app_media_picker_service'
import { LocalVideoPreviewPreprocessor } from '../../../service/media/video/local_video_preview_preprocessor'
import { AppUploadService } from '../../../service/upload/app_upload_service'
import { DynamicVideoUploadService } from '../../../service/upload/dynamic_video_upload_service'
import { type SelectedDynamicImage, SelectedDynamicVideo } from './selected_dynamic_media'

export interface DynamicPublishMediaParts {
  readonly picker: Pick<AppMediaPickerService, 'pickImages' | 'pickVideos'>
  readonly uploads: Pick<AppUploadService, 'uploadLocalFile'>
  readonly videoUploads: Pick<DynamicVideoUploadService, 'uploadVideoWithCover'>
  readonly previews: Pick<LocalVideoPreviewPreprocessor, 'prepare' | 'cleanupSelectedCover'>
  readonly files: Pick<FileStore, 'read'>
  readonly measure: (picture: Blob) => Promise<PictureSize>
}

const pickOptions = { scene: 'dynamicMedia', confirmLabel: '完成' } as const

/** Gets a post's pictures or its video from the user, and uploads them as they are. */
export class AppDynamicPublishMediaHelper {
  readonly #parts: DynamicPublishMediaParts

  constructor(parts: Partial<DynamicPublishMediaParts> = {}) {
    this.#parts = {
      picker: parts.picker ?? registry.find(AppMediaPickerService),
      uploads: new AppUploadService(),
      videoUploads: new DynamicVideoUploadService(),
      previews: new LocalVideoPreviewPreprocessor(),
      files: fileStore,
      measure: sizeOfPicture,
      ...parts,
    }
  }

  async pickImages(page: Route, maxAssets: number): Promise<readonly SelectedDynamicImage[]> {
    const picked = await this.#parts.picker.pickImages({ ...pickOptions, page, maxAssets })
    return picked.map(({ path, mimeType }) => ({ localPath: path.trim(), mimeType }))
  }

  /** Fails when no picture can be taken of it. */
  async pickVideo(page: Route): Promise<SelectedDynamicVideo | undefined> {
    const [picked] = await this.#parts.picker.pickVideos({ ...pickOptions, page, maxAssets: 1 })
    const localPath = picked?.path.trim()
    if (!picked || !localPath) return undefined
    const { cover, ...metadata } = await this.#parts.previews.prepare(localPath)
    return new SelectedDynamicVideo({
      localPath,
      mimeType: picked.mimeType,
      coverLocalPath: cover.path,
      ...metadata,
    })
  }

  /** One after another. The first that fails ends it. */
  async uploadImages(images: readonly SelectedDynamicImage[]): Promise<readonly DynamicPublishImageReq[]> {
    const uploaded: DynamicPublishImageReq[] = []
    for (const { localPath, mimeType } of images) {
      const { accessUrl } = await this.#parts.uploads.uploadLocalFile(localPath, 'dynamicImage', { mimeType })
      const { width, height } = await this.#sizeOf(localPath)
      uploaded.push({ url: accessUrl, width, height, aspectRatio: height > 0 ? width / height : 0 })
    }
    return uploaded
  }

  async uploadVideo(video: SelectedDynamicVideo): Promise<DynamicPublishVideoReq> {
    const { videoUrl, coverUrl, coverWidth, coverHeight, aspectRatio, duration } =
      await this.#parts.videoUploads.uploadVideoWithCover({
        videoPath: video.localPath,
        mimeType: video.mimeType,
        duration: video.durationSeconds,
        coverPath: video.coverLocalPath,
        coverWidth: video.width,
        coverHeight: video.height,
        aspectRatio: video.aspectRatio,
      })
    return {
      videoUrl,
      coverUrl,
      width: coverWidth,
      height: coverHeight,
      aspectRatio,
      durationSeconds: duration,
    }
  }

  /** The video is the user's own; its cover goes. That it can't is no matter for the user. */
  async disposeSelectedVideo({ localPath, coverLocalPath }: SelectedDynamicVideo): Promise<void> {
    const about = `localPath=${localPath}`
    try {
      await this.#parts.previews.cleanupSelectedCover(coverLocalPath)
      logger.info(`动态发布视频资源释放完成: ${about}, coverLocalPath=${coverLocalPath}`)
    } catch (error) {
      logger.error(`动态发布视频资源释放失败: ${about}`, { error })
    }
  }

  /** 0 by 0 when it can't be measured; it can still be posted. */
  async #sizeOf(localPath: string): Promise<PictureSize> {
    try {
      const picture = await this.#parts.files.read(localPath)
      if (picture) return await this.#parts.measure(picture)
    } catch (error) {
      logger.error(`动态图片尺寸解析失败: localPath=${localPath}`, { error })
    }
    return { width: 0, height: 0 }
  }
}
