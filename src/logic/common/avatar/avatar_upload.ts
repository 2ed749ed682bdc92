import { registry } from '../../../lib_base/controller/registry'
import { logger } from '../../../lib_base/log/x_log'
import type { Route } from '../../../lib_base/routers/route'
import { UserSelectedImageCropper } from '../../../service/media/crop/user_selected_image_cropper'
import { AppMediaPickerService } from '../../../service/media/picker/app_media_picker_service'
import { DefaultAppMediaPickerService } from '../../../service/media/picker/default_app_media_picker_service'
import {
  ProfileImageUpload,
  type ProfileImageUploadTools,
  type UploadedProfileImage,
} from './profile_image_upload'

export interface AvatarUploadTools extends ProfileImageUploadTools {
  readonly picker: Pick<AppMediaPickerService, 'pickSingleImage'>
  readonly cropper: Pick<UserSelectedImageCropper, 'cropSelectedImage'>
}

/** Lets the user pick and crop a picture of his own, and uploads it. */
export class AvatarUpload {
  readonly #picker: AvatarUploadTools['picker']
  readonly #cropper: AvatarUploadTools['cropper']
  readonly #images: ProfileImageUpload

  constructor({ picker, cropper, ...tools }: Partial<AvatarUploadTools> = {}) {
    this.#picker = picker ?? registry.tryFind(AppMediaPickerService) ?? new DefaultAppMediaPickerService()
    this.#cropper = cropper ?? UserSelectedImageCropper.instance
    this.#images = new ProfileImageUpload(
      {
        page: '头像上传',
        folder: 'veltrano_avatar_upload_',
        nameless: 'avatar.jpg',
        missing: '图片处理失败，请重新选择',
        oversize: '头像图片压缩后仍过大，请重新选择',
        unreadable: '头像图片处理失败，请重新选择',
      },
      tools,
    )
  }

  /** Nothing when the user backs out, or the page closes. Failures carry a text for the user. */
  async run(
    page: Route,
    traceId: string,
    tellProgress: (text: string) => void = () => {},
  ): Promise<UploadedProfileImage | undefined> {
    tellProgress('正在选择头像图片…')
    const options = { page, scene: 'profilePhoto', confirmLabel: '完成' } as const
    const picked = (await this.#picker.pickSingleImage(options))?.path.trim()
    if (!picked) {
      logger.info(`选择头像结果为空: traceId=${traceId}`)
      return undefined
    }
    if (!page.isOpen) {
      logger.info(`选择头像中止: traceId=${traceId} context 已销毁`)
      return undefined
    }
    tellProgress('正在裁剪头像图片…')
    const cropped = await this.#cropper.cropSelectedImage(page, picked, 'onboardingAvatar')
    if (!cropped) {
      logger.info(`选择头像裁剪结果为空: traceId=${traceId}`)
      return undefined
    }
    tellProgress('正在处理头像图片…')
    try {
      return await this.#images.uploadSmall(cropped.sourcePath, traceId)
    } finally {
      // What wasn't cropped is still the user's own picture.
      if (cropped.sourcePath !== picked) await this.#images.discard(cropped.sourcePath)
    }
  }
}
