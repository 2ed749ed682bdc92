import { logger } from '../../../lib_base/log/x_log'
import { extensionOf } from '../../../lib_base/util/file_name'
import { nextMicros } from '../../../platform/clock/clock'
import { fileStore } from '../../../platform/files/browser_file_store'
import { type FileStore, temporaryDirectory } from '../../../platform/files/file_store'
import {
  type RecursiveImageCompressRecipe,
  RecursiveImageCompressUtil,
} from '../../../service/image/recursive_image_compress_util'
import { AppUploadService } from '../../../service/upload/app_upload_service'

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
  heif: 'image/heic',
  webp: 'image/webp',
  gif: 'image/gif',
}

export const imageMimeTypeOf = (path: string): string => mimeTypes[extensionOf(path)] ?? 'image/jpeg'

export interface ProfileImageUploadTools {
  readonly files: Pick<FileStore, 'read' | 'write' | 'delete'>
  readonly compress: typeof RecursiveImageCompressUtil.compressFileRecursively
  readonly upload: Pick<AppUploadService, 'uploadLocalFile'>
}

/** What one page says, and how it names its files. */
export interface ProfileImageUploadNames {
  /** For the log. */
  readonly page: string
  readonly folder: string
  /** For a picture whose name has no usable letter. */
  readonly nameless: string
  readonly missing: string
  readonly oversize: string
  readonly unreadable: string
}

export interface UploadedProfileImage {
  readonly url: string
  /** The picture was too large, and was made smaller. */
  readonly isCompressed: boolean
}

/** Uploads pictures that others see of a user: made smaller when they are large. Failures carry a text for the user. */
export class ProfileImageUpload {
  readonly #names: ProfileImageUploadNames
  readonly #tools: ProfileImageUploadTools

  constructor(names: ProfileImageUploadNames, tools: Partial<ProfileImageUploadTools> = {}) {
    this.#names = names
    this.#tools = {
      files: fileStore,
      compress: RecursiveImageCompressUtil.compressFileRecursively,
      upload: new AppUploadService(),
      ...tools,
    }
  }

  async uploadSmall(
    path: string,
    traceId: string,
    mimeType = imageMimeTypeOf(path),
  ): Promise<UploadedProfileImage> {
    const file = await this.#tools.files.read(path)
    if (!file) throw new Error(this.#names.missing)
    if (file.size <= mostBytes) {
      return { url: await this.uploadAsIs(path, traceId, mimeType), isCompressed: false }
    }
    const smaller = await this.#makeSmaller(path)
    try {
      return { url: await this.uploadAsIs(smaller, traceId, 'image/jpeg'), isCompressed: true }
    } finally {
      await this.discard(smaller)
    }
  }

  async uploadAsIs(path: string, traceId: string, mimeType: string): Promise<string> {
    const { accessUrl } = await this.#tools.upload.uploadLocalFile(path, 'avatar', { mimeType, traceId })
    return accessUrl.trim()
  }

  /** That a temporary file can't be deleted is no matter for the user. */
  async discard(path: string): Promise<void> {
    try {
      await this.#tools.files.delete(path)
    } catch (error) {
      const stack = error instanceof Error ? error.stack : ''
      logger.warning(
        `${this.#names.page}临时头像文件清理失败: path=${path} error=${error} stackTrace=${stack}`,
      )
    }
  }

  async #makeSmaller(path: string): Promise<string> {
    const { folder, nameless, oversize, unreadable } = this.#names
    const { image } = await this.#tools.compress({
      path,
      recipe,
      targetBytes: mostBytes,
      oversizeErrorMessage: oversize,
      processingErrorMessage: unreadable,
    })
    const smaller = `${temporaryDirectory}/${folder}${nextMicros()}/${jpegNameOf(path, nameless)}`
    await this.#tools.files.write(smaller, image)
    return smaller
  }
}

function jpegNameOf(path: string, nameless: string): string {
  const name = path.slice(path.lastIndexOf('/') + 1).replace(/[^\w.-]+/g, '_') || nameless
  return `${name.replace(/(?<=.)\.[^.]*$/, '')}.jpg`
}
