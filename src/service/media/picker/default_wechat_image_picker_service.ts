/*
 * Opens the camera page, stores the photo it gives and describes the stored file. Leaving the
 * camera without a photo gives undefined.
 */
import { openPage } from '../../../lib_base/routers/open_page'
import type { Route } from '../../../lib_base/routers/route'
import { keepFile } from '../../../platform/photo_library/chosen_photos'
import { imageMimeType } from './media_mime_type'
import type { WechatPickedImage } from './picked_media'

/** Takes photos with the phone's camera. */
export class DefaultWechatImagePickerService {
  async captureImage(page: Route): Promise<WechatPickedImage | undefined> {
    // A page that has closed meanwhile must not bring up the camera.
    if (!page.isOpen) return undefined
    const photo = await openPage('/common/camera')
    if (!photo) return undefined
    const path = await keepFile(photo)
    return { path, mimeType: imageMimeType(photo.type, path), type: 'image' }
  }
}
