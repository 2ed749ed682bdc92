import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import type { Route } from '../../lib_base/routers/route'
import type { CommonPreviewImageItem } from '../../service/media/preview/common_preview_image_item'
import { CommonImagePreviewArgs } from '../../service/media/preview/open_common_image_preview'

/** Pictures shown in full, one at a time. */
export class ImagePreviewLogic extends BaseLogic {
  readonly images: readonly CommonPreviewImageItem[]
  readonly initialIndex: number
  @reactive accessor currentIndex: number
  readonly #route: Route

  constructor(route: Route) {
    super({ viewState: 'idle' })
    const args = route.args instanceof CommonImagePreviewArgs ? route.args : new CommonImagePreviewArgs([], 0)
    this.#route = route
    this.images = args.normalizedImages
    this.initialIndex = args.resolveInitialIndex(this.images.length)
    this.currentIndex = this.initialIndex
  }

  get indicator(): string {
    return this.images.length === 0 ? '0/0' : `${this.currentIndex + 1}/${this.images.length}`
  }

  /** Only the picture that was opened flies back, and only while it is the one shown. */
  get heroTag(): string | undefined {
    return this.currentIndex === this.initialIndex ? this.images[this.initialIndex]?.heroTag : undefined
  }

  readonly leave = (): void => this.#route.close()
}
