import { reactive } from '../../../lib_base/controller/reactive'
import type { ImagePreviewLogic } from '../../../logic/common/image_preview_logic'
import type { PictureSize } from '../../../platform/image_edit/picture_edit'
import { CommonPreviewHeroImageSizeCache } from '../../../service/media/preview/common_preview_hero_image_size_cache'
import { findHeroSource } from './common_preview_source_hero'
import { GalleryMotion, type Stand } from './gallery_motion'
import { flightMs, fly, type Place } from './hero_flight'
import { atRest, containedSize, type Pose } from './pose'

/** The gallery's elements: moves them as the fingers say, and flies the opened picture in and out. */
export class GalleryView {
  /** Whether the pages beside the current one are drawn: from the first turn on. */
  @reactive accessor showsNeighbours = false
  /** The picture of the thumbnail that was tapped, to show until its full one is there. */
  readonly thumbnail: HTMLImageElement | undefined
  readonly #logic: ImagePreviewLogic
  readonly #onPull: (share: number) => void
  readonly #pictures = new Map<number, HTMLElement>()
  readonly #sizes = new Map<number, PictureSize>()
  #page: HTMLElement | undefined
  #motion: GalleryMotion | undefined
  /** The opened picture on its way in, and the finger that came down before it was there. */
  #flight: Animation | undefined
  #catcher: number | undefined

  constructor(logic: ImagePreviewLogic, onPull: (share: number) => void) {
    this.#logic = logic
    this.#onPull = onPull
    this.thumbnail = imageIn(findHeroSource(logic.heroTag))
  }

  readonly learnSize = (index: number, size: PictureSize): void => void this.#sizes.set(index, size)

  readonly hold = (index: number, picture: HTMLElement | null): void => {
    if (picture) this.#pictures.set(index, picture)
    else this.#pictures.delete(index)
  }

  /** Begins to move the elements. The result ends it. */
  attach(page: HTMLElement, row: HTMLElement): () => void {
    this.#page = page
    const motion = new GalleryMotion({
      count: this.#logic.images.length,
      initialIndex: this.#logic.initialIndex,
      pageSize: () => this.#pageSize,
      pictureSize: () => (this.#sizes.has(this.#logic.currentIndex) ? this.#sizeAtRest : undefined),
      draw: (stand, isResting) => this.#draw(row, stand, isResting),
      onTurning: () => {
        for (const [index, picture] of this.#pictures) {
          if (index !== this.#logic.currentIndex) picture.style.transform = ''
        }
        this.showsNeighbours = true
      },
      onIndex: (index) => {
        this.#logic.currentIndex = index
      },
      onClose: this.#logic.leave,
    })
    this.#motion = motion
    const observer = new ResizeObserver(motion.resize)
    observer.observe(page)
    return () => {
      observer.disconnect()
      motion.close()
    }
  }

  /** Takes every pointer event of the gallery. Who catches a picture in flight has it at once; that is no tap. */
  readonly follow = ({ type, pointerId, clientX, clientY, timeStamp }: PointerEvent): void => {
    const motion = this.#motion
    const page = this.#page?.getBoundingClientRect()
    if (!motion || !page) return
    const at = { x: clientX - page.x - page.width / 2, y: clientY - page.y - page.height / 2 }
    if (type === 'pointerdown') {
      this.#catcher = this.#flight?.playState === 'running' ? pointerId : undefined
      this.#flight?.cancel()
      this.#page?.setPointerCapture(pointerId)
      motion.down(pointerId, at, timeStamp)
    } else if (type === 'pointermove') motion.move(pointerId, at, timeStamp)
    else motion.up(pointerId, timeStamp, type === 'pointercancel' || pointerId === this.#catcher)
  }

  /** The opened picture comes from its thumbnail, or appears. */
  comeIn(): void {
    const picture = this.#pictures.get(this.#logic.currentIndex)
    if (!picture) return
    const from = this.#thumbnailPlace()
    const flight = from
      ? fly(picture, this.#sizeAtRest, this.#pageSize, from, this.#place(atRest))
      : picture.animate([{ opacity: 0 }, {}], { duration: flightMs, easing: 'ease-out' })
    flight.onfinish = () => flight.cancel()
    flight.oncancel = () => {
      picture.style.willChange = ''
    }
    this.#flight = flight
  }

  /** The picture goes from where the finger left it. */
  goOut(): void {
    const picture = this.#pictures.get(this.#logic.currentIndex)
    if (!picture || !this.#motion) return
    this.#motion.close()
    const to = this.#thumbnailPlace()
    if (to) fly(picture, this.#sizeAtRest, this.#pageSize, this.#place(this.#motion.stand), to)
    else picture.animate([{}, { opacity: 0 }], { duration: flightMs, easing: 'ease-out', fill: 'forwards' })
  }

  #draw(row: HTMLElement, { x, y, scale, row: along }: Stand, isResting: boolean): void {
    row.style.transform = `translateX(${-along}px)`
    const picture = this.#pictures.get(this.#logic.currentIndex)
    if (picture) {
      picture.style.transform = `translate(${x}px, ${y}px) scale(${scale})`
      // While it moves it is drawn as it is; once it rests, as sharp as it can be.
      picture.style.willChange = isResting ? '' : 'transform'
    }
    this.#onPull(scale < 1 ? Math.min(1, (2 * Math.abs(y)) / this.#pageSize.height) : 0)
  }

  get #pageSize(): PictureSize {
    return { width: this.#page?.clientWidth ?? 0, height: this.#page?.clientHeight ?? 0 }
  }

  /** The size of the current picture at rest. Until the picture is there, the thumbnail tells its shape. */
  get #sizeAtRest(): PictureSize {
    const { currentIndex, images } = this.#logic
    const item = images[currentIndex]
    const { naturalWidth: width = 0, naturalHeight: height = 0 } = this.thumbnail ?? {}
    const known = item && CommonPreviewHeroImageSizeCache.instance.peek(item)
    return containedSize(this.#sizes.get(currentIndex) ?? known ?? { width, height }, this.#pageSize)
  }

  #place({ x, y, scale }: Pose): Place {
    const { width, height } = this.#sizeAtRest
    return { x, y, width: width * scale, height: height * scale, radius: 0 }
  }

  /** Where the tapped thumbnail lies; undefined while it is out of sight. */
  #thumbnailPlace(): Place | undefined {
    const source = findHeroSource(this.#logic.heroTag)
    const page = this.#page?.getBoundingClientRect()
    if (!source || !page) return undefined
    const box = source.getBoundingClientRect()
    const isInSight =
      box.width > 0 &&
      box.right > page.left &&
      box.left < page.right &&
      box.bottom > page.top &&
      box.top < page.bottom
    if (!isInSight) return undefined
    return {
      x: box.x + box.width / 2 - page.x - page.width / 2,
      y: box.y + box.height / 2 - page.y - page.height / 2,
      width: box.width,
      height: box.height,
      radius: this.#logic.images[this.#logic.initialIndex]?.heroBorderRadius ?? 0,
    }
  }
}

const imageIn = (element: Element | undefined): HTMLImageElement | undefined =>
  element instanceof HTMLImageElement ? element : (element?.querySelector('img') ?? undefined)
