import { logger } from '../../lib_base/log/x_log'
import { extensionOf } from '../../lib_base/util/file_name'
import { nextMicros } from '../../platform/clock/clock'
import { fileStore } from '../../platform/files/browser_file_store'
import { type FileStore, temporaryDirectory } from '../../platform/files/file_store'
import {
  type RecursiveImageCompressRecipe,
  RecursiveImageCompressUtil,
} from '../../service/image/recursive_image_compress_util'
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
  readonly files: Pick<FileStore, 'read' | 'write' | 'delete'>
  readonly compress: typeof RecursiveImageCompressUtil.compressFileRecursively
  readonly upload: Pick<AppUploadService, 'uploadLocalFile'>
}

export interface UploadedAvatar {
  readonly url: string
  /** It was too large as it was. */
  readonly isCompressed: boolean
}

/** Uploads pictures as avatars, smaller where they have to be. */
export class AvatarUpload {
  readonly #tools: AvatarUploadTools

  constructor(tools: Partial<AvatarUploadTools> = {}) {
    this.#tools = {
      files: fileStore,
      compress: RecursiveImageCompressUtil.compressFileRecursively,
      upload: new AppUploadService(),
      ...tools,
    }
  }

  /** The file stays where it is. Failures carry a text for the user. */
  async run(path: string, traceId: string): Promise<UploadedAvatar> {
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
      await this.discard(smaller)
    }
  }

  /** For a temporary file. That it can't be deleted is no matter for the user. */
  async discard(path: string): Promise<void> {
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
