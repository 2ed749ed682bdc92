/*
 * Gets pictures and videos for a scene, once the user has granted the permission that belongs to
 * it. Each request passes #mayGoOn first, which also makes sure that the asking page is still
 * open. Pictures then come from the app's own sheet or, when no page was given, from the system's
 * picker, whose files are stored before they are returned. Videos and the camera need a page. A
 * refusal or a closed page gives an empty result, not an error.
 */
import { registry } from '../../../lib_base/controller/registry'
import { logger } from '../../../lib_base/log/x_log'
import type { Route } from '../../../lib_base/routers/route'
import { extensionOf } from '../../../lib_base/util/file_name'
import { editPicture } from '../../../platform/image_edit/image_edit'
import { type PickImages, pickImages } from '../../../platform/image_picker/image_picker'
import { keepFile } from '../../../platform/photo_library/chosen_photos'
import { type AppPermissionScenario, AppPermissionService } from '../../permission/app_permission_service'
import { PermissionHandlerAppPermissionService } from '../../permission/permission_handler_app_permission_service'
import {
  AppMediaPickerService,
  type CaptureImageOptions,
  type PickImagesOptions,
  type PickSingleImageOptions,
  type PickVideosOptions,
} from './app_media_picker_service'
import type { ChatMediaSheetRepository } from './chat_media_sheet_repository'
import { DefaultWechatImagePickerService } from './default_wechat_image_picker_service'
import { imageMimeType } from './media_mime_type'
import { showCommonMediaPickerSheet, showCommonVideoMediaPickerSheet } from './media_sheet'
import { PhotoManagerCommonMediaPickerRepository } from './photo_manager_common_media_picker_repository'
import type { AppMediaPickScene, WechatPickedImage, WechatPickedVideo } from './picked_media'

/**
 * Being a full Record, this doesn't compile when a scene has no permission scenario.
 */
const scenarios: Readonly<Record<AppMediaPickScene, AppPermissionScenario>> = {
  profilePhoto: 'profilePhotoSelect',
  chatImage: 'chatImageSelect',
  chatCamera: 'chatCameraCapture',
  dynamicMedia: 'dynamicMediaSelect',
  liveRoomCover: 'liveRoomCoverSelect',
  withdrawIdentity: 'withdrawIdentityImageSelect',
  reportImage: 'reportImageSelect',
  feedbackImage: 'feedbackImageSelect',
  orderRefundEvidence: 'orderRefundEvidenceSelect',
  companionSkillScreenshot: 'companionSkillScreenshotSelect',
}

export interface AppMediaPickerParts {
  readonly permissions: Pick<AppPermissionService, 'request'>
  readonly wechatImagePickerService: Pick<DefaultWechatImagePickerService, 'captureImage'>
  readonly bottomSheetPicker: typeof showCommonMediaPickerSheet
  readonly bottomSheetRepository: ChatMediaSheetRepository
  readonly pickFromSystem: PickImages
}

export class DefaultAppMediaPickerService extends AppMediaPickerService {
  readonly #parts: AppMediaPickerParts

  /**
   * Parts that are given win over the defaults, as they are spread last. Leave a part out rather
   * than pass undefined, which would replace the default too. The registry is asked for a
   * permission service just when none is given.
   */
  constructor(parts: Partial<AppMediaPickerParts> = {}) {
    super()
    this.#parts = {
      permissions:
        parts.permissions ??
        registry.tryFind(AppPermissionService) ??
        new PermissionHandlerAppPermissionService(),
      wechatImagePickerService: new DefaultWechatImagePickerService(),
      bottomSheetPicker: showCommonMediaPickerSheet,
      bottomSheetRepository: PhotoManagerCommonMediaPickerRepository.image,
      pickFromSystem: pickImages,
      ...parts,
    }
  }

  async pickImages(options: PickImagesOptions): Promise<readonly WechatPickedImage[]> {
    const { page, scene, maxAssets, confirmLabel } = options
    // The count is checked first, so the user isn't asked for a permission when nothing may be
    // picked.
    if (maxAssets <= 0 || !(await this.#mayGoOn('图片选择', scene, page, maxAssets))) return []
    // The sheet has to lie over a page. Without one the system's picker takes over, and it is the
    // one path that uses imageQuality.
    if (!page) return this.#pickFromSystem(options)
    const repository = this.#parts.bottomSheetRepository
    return this.#parts.bottomSheetPicker(page, { repository, maxAssets, confirmLabel })
  }

  async pickSingleImage(options: PickSingleImageOptions): Promise<WechatPickedImage | undefined> {
    // An empty list leaves image undefined, which is the answer for nothing picked.
    const [image] = await this.pickImages({ ...options, maxAssets: 1 })
    return image
  }

  async pickVideos(options: PickVideosOptions): Promise<readonly WechatPickedVideo[]> {
    const { page, scene, maxAssets, confirmLabel } = options
    // Videos have no system picker to fall back on, so without a page the result is empty.
    if (!(await this.#mayGoOn('视频选择', scene, page, maxAssets)) || !page) return []
    const repository = PhotoManagerCommonMediaPickerRepository.video
    return showCommonVideoMediaPickerSheet(page, { repository, maxAssets, confirmLabel })
  }

  async captureImage({ page, scene }: CaptureImageOptions): Promise<WechatPickedImage | undefined> {
    if (!(await this.#mayGoOn('相机拍摄', scene, page)) || !page) return undefined
    return this.#parts.wechatImagePickerService.captureImage(page)
  }

  /** The permission is there, and so is still the page that asked. */
  async #mayGoOn(
    what: string,
    scene: AppMediaPickScene,
    page: Route | undefined,
    maxAssets?: number,
  ): Promise<boolean> {
    const name = `scene=AppMediaPickScene.${scene}`
    // Whatever answer isn't "granted" ends the request here.
    if ((await this.#parts.permissions.request(scenarios[scene])) !== 'granted') {
      const count = maxAssets === undefined ? '' : ` maxAssets=${maxAssets}`
      logger.info(`媒体${what}已拦截: ${name}${count}`)
      return false
    }
    // Checked after the permission, because the page may close while the user is being asked. A
    // page that was never given passes; the callers deal with that.
    if (page && !page.isOpen) {
      logger.info(`媒体${what}已中止: ${name} context 已销毁`)
      return false
    }
    return true
  }

  async #pickFromSystem({
    maxAssets,
    imageQuality,
  }: PickImagesOptions): Promise<readonly WechatPickedImage[]> {
    const files = await this.#parts.pickFromSystem({ multiple: maxAssets > 1 })
    // The system's picker is told just "one" or "several", so the limit is applied here: of 4
    // files with maxAssets 3, the first 3 are kept, in their order.
    return Promise.all(files.slice(0, maxAssets).map((file) => pickedImage(file, imageQuality)))
  }
}

async function pickedImage(file: File, quality?: number): Promise<WechatPickedImage> {
  // Only JPEGs are encoded anew, and only when a quality is given; 0 counts as given. Other types
  // keep their bytes, so a GIF isn't touched.
  const isPhoto = quality !== undefined && file.type === 'image/jpeg'
  // When the edit yields nothing, the file goes on as it was picked.
  const picture = (isPhoto && (await editPicture(file, { quality }))) || file
  // Name and type are carried over to the new file, because the MIME type and the GIF check below
  // depend on them.
  const path = await keepFile(new File([picture], file.name, { type: file.type }))
  return {
    path,
    mimeType: imageMimeType(file.type, path),
    type: extensionOf(path) === 'gif' ? 'gif' : 'image',
  }
}
