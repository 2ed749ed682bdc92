import { allEnded, mapTogether } from '../../../lib_base/util/run_together'
import type { ProfileEditableImage } from '../../../model/auth/profile_editable_image'
import type { ProfileVoiceDraft } from '../../../model/auth/profile_voice_draft'
import { AppUploadService } from '../../../service/upload/app_upload_service'
import { uploadedUrlOf } from '../../../service/upload/uploaded_url'
import { ProfileImageUpload, type ProfileImageUploadTools } from '../../common/avatar/profile_image_upload'

const uploadsAtOnce = 3

/** What the request says of the pictures and the voice. */
export interface ProfileMedia {
  readonly photoUrls: readonly string[]
  readonly voiceSignatureUrl: string
}

/** Uploads what is new of a profile. Failures carry a text for the user. */
export class ProfileMediaUpload {
  readonly #images: ProfileImageUpload
  readonly #upload: Pick<AppUploadService, 'uploadLocalFile'>

  constructor(tools: Partial<ProfileImageUploadTools> = {}) {
    this.#upload = tools.upload ?? new AppUploadService()
    this.#images = new ProfileImageUpload(
      {
        page: '资料编辑',
        folder: 'veltrano_profile_edit_upload_',
        nameless: 'profile_photo.jpg',
        missing: '上传图片不存在，请重新选择',
        oversize: '资料图片压缩后仍过大，请重新选择',
        unreadable: '资料图片处理失败，请重新选择',
      },
      { ...tools, upload: this.#upload },
    )
  }

  async upload(
    photos: readonly ProfileEditableImage[],
    voice: ProfileVoiceDraft | undefined,
    traceId: string,
  ): Promise<ProfileMedia> {
    const [photoUrls, voiceSignatureUrl] = await allEnded([
      mapTogether(photos, uploadsAtOnce, (photo, at) => this.#photoUrl(photo, at, `${traceId}_photo_${at}`)),
      voice ? uploadedUrlOf(voice, 'voiceSignature', `${traceId}_voice`, this.#upload) : '',
    ])
    return { photoUrls: photoUrls.filter((url) => url !== ''), voiceSignatureUrl }
  }

  async #photoUrl(photo: ProfileEditableImage, index: number, traceId: string): Promise<string> {
    const { hasLocalFile, localPath, mimeType, remoteUrl } = photo
    if (!hasLocalFile) return remoteUrl
    // The avatar is cropped to its size already.
    if (index === 0) return this.#images.uploadAsIs(localPath, traceId, mimeType)
    const { url } = await this.#images.uploadSmall(localPath, traceId, mimeType)
    return url
  }
}
