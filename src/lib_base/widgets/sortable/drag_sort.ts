import { HeldPress } from '../../comm/held_press'
import { DraggedItem } from './dragged_item'

export interface SortOptions {
  /** In a list the others make room; in a grid the tile below the finger is marked. */
  readonly layout: 'list' | 'grid'
  /** How long the finger holds still before the item is lifted. */
  readonly holdMs: number
  readonly disabled: boolean
  /** The item was dropped at another place, counted without it. */
  readonly onSort: (from: number, to: number) => void
}

/** Lets the items of an area, marked with `data-sort` and their index, be dragged to other places after a long press. */
export class DragSort {
  options!: SortOptions
  readonly #press = new HeldPress()
  #dragged: DraggedItem | undefined
  #hasDragged = false
  #isResting = false

  attach(area: HTMLElement): () => void {
    const listening = new AbortController()
    const listen = <Type extends keyof HTMLElementEventMap>(
      type: Type,
      onEvent: (event: HTMLElementEventMap[Type]) => void,
      options?: AddEventListenerOptions,
    ) => area.addEventListener(type, onEvent, { ...options, signal: listening.signal })

    listen('pointerdown', (event) => this.#hold(area, event))
    listen('pointermove', (event) => this.#move(event))
    listen('pointerup', () => this.#letGo(true))
    listen('pointercancel', () => this.#letGo(false))
    // Keeps the browser from scrolling while the finger drags an item.
    listen('touchmove', (event) => this.#dragged && event.preventDefault(), { passive: false })
    // Keeps away what a long press brings up otherwise: menus, and the browser's own dragging of pictures.
    listen('contextmenu', (event) => (this.#press.isWaiting || this.#dragged) && event.preventDefault())
    listen('dragstart', (event) => event.preventDefault())
    // The click at the end of a drag isn't one. A click by the keyboard is known by its `detail` of 0.
    listen('click', (event) => this.#hasDragged && event.detail > 0 && event.stopPropagation(), {
      capture: true,
    })
    return () => {
      listening.abort()
      this.#letGo(false)
    }
  }

  /** To be called after each drawing: a drag ends when the list has other items than it began with. */
  check(): void {
    if (!this.#dragged?.isOutdated) return
    this.#dragged.drop()
    this.#dragged = undefined
  }

  #hold(area: HTMLElement, event: PointerEvent): void {
    this.#hasDragged = false
    if (!event.isPrimary || event.button !== 0) {
      this.#letGo(false)
      return
    }
    const item = (event.target as Element).closest<HTMLElement>('[data-sort]')
    if (this.options.disabled || this.#isResting || !item) return
    this.#press.begin(event, this.options.holdMs, () => {
      this.#hasDragged = true
      area.setPointerCapture(event.pointerId)
      this.#dragged = new DraggedItem(area, item, event, this.options.layout)
    })
  }

  #move(event: PointerEvent): void {
    if (this.#dragged) {
      // Tells a list that can be pulled to refresh to leave this drag alone.
      event.preventDefault()
      this.#dragged.move(event)
    } else this.#press.move(event)
  }

  async #letGo(isDropped: boolean): Promise<void> {
    this.#press.end()
    const dragged = this.#dragged
    if (!dragged) return
    this.#dragged = undefined
    this.#isResting = true
    const { from, to } = await dragged.rest(isDropped)
    this.#isResting = false
    if (from !== to && !dragged.isOutdated) this.options.onSort(from, to)
  }
}
