/*
 * Gives the common media pages and the media sheet their argument and result types by path, merged
 * into the interfaces of open_page. It does nothing at run time.
 */
import type { CommonImageCropArgs, CommonImageCropResult } from './crop/crop_records'
import type { MediaSheetArgs } from './picker/media_sheet'
import type { WechatPickedImage, WechatPickedVideo } from './picker/picked_media'
import type { CommonImagePreviewArgs } from './preview/open_common_image_preview'
import type { CommonVideoPlayerArgs } from './preview/open_common_video_player'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    /** Gives the photo taken. */
    '/common/camera': () => File
    '/common/image-crop': (args: CommonImageCropArgs) => CommonImageCropResult
    '/common/image-preview': (args: CommonImagePreviewArgs) => void
    '/common/video-player': (args: CommonVideoPlayerArgs) => void
  }

  // One sheet serves photos and videos, so its callers narrow the result themselves.
  interface NamedSheets {
    '/common/media-sheet': (args: MediaSheetArgs) => readonly (WechatPickedImage | WechatPickedVideo)[]
  }
}
