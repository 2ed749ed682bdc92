import { reactive } from '../../../lib_base/controller/reactive'
import { registry } from '../../../lib_base/controller/registry'
import { logger } from '../../../lib_base/log/x_log'
import { errorToastText } from '../../../lib_base/net/exception_handle'
import type { Route } from '../../../lib_base/routers/route'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { AppMediaPickerService } from '../../../service/media/picker/app_media_picker_service'
import { AppUploadService } from '../../../service/upload/app_upload_service'

export interface UploadedPicture {
  readonly localPath: string
  readonly remoteUrl: string
}

export interface PictureUploadParts {
  readonly picker?: Pick<AppMediaPickerService, 'pickImages'>
  readonly uploads?: Pick<AppUploadService, 'uploadLocalFile'>
}

interface PictureUploadOptions extends PictureUploadParts {
  /** Why they are picked and what for they are stored. */
  readonly scene: 'feedbackImage' | 'reportImage' | 'orderRefundEvidence'
  readonly maxCount: number
  /** As the log names them. */
  readonly name: string
  readonly pickingFailed: string
  /** What the user reads about a picture that wasn't uploaded. */
  readonly uploadFailed: (error: unknown) => string | undefined
}

/** The pictures of a form. Each is uploaded as soon as it is picked. */
export class PictureUploads {
  @reactive accessor pictures: readonly UploadedPicture[] = []
  @reactive accessor isUploading = false
  readonly #options: PictureUploadOptions
  readonly #picker: Pick<AppMediaPickerService, 'pickImages'>
  readonly #uploads: Pick<AppUploadService, 'uploadLocalFile'>

  constructor(options: PictureUploadOptions) {
    this.#options = options
    this.#picker = options.picker ?? registry.find(AppMediaPickerService)
    this.#uploads = options.uploads ?? new AppUploadService()
  }

  get urls(): readonly string[] {
    return this.pictures.map(({ remoteUrl }) => remoteUrl)
  }

  get hasRoom(): boolean {
    return this.pictures.length < this.#options.maxCount
  }

  /** Nothing more is uploaded, or said, once the page is gone. */
  async add(page: Route): Promise<void> {
    if (this.isUploading || !this.hasRoom) return
    const { scene, maxCount, name, pickingFailed } = this.#options
    this.isUploading = true
    try {
      const maxAssets = maxCount - this.pictures.length
      const picked = await this.#picker.pickImages({ page, scene, confirmLabel: '完成', maxAssets })
      for (const { path } of picked) if (page.isOpen && this.hasRoom) await this.#upload(path, page)
      logger.info(`${name}选择完成: pickedCount=${picked.length}, totalCount=${this.pictures.length}`)
    } catch (error) {
      logger.error(`${name}选择异常`, { error })
      toast(errorToastText(error, pickingFailed), page)
    } finally {
      this.isUploading = false
    }
  }

  removeAt(index: number): void {
    if (!this.isUploading) this.pictures = this.pictures.filter((_, at) => at !== index)
  }

  async #upload(localPath: string, page: Route): Promise<void> {
    if (this.pictures.some((picture) => picture.localPath === localPath)) return
    const { scene, name, uploadFailed } = this.#options
    try {
      const mimeType = resolveMimeType(localPath)
      logger.info(`${name}上传开始: localPath=${localPath} mimeType=${mimeType}`)
      const { accessUrl } = await this.#uploads.uploadLocalFile(localPath, scene, { mimeType })
      logger.info(`${name}上传成功: localPath=${localPath} remoteUrl=${accessUrl}`)
      this.pictures = [...this.pictures, { localPath, remoteUrl: accessUrl }]
    } catch (error) {
      logger.error(`${name}上传失败: localPath=${localPath}`, { error })
      toast(uploadFailed(error), page)
    }
  }
}

/** The back end takes these four; what the picker says may be another. */
function resolveMimeType(path: string): string {
  const kind = /\.(png|heic|webp)$/.exec(path.trim().toLowerCase())?.[1] ?? 'jpeg'
  return `image/${kind}`
}

function toast(text: string | undefined, page: Route): void {
  if (text && page.isOpen) AppToast.show(text)
}
