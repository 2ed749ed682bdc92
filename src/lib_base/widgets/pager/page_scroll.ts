import { glide } from '../list/glide'

export interface PageScrollListener {
  /** Where the pages stand, between two while they move: 1.5 is half way from the second to the third. */
  onMove?(place: number): void
  /** A finger has brought another page to rest. Those that `goTo` passes or reaches aren't told of. */
  onTurn?(index: number): void
  /** A page rests, however it came. */
  onRest?(index: number): void
}

/**
 * Pages that stand still for so long rest. Older browsers say so later, and some never do when something has covered the
 * pages between two places.
 */
const pauseMs = { inPlace: 50, between: 500 }

/** Moves pages that lie side by side in a box: with the finger, which the browser follows, and by themselves. */
export class PageScroll {
  #index: number
  #box!: HTMLElement
  #isGliding = false
  /** They go to `index` as soon as a swipe has come to its end. */
  #isWaiting = false
  /** When they last moved, if they haven't come to rest. */
  #movedAt = Number.NEGATIVE_INFINITY
  #stop = () => {}

  constructor(
    initialIndex: number,
    private readonly listener: PageScrollListener,
  ) {
    this.#index = initialIndex
  }

  /** The page that rested last, or that is on its way by itself. */
  get index(): number {
    return this.#index
  }

  get place(): number {
    const pageWidth = this.#box.scrollWidth / Math.max(1, this.#box.childElementCount)
    return pageWidth > 0 ? this.#box.scrollLeft / pageWidth : this.#index
  }

  /** The page that shows most, or the one that the pages go to by themselves. */
  get nearest(): number {
    return this.#isGliding || this.#isWaiting ? this.#index : Math.round(this.place)
  }

  attach(box: HTMLElement): () => void {
    this.#box = box
    box.scrollLeft = this.#leftOf(this.#index)
    const listening = new AbortController()
    const on = (type: string, run: () => void) =>
      box.addEventListener(type, run, { passive: true, signal: listening.signal })
    on('scroll', () => {
      this.#movedAt = performance.now()
      this.listener.onMove?.(this.place)
    })
    on('scrollend', () => this.#rest())
    on('pointerdown', () => this.#takeOver())
    return () => {
      listening.abort()
      this.#stop()
    }
  }

  goTo(index: number, durationMs = 0): void {
    if (this.#isGliding && index === this.#index) return
    // The browser brings a swipe to its end, whatever else moves the pages.
    const pause = Math.abs(this.place - Math.round(this.place)) < 0.01 ? pauseMs.inPlace : pauseMs.between
    this.#isWaiting = !this.#isGliding && performance.now() - this.#movedAt < pause
    this.#index = index
    this.#stop()
    if (this.#isWaiting) {
      const frame = requestAnimationFrame(() => this.goTo(index, durationMs))
      this.#stop = () => cancelAnimationFrame(frame)
      return
    }
    const [from, to] = [this.#box.scrollLeft, this.#leftOf(index)]
    // The browser's snapping would draw the box to the nearest page all the time.
    this.#box.style.scrollSnapType = 'none'
    this.#isGliding = true
    this.#stop = glide(
      this.#box,
      durationMs,
      (left) => {
        this.#box.scrollLeft = to + (from - to) * left
      },
      () => {
        this.#isGliding = false
        this.#box.style.scrollSnapType = ''
        if (this.#index !== index) return
        // A finger may have ended the glide early: then the page is put in its place, not held between two.
        this.#box.scrollLeft = to
        this.listener.onRest?.(index)
      },
    )
  }

  /** Who touches the pages before they go where a tap sent them stays with what shows. */
  #takeOver(): void {
    if (!this.#isWaiting) return
    this.#stop()
    this.#isWaiting = false
    this.listener.onMove?.(this.place)
  }

  #leftOf(index: number): number {
    return (this.#box.scrollWidth / Math.max(1, this.#box.childElementCount)) * index
  }

  #rest(): void {
    this.#movedAt = Number.NEGATIVE_INFINITY
    if (this.#isGliding || this.#isWaiting) return
    const index = Math.round(this.place)
    const isAnother = index !== this.#index
    this.#index = index
    if (isAnother) this.listener.onTurn?.(index)
    this.listener.onRest?.(index)
  }
}
