import { reactive } from '../../../lib_base/controller/reactive'
import { registry } from '../../../lib_base/controller/registry'
import { logger } from '../../../lib_base/log/x_log'
import type { Route } from '../../../lib_base/routers/route'
import { toastError } from '../../../lib_base/widgets/basic/toast_error'
import { ProfileEditableImage } from '../../../model/auth/profile_editable_image'
import { nextMicros } from '../../../platform/clock/clock'
import { UserSelectedImageCropper } from '../../../service/media/crop/user_selected_image_cropper'
import { AppMediaPickerService } from '../../../service/media/picker/app_media_picker_service'
import { DefaultAppMediaPickerService } from '../../../service/media/picker/default_app_media_picker_service'
import { imageMimeTypeOf } from '../../common/avatar/profile_image_upload'
import { maxPhotos } from './profile_draft'

export interface ProfileEditPhotoTools {
  readonly picker: Pick<AppMediaPickerService, 'pickImages' | 'pickSingleImage'>
  readonly cropper: Pick<UserSelectedImageCropper, 'cropSelectedImage'>
}

interface Editor {
  readonly isAlive: boolean
  readonly isPublishing: boolean
}

const pickOptions = { scene: 'profilePhoto', confirmLabel: '完成' } as const

/** The pictures of a profile. The first is the avatar, which keeps its place; the others are the album. */
export class ProfileEditPhotos {
  @reactive accessor items: readonly ProfileEditableImage[] = []
  readonly #editor: Editor
  readonly #tools: ProfileEditPhotoTools

  constructor(editor: Editor, tools: Partial<ProfileEditPhotoTools> = {}) {
    this.#editor = editor
    this.#tools = {
      picker: registry.tryFind(AppMediaPickerService) ?? new DefaultAppMediaPickerService(),
      cropper: UserSelectedImageCropper.instance,
      ...tools,
    }
  }

  get canAddPhoto(): boolean {
    return this.items.length < maxPhotos
  }

  readonly addPhotos = async (page: Route): Promise<void> => {
    if (!this.canAddPhoto) return
    await this.#change('添加照片', '选择照片失败', async () => {
      const maxAssets = maxPhotos - this.items.length
      const picked = await this.#tools.picker.pickImages({ ...pickOptions, page, maxAssets })
      return () => this.#append(picked)
    })
  }

  readonly replaceAvatarPhoto = async (page: Route): Promise<void> => {
    await this.#change('更换头像', '更换头像失败', async () => {
      const picked = await this.#tools.picker.pickSingleImage({ ...pickOptions, page })
      if (!picked || !page.isOpen) return undefined
      const cropped = await this.#tools.cropper.cropSelectedImage(page, picked.path, 'onboardingAvatar')
      const path = cropped?.sourcePath.trim()
      if (!path) return undefined
      const avatar = ProfileEditableImage.local(path, imageMimeTypeOf(path))
      return () => {
        this.items = [avatar, ...this.items.slice(1)]
      }
    })
  }

  removePhotoAt(index: number): void {
    if (this.#editor.isPublishing || !this.#isInAlbum(index)) return
    this.items = this.items.toSpliced(index, 1)
  }

  reorderPhoto(from: number, to: number): void {
    const moved = this.items[from]
    if (this.#editor.isPublishing || !moved || !this.#isInAlbum(from) || !this.#isInAlbum(to)) return
    this.items = this.items.toSpliced(from, 1).toSpliced(to, 0, moved)
  }

  #isInAlbum(index: number): boolean {
    return index >= 1 && index < this.items.length
  }

  /** However often the same picture is picked, it is added once. */
  #append(picked: readonly { readonly path: string; readonly mimeType: string }[]): void {
    const items = [...this.items]
    for (const { path, mimeType } of picked) {
      const photo = ProfileEditableImage.local(path, mimeType.trim() || imageMimeTypeOf(path))
      const isNew = photo.isUsable && items.every(({ signature }) => signature !== photo.signature)
      if (isNew && items.length < maxPhotos) items.push(photo)
    }
    this.items = items
  }

  /** Lets the user choose, and takes the choice if the page still wants it. */
  async #change(name: string, fallback: string, choose: () => Promise<(() => void) | undefined>) {
    const editor = this.#editor
    if (!editor.isAlive || editor.isPublishing) return
    const about = `traceId=profile_edit_${nextMicros()}`
    logger.info(`资料编辑${name}开始: ${about} count=${this.items.length}`)
    try {
      const take = await choose()
      if (!editor.isAlive || editor.isPublishing || !take) {
        logger.info(`资料编辑${name}结果为空或已忽略: ${about}`)
        return
      }
      take()
      logger.info(`资料编辑${name}完成: ${about} count=${this.items.length}`)
    } catch (error) {
      logger.error(`资料编辑${name}失败: ${about}`, { error })
      if (editor.isAlive) toastError(error, fallback)
    }
  }
}
