import { prefersReducedMotion } from '../../../platform/motion/reduced_motion'
import type { ReversedListController } from '../../controller/reversed_list_controller'
import { scrollToStart } from './scroll_to_start'

const moveMs = 220

export interface ReversedScrollOptions {
  readonly nearEnd?: number
  readonly loadAhead?: number
  readonly onReachTop?: () => unknown
  readonly onDrag?: () => void
}

/** The scrolling of a reversed list. Its `scrollTop` is 0 at the end and negative above. */
export class ReversedScroll {
  options: ReversedScrollOptions = {}
  readonly #controller: ReversedListController
  #list!: HTMLElement
  #isTouched = false
  #isDragged = false
  #isReturning = false
  #isLoading = false

  constructor(controller: ReversedListController) {
    this.#controller = controller
  }

  attach(list: HTMLElement): () => void {
    this.#list = list
    const listening = new AbortController()
    const on = (type: string, run: () => void) =>
      list.addEventListener(type, run, { passive: true, signal: listening.signal })
    on('pointerdown', () => {
      this.#isReturning = false
    })
    on('touchstart', () => this.#touch(true))
    on('touchend', () => this.#touch(false))
    on('touchcancel', () => this.#touch(false))
    on('touchmove', () => this.#drag())
    on('wheel', () => this.#drag())
    on('scroll', () => this.#scrolled())
    // Whoever is at the end stays there when a picture grows or the keyboard comes.
    const sizes = new ResizeObserver(() => {
      list.toggleAttribute('data-short', list.scrollHeight <= list.clientHeight)
      if (this.#isFollowing && !this.#isReturning) list.scrollTop = 0
    })
    sizes.observe(list)
    sizes.observe(list.firstElementChild!)
    const detach = this.#controller.attach((glides) => {
      this.#isReturning = glides && list.scrollTop < -1
      if (glides) scrollToStart(list, moveMs)
      else list.scrollTop = 0
    })
    // A list that is drawn anew stands at its end.
    this.#scrolled()
    return () => {
      listening.abort()
      sizes.disconnect()
      detach()
    }
  }

  /** The list has so many new rows at its end; undefined when it shows something else now. */
  rowsCame(count: number | undefined): void {
    if (count === undefined) this.#controller.newRowCount = 0
    else if (count === 0) return
    else if (!this.#isFollowing) this.#controller.newRowCount += count
    else if (!this.#isReturning) this.#slideIn(count)
  }

  /** A finger that begins to leave the end isn't pulled back by what comes in. */
  get #isFollowing(): boolean {
    return this.#controller.isAtEnd && !(this.#isTouched && this.#list.scrollTop < -1)
  }

  #touch(isTouched: boolean): void {
    this.#isTouched = isTouched
    this.#isDragged = false
    this.#scrolled()
  }

  /** The finger draws the list, which may also be too short to scroll. */
  #drag(): void {
    this.#isReturning = false
    if (!this.#isDragged && this.#isTouched) this.options.onDrag?.()
    this.#isDragged = this.#isTouched
    this.#loadOlder()
  }

  #scrolled(): void {
    const { scrollTop } = this.#list
    if (scrollTop >= -1) this.#isReturning = false
    if (this.#isReturning) return
    this.#controller.reached(-scrollTop <= (this.options.nearEnd ?? 48))
    if (scrollTop < -1) this.#loadOlder()
  }

  async #loadOlder(): Promise<void> {
    const { onReachTop, loadAhead = 24 } = this.options
    const { scrollTop, scrollHeight, clientHeight } = this.#list
    if (!onReachTop || this.#isLoading || scrollHeight - clientHeight + scrollTop > loadAhead) return
    this.#isLoading = true
    try {
      await onReachTop()
    } finally {
      this.#isLoading = false
    }
  }

  #slideIn(count: number): void {
    if (prefersReducedMotion()) return
    const body = this.#list.firstElementChild as HTMLElement
    const first = body.children[body.children.length - count] as HTMLElement
    const height = Math.min(
      body.getBoundingClientRect().bottom - first.getBoundingClientRect().top,
      this.#list.clientHeight,
    )
    body.animate([{ translate: `0 ${height}px` }, { translate: '0' }], {
      duration: moveMs,
      easing: 'cubic-bezier(0.215, 0.61, 0.355, 1)',
      composite: 'add',
    })
  }
}
