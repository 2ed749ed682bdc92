/*
 * Lets the user pick pictures and uploads them one after another, keeping the local path and
 * remote address of those that arrived. `add` runs the whole round and holds `isUploading` from
 * before the picker opens until the last upload ends. Meanwhile a further `add` or a removal does
 * nothing, so the list changes only through the round itself.
 */
import { reactive } from '../../../lib_base/controller/reactive'
import { registry } from '../../../lib_base/controller/registry'
import { logger } from '../../../lib_base/log/x_log'
import { errorToastText } from '../../../lib_base/net/exception_handle'
import type { Route } from '../../../lib_base/routers/route'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { AppMediaPickerService } from '../../../service/media/picker/app_media_picker_service'
import type { WechatPickedImage } from '../../../service/media/picker/picked_media'
import { AppUploadService } from '../../../service/upload/app_upload_service'

export interface SelectedOrderRefundImage {
  readonly localPath: string
  readonly remoteUrl: string
}

export interface OrderRefundMediaParts {
  readonly picker?: Pick<AppMediaPickerService, 'pickImages'>
  readonly uploads?: Pick<AppUploadService, 'uploadLocalFile'>
}

const maxImages = 3

/** Pictures that speak for a refund, or against it. Each is uploaded as soon as it is picked. */
export class OrderRefundMediaHelper {
  @reactive accessor images: readonly SelectedOrderRefundImage[] = []
  @reactive accessor isUploading = false
  readonly #picker: Pick<AppMediaPickerService, 'pickImages'>
  readonly #uploads: Pick<AppUploadService, 'uploadLocalFile'>

  constructor({
    picker = registry.find(AppMediaPickerService),
    uploads = new AppUploadService(),
  }: OrderRefundMediaParts = {}) {
    this.#picker = picker
    this.#uploads = uploads
  }

  get urls(): readonly string[] {
    return this.images.map(({ remoteUrl }) => remoteUrl)
  }

  get hasRoom(): boolean {
    return this.images.length < maxImages
  }

  /** Nothing more is uploaded, or said, once the page is gone. */
  async add(page: Route): Promise<void> {
    if (this.isUploading || !this.hasRoom) return
    // Set before the first `await`, so a second tap can't open another picker.
    this.isUploading = true
    try {
      const picked = await this.#picker.pickImages({
        page,
        scene: 'orderRefundEvidence',
        confirmLabel: '完成',
        maxAssets: maxImages - this.images.length,
      })
      // Page and room are checked again before each picture. If the page closes during the first
      // of three uploads, that one still finishes and is kept, but the other two aren't started.
      for (const image of picked) if (page.isOpen && this.hasRoom) await this.#upload(image, page)
    } catch (error) {
      // Only a failure of the picker gets here, as `#upload` catches its own.
      toast(error, '选择凭证失败', page)
    } finally {
      this.isUploading = false
    }
  }

  removeAt(index: number): void {
    if (!this.isUploading) this.images = this.images.filter((_, at) => at !== index)
  }

  async #upload({ path: localPath, mimeType }: WechatPickedImage, page: Route): Promise<void> {
    // The same path is taken once. A picture whose upload failed isn't in the list, so it can be
    // picked again.
    if (this.images.some((image) => image.localPath === localPath)) return
    try {
      logger.info(`退款凭证上传开始: localPath=${localPath} mimeType=${mimeType}`)
      const { accessUrl } = await this.#uploads.uploadLocalFile(localPath, 'orderRefundEvidence', {
        mimeType,
      })
      logger.info(`退款凭证上传成功: localPath=${localPath} remoteUrl=${accessUrl}`)
      // Assigned as a new array, since a push would bypass the setter of the reactive accessor.
      this.images = [...this.images, { localPath, remoteUrl: accessUrl }]
    } catch (error) {
      // Caught for each picture, so one that fails doesn't keep the next from being uploaded.
      toast(error, '凭证上传失败，请重试', page)
    }
  }
}

function toast(error: unknown, fallback: string, page: Route): void {
  // An empty text means there is nothing to tell the user.
  const text = errorToastText(error, fallback)
  if (text && page.isOpen) AppToast.show(text)
}
