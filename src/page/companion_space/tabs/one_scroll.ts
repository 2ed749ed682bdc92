import { signal } from '@preact/signals'
import type { PageScroll } from '../../../lib_base/widgets/pager/page_scroll'

interface OneScrollParts {
  readonly scroller: HTMLElement
  /** The row of tabs, which sticks to the top. */
  readonly tabRow: HTMLElement
  /** Shows as much of the box as the current page is high. */
  readonly frame: HTMLElement
  /** Holds the pages, each in a child of its own. */
  readonly box: HTMLElement
  readonly pages: PageScroll
}

/**
 * Lets pages of any height that lie side by side scroll as one with what stands above them.
 *
 * Their frame is as high as the page that shows, and between two pages something between. The box itself must not follow:
 * browsers before Chromium 120 would turn the page back under the finger at every change. Once the tab row has reached
 * the top, each page keeps a place of its own: beside the current page the others lie shifted, so that their place
 * shows, and when one of them comes to rest, the scroll takes its place over. Nothing of that can be seen.
 */
export class OneScroll {
  /** The tab row has reached the top. */
  readonly isPinned = signal(false)
  readonly #places = new Map<number, number>()
  #parts: OneScrollParts | undefined
  #sizes: ResizeObserver | undefined
  /** The place in the scroll from which the tab row is pinned. */
  #pinAt = Number.POSITIVE_INFINITY
  #current = 0

  attach(parts: OneScrollParts): () => void {
    this.#parts = parts
    this.#current = parts.pages.index
    this.#sizes = new ResizeObserver(() => this.#measure())
    this.#sizes.observe(parts.scroller)
    const listening = new AbortController()
    const draw = () => this.draw()
    parts.scroller.addEventListener('scroll', draw, { passive: true, signal: listening.signal })
    return () => {
      listening.abort()
      this.#sizes?.disconnect()
      this.#parts = undefined
    }
  }

  /** To call after each drawing, as pages may have come. */
  watchPages(): void {
    for (const page of this.#parts?.box.children ?? []) this.#sizes?.observe(page)
  }

  /** The first whole place at which the tab row is pinned; 0 until that is known. */
  get pinnedFrom(): number {
    return Number.isFinite(this.#pinAt) ? Math.ceil(this.#pinAt) : 0
  }

  /** Another page is what scrolls now. */
  isAside(index: number): boolean {
    return this.isPinned.peek() && index !== this.#current
  }

  rest(index: number): void {
    if (!this.#parts || index === this.#current) return
    const { scrollTop } = this.#parts.scroller
    if (this.isPinned.peek()) this.#places.set(this.#current, scrollTop)
    const place = this.isPinned.peek() ? this.#placeOf(index) : scrollTop
    this.#current = index
    this.draw(place)
    this.#parts.scroller.scrollTop = place
  }

  draw(scrollTop = this.#parts?.scroller.scrollTop ?? 0): void {
    if (!this.#parts) return
    const { scroller, frame, box, pages } = this.#parts
    // A phone whose pixels are no whole parts of these holds the scroll a little beside the place that it was given.
    this.isPinned.value = scrollTop > this.#pinAt - 1
    if (!this.isPinned.peek()) this.#places.clear()
    const shifts = Array.from(box.children, (page, index) => {
      const shift = this.isAside(index) ? scrollTop - this.#placeOf(index) : 0
      ;(page as HTMLElement).style.transform = shift === 0 ? '' : `translateY(${shift}px)`
      return shift
    })
    const ends = shifts.map((shift, index) => shift + (box.children[index] as HTMLElement).offsetHeight)
    const place = Math.max(0, Math.min(pages.place, ends.length - 1))
    const [left = 0, right = 0] = [ends[Math.floor(place)], ends[Math.ceil(place)]]
    // The frame is never so low that the browser would have to scroll back.
    const least = scrollTop + scroller.clientHeight - frame.offsetTop
    frame.style.height = `${Math.max(left + (right - left) * (place % 1), least)}px`
    box.style.height = `${Math.max(...ends, least)}px`
  }

  #placeOf(index: number): number {
    return this.#places.get(index) ?? this.#pinAt
  }

  #measure(): void {
    if (!this.#parts) return
    const { frame, tabRow } = this.#parts
    this.#pinAt = frame.offsetTop - tabRow.offsetHeight - Number.parseFloat(getComputedStyle(tabRow).top)
    this.draw()
  }
}
