/**
 * How many rows of a reversed list are drawn, from the newest on: those in view and some above, and more as soon as the
 * reader goes up.
 */
export class DrawnRows {
  count = 20
  #all = 0
  #inView = 10
  readonly #list: () => HTMLElement
  readonly #redraw: () => void

  constructor(list: () => HTMLElement, redraw: () => void) {
    this.#list = list
    this.#redraw = redraw
  }

  get areAll(): boolean {
    return this.count >= this.#all
  }

  /** What is drawn above the rows in view, in pixels. */
  get above(): number {
    const { scrollTop, scrollHeight, clientHeight } = this.#list()
    return scrollHeight - clientHeight + scrollTop
  }

  /** For a reader at the end: the list has so many rows now. Of a flood nobody reads more than is in view. */
  atEnd(all: number, isFlood: boolean): void {
    this.#all = all
    this.count = isFlood ? 2 * this.#inView : Math.max(12, 3 * this.#inView)
  }

  /** The same for a reader further up, from whom nothing is taken away. */
  furtherUp(all: number, came: number): void {
    this.#all = all
    this.count += came
  }

  /** The list has another size, or its rows have. */
  measure(): void {
    const { clientHeight, firstElementChild } = this.#list()
    const height = firstElementChild!.clientHeight
    if (height === 0) return
    this.#inView = 1 + Math.floor((Math.min(this.count, this.#all) * clientHeight) / height)
    if (height < clientHeight) this.reachUp()
  }

  /** Draws older ones before they come in view. */
  reachUp(): void {
    if (this.areAll || this.above > this.#list().clientHeight) return
    this.count += 2 * this.#inView
    this.#redraw()
  }
}
