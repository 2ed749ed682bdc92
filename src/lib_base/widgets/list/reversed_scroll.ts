import type { ReversedListController } from '../../controller/reversed_list_controller'
import { DrawnRows } from './drawn_rows'
import { glide } from './glide'

const rideMs = 220
const tapMs = 50
/** More rows in the time of a ride are a flood, too fast for the eye. */
const mostRiding = 8
/** Safari before 27 doesn't hold what is read in its place. */
const browserHoldsPlace = CSS.supports('overflow-anchor', 'auto')

export interface ReversedScrollOptions {
  readonly nearEnd?: number
  readonly loadAhead?: number
  readonly onReachTop?: () => unknown
  readonly onDrag?: () => void
}

/**
 * The scrolling of a reversed list. Its `scrollTop` is 0 at the end and negative above. What comes in rides to the end
 * by scrolling: browsers forget at times that rows which they have animated take taps again.
 */
export class ReversedScroll {
  options: ReversedScrollOptions = {}
  readonly drawn: DrawnRows
  readonly #controller: ReversedListController
  #list!: HTMLElement
  #isTouched = false
  #isDragged = false
  #releasing: ReturnType<typeof setTimeout> | undefined
  /** The list goes up, also by itself once a finger has thrown it. */
  #isLeaving = false
  #isLoading = false
  /** The list rides to its end. A finger holds it up, and it goes on afterwards. */
  #isRiding = false
  #stopRide = () => {}
  #fromEnd = 0
  /** What a reader further up has in view. */
  #read: Element | undefined
  #readFromEnd = 0
  /** How many rows have come in the time of a ride, and when the last one did. */
  #recent = 0
  #cameAt = 0

  constructor(controller: ReversedListController, redraw: () => void) {
    this.#controller = controller
    this.drawn = new DrawnRows(() => this.#list, redraw)
  }

  attach(list: HTMLElement): () => void {
    this.#list = list
    const listening = new AbortController()
    const options = { passive: true, signal: listening.signal }
    const on = (type: string, run: (event: Event) => void) => list.addEventListener(type, run, options)
    const released = () => this.#release()
    on('pointerup', released)
    on('touchstart', ({ target }) => {
      this.#touch(true)
      // A row may be gone before the finger leaves it. Only the row itself hears of the touch's end then.
      for (const end of ['touchend', 'touchcancel']) target!.addEventListener(end, released, options)
    })
    on('touchmove', () => this.#drag())
    on('wheel', () => this.#drag())
    on('scroll', () => {
      this.#isLeaving = -list.scrollTop > this.#fromEnd
      this.#scrolled()
    })
    on('scrollend', () => {
      this.#isLeaving = false
    })
    // Whoever is at the end stays there when a picture grows or the keyboard comes.
    const sizes = new ResizeObserver(() => {
      list.toggleAttribute('data-short', list.scrollHeight <= list.clientHeight)
      this.drawn.measure()
      if (this.#isFollowing && !this.#isRiding) this.#move(0)
    })
    sizes.observe(list)
    sizes.observe(list.firstElementChild!)
    const detach = this.#controller.attach((glides) => this.#ride(-list.scrollTop, glides ? 2 : 0))
    // A list that is drawn anew stands at its end.
    this.#scrolled()
    return () => {
      listening.abort()
      sizes.disconnect()
      detach()
      clearTimeout(this.#releasing)
      this.#stopRide()
    }
  }

  /** Before the rows are drawn: how many there are now, and how many of them are new at the end. */
  rowsCome(all: number, came = 0): void {
    const now = performance.now()
    this.#recent = came + this.#recent * Math.max(0, 1 - (now - this.#cameAt) / rideMs)
    this.#cameAt = now
    if (this.#isFollowing && !this.#isTouched) this.drawn.atEnd(all, this.#isFlood)
    else this.drawn.furtherUp(all, came)
    this.#read = this.#controller.isAtEnd ? undefined : this.#lastInView()
    this.#readFromEnd = this.#heightFrom(this.#read)
  }

  /** After the rows are drawn. The count is undefined when the list shows something else now. */
  rowsCame(count: number | undefined): void {
    if (count === undefined) this.#controller.newRowCount = 0
    else if (!this.#isFollowing) this.#controller.newRowCount += count
    else if (count > 0 && !this.#isDragged) this.#follow(count)
    // The browser keeps the row that is read in place. Once that is gone, it takes another after a movement.
    if (this.#read?.isConnected === false) this.#list.scrollTop -= 1
    else if (!browserHoldsPlace) this.#list.scrollTop -= this.#heightFrom(this.#read) - this.#readFromEnd
    if (!this.#isFlood) this.drawn.reachUp()
  }

  /** The last row in view. Before the first rows are drawn there is no list yet. */
  #lastInView(): Element | undefined {
    const rows = [...(this.#list?.firstElementChild?.children ?? [])]
    return rows.findLast((row) => row.getBoundingClientRect().top < this.#list.getBoundingClientRect().bottom)
  }

  /** From the upper edge of a row to the end of the list. */
  #heightFrom(row: Element | undefined): number {
    if (!row) return 0
    return row.parentElement!.getBoundingClientRect().bottom - row.getBoundingClientRect().top
  }

  get #isFlood(): boolean {
    return this.#recent > mostRiding
  }

  /** Who begins to leave the end isn't pulled back by what comes in. */
  get #isFollowing(): boolean {
    if (!this.#controller.isAtEnd || this.#isRiding) return this.#controller.isAtEnd
    return !(this.#isTouched || this.#isLeaving) || this.#list.scrollTop >= -1
  }

  #touch(isTouched: boolean): void {
    clearTimeout(this.#releasing)
    this.#isTouched = isTouched
    this.#isDragged = false
    this.#scrolled()
  }

  /** A tap's click comes just after the finger has gone, and before a ride that it held up goes on. */
  #release(): void {
    clearTimeout(this.#releasing)
    this.#releasing = setTimeout(() => {
      this.#touch(false)
      if (this.#isRiding) this.#ride(this.#fromEnd)
    }, tapMs)
  }

  /** A finger or a mouse's wheel draws the list. One too short to scroll asks for earlier rows only here. */
  #drag(): void {
    this.#stopRide()
    this.#isRiding = false
    if (!this.#isDragged && this.#isTouched) this.options.onDrag?.()
    this.#isDragged = this.#isTouched
    this.#reachUp()
  }

  #scrolled(): void {
    this.#fromEnd = -this.#list.scrollTop
    if (this.#isRiding) return
    this.#controller.reached(this.#fromEnd <= (this.options.nearEnd ?? 48))
    if (this.#fromEnd > 1) this.#reachUp()
  }

  async #reachUp(): Promise<void> {
    const { onReachTop, loadAhead = 24 } = this.options
    if (!this.drawn.areAll) return this.drawn.reachUp()
    if (!onReachTop || this.#isLoading || this.drawn.above > loadAhead) return
    this.#isLoading = true
    try {
      await onReachTop()
    } finally {
      this.#isLoading = false
    }
  }

  /**
   * New rows push what is in view up, and the list rides after them, in one ride with those that come meanwhile. Under a
   * finger, which may be about to tap somebody, nothing moves until it has gone.
   */
  #follow(count: number): void {
    if (this.#isFlood && !this.#isTouched) {
      this.#ride(this.#fromEnd, 0)
      return
    }
    const body = this.#list.firstElementChild!
    const before = body.children[body.children.length - count - 1]?.getBoundingClientRect().bottom
    const { top, bottom } = body.getBoundingClientRect()
    const way = this.#fromEnd + bottom - (before ?? top)
    if (this.#isTouched) {
      this.#isRiding = true
      this.#move(way)
    } else this.#ride(way)
  }

  /** To the end from so far above it, but from no more than so many heights of the list. */
  #ride(way: number, most = 1): void {
    this.#stopRide()
    if (way <= 0) return
    const from = Math.min(way, most * this.#list.clientHeight)
    this.#isRiding = from > 0
    this.#stopRide = glide(this.#list, from > 0 ? rideMs : 0, (left) => this.#move(from * left))
  }

  #move(fromEnd: number): void {
    this.#fromEnd = fromEnd
    if (fromEnd === 0) this.#isRiding = false
    if (this.#list.scrollTop !== -fromEnd) this.#list.scrollTop = -fromEnd
  }
}
