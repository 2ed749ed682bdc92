import { ImageUtils } from '../../../lib_base/image/image_utils'
import { SingleFlight } from '../../../lib_base/util/single_flight'
import type { PictureSize } from '../../../platform/image_edit/picture_edit'
import { sizeAt } from '../../../platform/image_edit/picture_size'
import type { CommonPreviewImageItem } from './common_preview_image_item'

const keyOf = (item: CommonPreviewImageItem) => `${item.sourceType}:${item.normalizedPath}`

/** The sizes of pictures, which say where a tapped one flies to. One that can't be read isn't tried again. */
export class CommonPreviewHeroImageSizeCache {
  static readonly instance = new CommonPreviewHeroImageSizeCache()
  readonly #sizes = new Map<string, PictureSize | undefined>()
  readonly #readings = new SingleFlight<PictureSize | undefined, string>()

  /** Nothing when it isn't known, or not yet. */
  peek(item: CommonPreviewImageItem): PictureSize | undefined {
    return this.#sizes.get(keyOf(item))
  }

  /** Never fails. */
  async resolve(item: CommonPreviewImageItem): Promise<PictureSize | undefined> {
    const key = keyOf(item)
    if (this.#sizes.has(key)) return this.#sizes.get(key)
    return this.#readings.run(async () => {
      const size = await read(item).catch(() => undefined)
      this.#sizes.set(key, size)
      return size
    }, key)
  }
}

async function read({ imageSource }: CommonPreviewImageItem): Promise<PictureSize | undefined> {
  if (!imageSource) return undefined
  const { src, release } = await ImageUtils.open(imageSource)
  return sizeAt(src).finally(release)
}
