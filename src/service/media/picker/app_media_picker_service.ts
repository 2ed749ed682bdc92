import type { Route } from '../../../lib_base/routers/route'
import type { AppMediaPickScene, WechatPickedImage, WechatPickedVideo } from './picked_media'

export interface PickSingleImageOptions {
  /** The page that asks. When it closes meanwhile, nothing is picked. */
  readonly page: Route | undefined
  readonly scene: AppMediaPickScene
  /** On the button that ends the picking, such as "完成". */
  readonly confirmLabel: string
  /** From 0 to 100, for the system's own picker. */
  readonly imageQuality?: number
}

export interface PickImagesOptions extends PickSingleImageOptions {
  readonly maxAssets: number
}

export type PickVideosOptions = Omit<PickImagesOptions, 'imageQuality'>
export type CaptureImageOptions = Pick<PickSingleImageOptions, 'page' | 'scene'>

/**
 * The one way to get the user's pictures and videos. It asks for the permission and says itself why it was
 * refused. When the user picks nothing, the result is empty; that is no failure.
 */
export abstract class AppMediaPickerService {
  abstract pickImages(options: PickImagesOptions): Promise<readonly WechatPickedImage[]>
  abstract pickSingleImage(options: PickSingleImageOptions): Promise<WechatPickedImage | undefined>
  abstract pickVideos(options: PickVideosOptions): Promise<readonly WechatPickedVideo[]>
  abstract captureImage(options: CaptureImageOptions): Promise<WechatPickedImage | undefined>
}
