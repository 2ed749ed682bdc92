/*
 * Takes the app's picture services through what a user does: pick, crop and upload an avatar, or
 * look at pictures from the network. Loading it waits for the app's services to be registered,
 * since the picker is then looked up in the registry. In the avatar path each step works on the
 * path that the step before it gave.
 */
import { registry } from '../../src/lib_base/controller/registry'
import { appNavigator } from '../../src/lib_base/routers/navigator'
import { AppServiceRegistry } from '../../src/manager/app_service_registry'
import { UserSelectedImageCropper } from '../../src/service/media/crop/user_selected_image_cropper'
import { AppMediaPickerService } from '../../src/service/media/picker/app_media_picker_service'
import { CommonPreviewImageItem } from '../../src/service/media/preview/common_preview_image_item'
import { openCommonImagePreview } from '../../src/service/media/preview/open_common_image_preview'
import { AppUploadService } from '../../src/service/upload/app_upload_service'

/** Runs in the app's own page: what its screens do with pictures. */
await AppServiceRegistry.ensureRegistered()

/** Lets the user pick and crop an avatar, and gives the address where everybody finds it. */
export async function storeAvatar(): Promise<string> {
  // Read once at the start, so that picker and cropper both belong to the page that was on top
  // before either of them opened.
  const page = appNavigator.top
  const picker = registry.find(AppMediaPickerService)
  const picked = await picker.pickSingleImage({ page, scene: 'profilePhoto', confirmLabel: '完成' })
  const cropper = UserSelectedImageCropper.instance
  const cropped = await cropper.cropSelectedImage(page, picked?.path ?? '', 'onboardingAvatar')
  return (await new AppUploadService().uploadLocalFile(cropped?.sourcePath ?? '', 'avatar')).accessUrl
}

/**
 * Every path is marked as a network picture, so it takes addresses such as the one `storeAvatar`
 * gives, not local files.
 */
export const preview = (paths: readonly string[]): Promise<void> =>
  openCommonImagePreview(paths.map((path) => new CommonPreviewImageItem({ sourceType: 'network', path })))
