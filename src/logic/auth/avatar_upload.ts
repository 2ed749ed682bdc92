import { registry } from '../../lib_base/controller/registry'
import { logger } from '../../lib_base/log/x_log'
import type { Route } from '../../lib_base/routers/route'
import { extensionOf } from '../../lib_base/util/file_name'
import { nextMicros } from '../../platform/clock/clock'
import { fileStore } from '../../platform/files/browser_file_store'
import { type FileStore, temporaryDirectory } from '../../platform/files/file_store'
import {
  type RecursiveImageCompressRecipe,
  RecursiveImageCompressUtil,
} from '../../service/image/recursive_image_compress_util'
import { UserSelectedImageCropper } from '../../service/media/crop/user_selected_image_cropper'
import { AppMediaPickerService } from '../../service/media/picker/app_media_picker_service'
import { DefaultAppMediaPickerService } from '../../service/media/picker/default_app_media_picker_service'
import { AppUploadService } from '../../service/upload/app_upload_service'

const mostBytes = 1_048_576

const recipe: RecursiveImageCompressRecipe = {
  outputExtension: 'jpg',
  attempts: [
    { longestSide: 2048, quality: 88 },
    { longestSide: 1920, quality: 82 },
    { longestSide: 1600, quality: 76 },
    { longestSide: 1440, quality: 70 },
  ],
}

const mimeTypes: Readonly<Record<string, string>> = {
  png: 'image/png',
  heic: 'image/heic',
  webp: 'image/webp',
}

export interface AvatarUploadTools {
  readonly picker: Pick<AppMediaPickerService, 'pickSingleImage'>
  readonly cropper: Pick<UserSelectedImageCropper, 'cropSelectedImage'>
  readonly files: Pick<FileStore, 'read' | 'write' | 'delete'>
  readonly compress: typeof RecursiveImageCompressUtil.compressFileRecursively
  readonly upload: Pick<AppUploadService, 'uploadLocalFile'>
}

export interface UploadedAvatar {
  readonly url: string
  /** It was too large as it was. */
  readonly isCompressed: boolean
}

/** Lets the user pick and crop a picture of his own, and uploads it. */
export class AvatarUpload {
  readonly #tools: AvatarUploadTools

  constructor(tools: Partial<AvatarUploadTools> = {}) {
    this.#tools = {
      picker: tools.picker ?? registry.tryFind(AppMediaPickerService) ?? new DefaultAppMediaPickerService(),
      cropper: UserSelectedImageCropper.instance,
      files: fileStore,
      compress: RecursiveImageCompressUtil.compressFileRecursively,
      upload: new AppUploadService(),
      ...tools,
    }
  }

  /** Nothing when the user backs out, or the page closes. Failures carry a text for the user. */
  async run(
    page: Route,
    traceId: string,
    tellProgress: (text: string) => void,
  ): Promise<UploadedAvatar | undefined> {
    tellProgress('正在选择头像图片…')
    const options = { page, scene: 'profilePhoto', confirmLabel: '完成' } as const
    const picked = (await this.#tools.picker.pickSingleImage(options))?.path.trim()
    if (!picked) {
      logger.info(`资料完善选择头像结果为空: traceId=${traceId}`)
      return undefined
    }
    if (!page.isOpen) {
      logger.info(`资料完善选择头像中止: traceId=${traceId} context 已销毁`)
      return undefined
    }
    tellProgress('正在裁剪头像图片…')
    const cropped = await this.#tools.cropper.cropSelectedImage(page, picked, 'onboardingAvatar')
    if (!cropped) {
      logger.info(`资料完善选择头像裁剪结果为空: traceId=${traceId}`)
      return undefined
    }
    tellProgress('正在处理头像图片…')
    try {
      return await this.#uploadSmall(cropped.sourcePath, traceId)
    } finally {
      // What wasn't cropped is still the user's own picture.
      if (cropped.sourcePath !== picked) await this.#discard(cropped.sourcePath)
    }
  }

  async #uploadSmall(path: string, traceId: string): Promise<UploadedAvatar> {
    const file = await this.#tools.files.read(path)
    if (!file) throw new Error('图片处理失败，请重新选择')
    if (file.size <= mostBytes) {
      const mimeType = mimeTypes[extensionOf(path)] ?? 'image/jpeg'
      return { url: await this.#upload(path, mimeType, traceId), isCompressed: false }
    }
    const smaller = await this.#makeSmaller(path)
    try {
      return { url: await this.#upload(smaller, 'image/jpeg', traceId), isCompressed: true }
    } finally {
      await this.#discard(smaller)
    }
  }

  /** That a temporary file can't be deleted is no matter for the user. */
  async #discard(path: string): Promise<void> {
    try {
      await this.#tools.files.delete(path)
    } catch (error) {
      const stack = error instanceof Error ? error.stack : ''
      logger.warning(`资料完善临时头像文件清理失败: path=${path} error=${error} stackTrace=${stack}`)
    }
  }

  async #makeSmaller(path: string): Promise<string> {
    const { image } = await this.#tools.compress({
      path,
      recipe,
      targetBytes: mostBytes,
      oversizeErrorMessage: '头像图片压缩后仍过大，请重新选择',
      processingErrorMessage: '头像图片处理失败，请重新选择',
    })
    const smaller = `${temporaryDirectory}/veltrano_avatar_upload_${nextMicros()}/${jpegNameOf(path)}`
    await this.#tools.files.write(smaller, image)
    return smaller
  }

  async #upload(path: string, mimeType: string, traceId: string): Promise<string> {
    const { accessUrl } = await this.#tools.upload.uploadLocalFile(path, 'avatar', { mimeType, traceId })
    return accessUrl.trim()
  }
}

function jpegNameOf(path: string): string {
  const name = path.slice(path.lastIndexOf('/') + 1).replace(/[^\w.-]+/g, '_') || 'avatar.jpg'
  return `${name.replace(/(?<=.)\.[^.]*$/, '')}.jpg`
}
