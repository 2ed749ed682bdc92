import { ImageUtils } from '../../../lib_base/image/image_utils'
import type { ImageSource } from '../../../lib_base/util/image_source'
import { record } from '../../../lib_base/util/record'

export type CommonPreviewImageSourceType = 'network' | 'file' | 'asset'

/** One picture to look at in full. */
export class CommonPreviewImageItem extends record<{
  readonly sourceType: CommonPreviewImageSourceType
  /** A web address, the path of a file on this device or, for an asset, its id in the photo library. */
  readonly path: string
  /** Where the picture of an asset comes from. */
  readonly assetImageProvider?: ImageSource
  /** The tag that its thumbnail's `CommonPreviewSourceHero` has as well. Without one the picture doesn't fly. */
  readonly heroTag?: string
  /** The thumbnail's corner radius. */
  readonly heroBorderRadius?: number
}>() {
  get isValid(): boolean {
    return (
      this.normalizedPath !== '' && (this.sourceType !== 'asset' || this.assetImageProvider !== undefined)
    )
  }

  get normalizedPath(): string {
    return this.path.trim()
  }

  get normalizedItem(): CommonPreviewImageItem {
    return this.copyWith({ path: this.normalizedPath })
  }

  /** Undefined for an address that names no picture. */
  get imageSource(): ImageSource | undefined {
    const path = this.normalizedPath
    if (this.sourceType === 'asset') return this.assetImageProvider
    return this.sourceType === 'file' ? { kind: 'file', path } : ImageUtils.resolveImageProvider(path)
  }
}
