import { openPage } from '../../../lib_base/routers/open_page'
import { CommonPreviewHeroImageSizeCache } from './common_preview_hero_image_size_cache'
import { CommonPreviewImageItem } from './common_preview_image_item'

export class CommonImagePreviewArgs {
  constructor(
    readonly images: readonly CommonPreviewImageItem[],
    readonly initialIndex: number,
  ) {}

  get normalizedImages(): readonly CommonPreviewImageItem[] {
    return this.images.filter((item) => item.isValid).map((item) => item.normalizedItem)
  }

  resolveInitialIndex(count: number): number {
    return Math.max(0, Math.min(this.initialIndex, count - 1))
  }
}

/**
 * Shows pictures in full, one at a time. The index counts only those that can be shown. Settles when the user has
 * closed them, at once when there is nothing to show.
 */
export async function openCommonImagePreview(
  items: readonly CommonPreviewImageItem[],
  { initialIndex = 0 }: { readonly initialIndex?: number } = {},
): Promise<void> {
  const images = new CommonImagePreviewArgs(items, initialIndex).normalizedImages
  if (images.length === 0) return
  const flying = images.filter((item) => item.heroTag !== undefined)
  const sizes = CommonPreviewHeroImageSizeCache.instance
  for (const item of flying) if (item.sourceType === 'network') void sizes.resolve(item)
  await Promise.all(flying.filter((item) => item.sourceType === 'file').map((item) => sizes.resolve(item)))
  await openPage('/common/image-preview', new CommonImagePreviewArgs(images, initialIndex))
}

interface TappedThumbnail {
  readonly index: number
  readonly heroTag: string
  readonly heroBorderRadius?: number
}

const openThumbnails =
  (sourceType: 'network' | 'file') =>
  (paths: readonly string[], { index, ...flight }: TappedThumbnail): Promise<void> =>
    openCommonImagePreview(
      paths.map((path, at) => new CommonPreviewImageItem({ sourceType, path, ...(at === index && flight) })),
      { initialIndex: index },
    )

/** Shows pictures of the network in full. The tapped one flies out of its thumbnail. */
export const openNetworkImages = openThumbnails('network')
/** The same for pictures on this device. */
export const openLocalImages = openThumbnails('file')
