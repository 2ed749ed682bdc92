import { HeldPress } from '../../comm/held_press'

const holdMs = 500
/** A touch so soon after the list has moved stops it, and means no row. */
const movingMs = 60

export interface PressListener {
  /** Each listener gets the `data-press` of the row that the finger touched. */
  onTap(row: string): void
  onLongPress(row: string): void
}

/**
 * Taps and long presses on the rows of a list. While a finger is down, the list may be scrolled and a row may go to
 * another place: what counts is the row that was touched.
 */
export class ListPresses {
  readonly #held = new HeldPress()
  #pressed: string | undefined
  #movedAt = Number.NEGATIVE_INFINITY

  constructor(private readonly listener: PressListener) {}

  attach(list: HTMLElement): () => void {
    const listening = new AbortController()
    const listen = <Type extends keyof HTMLElementEventMap>(
      type: Type,
      onEvent: (event: HTMLElementEventMap[Type]) => void,
      passive = true,
    ) => list.addEventListener(type, onEvent, { passive, signal: listening.signal })

    let isHeld = false
    listen('scroll', () => {
      this.#movedAt = performance.now()
      this.#letGo()
    })
    listen('pointerdown', (event) => {
      this.#letGo()
      isHeld = false
      const row = rowOf(event)
      const isMoving = performance.now() - this.#movedAt < movingMs
      if (!row || isMoving || !event.isPrimary || event.button !== 0) return
      this.#pressed = row
      this.#held.begin(event, holdMs, () => {
        isHeld = true
        this.#pressed = undefined
        this.listener.onLongPress(row)
      })
    })
    listen('pointermove', (event) => this.#held.move(event))
    listen('pointerup', () => this.#held.end())
    listen('pointercancel', () => this.#letGo())
    // After a long press the finger that leaves must not tap what has opened.
    listen('touchend', (event) => isHeld && event.preventDefault(), false)
    listen('contextmenu', (event) => event.preventDefault(), false)
    listen('click', (event) => {
      const clicked = rowOf(event)
      // A click by the keyboard, known by its `detail` of 0, has no touch before it.
      const row = event.detail === 0 ? clicked : clicked && this.#pressed
      this.#letGo()
      if (row) this.listener.onTap(row)
    })
    return () => {
      listening.abort()
      this.#letGo()
    }
  }

  #letGo(): void {
    this.#held.end()
    this.#pressed = undefined
  }
}

const rowOf = ({ target }: Event): string | undefined =>
  (target as Element).closest<HTMLElement>('[data-press]')?.dataset.press
