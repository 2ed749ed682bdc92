/*
 * Carries one dragged item from the lift to its landing. The constructor measures all items once,
 * puts a copy into the top layer and starts a frame loop, which places the copy under the finger,
 * scrolls the list at its edges and works out the target. `move` only feeds that loop. It ends
 * with `rest`, which lets the copy glide to its place and then cleans up, or with `drop`, which
 * cleans up at once. Boxes stay in the viewport coordinates of the start, so later positions are
 * corrected by how far the list has scrolled.
 */
import { prefersReducedMotion } from '../../../platform/motion/reduced_motion'
import { type Boxes, restAt, shiftInList, targetInGrid, targetInList } from './sort_places'
import css from './sortable.module.css'

interface Finger {
  readonly clientX: number
  readonly clientY: number
}

/** While the item hangs over the list's edge, the list scrolls: by what hangs over, up to this, so many times a second. */
const mostOverEdgePx = 20
const stepsASecond = 50
const restMs = 200

/** An item on its way: a copy follows the finger, above everything else, while the item keeps its place. */
export class DraggedItem {
  readonly #area: HTMLElement
  readonly #layout: 'list' | 'grid'
  readonly #items: ReadonlyMap<number, HTMLElement>
  readonly #boxes: Boxes
  readonly #from: number
  readonly #copy: HTMLElement
  readonly #scroller: HTMLElement
  readonly #scrolledAtFirst: number
  readonly #grip: Finger
  #finger: Finger
  #target: number
  #frame = 0

  constructor(area: HTMLElement, item: HTMLElement, finger: Finger, layout: 'list' | 'grid') {
    this.#area = area
    this.#layout = layout
    this.#grip = finger
    this.#finger = finger
    this.#scroller = scrollerOf(area)
    this.#scrolledAtFirst = this.#scroller.scrollTop
    const items = [...area.querySelectorAll<HTMLElement>('[data-sort]')]
    this.#items = new Map(items.map((each) => [Number(each.dataset.sort), each]))
    // Measured before anything moves: `#aim` shifts the items of a list, and boxes taken later
    // would include those shifts.
    this.#boxes = new Map([...this.#items].map(([index, each]) => [index, each.getBoundingClientRect()]))
    this.#from = Number(item.dataset.sort)
    this.#target = this.#from
    this.#copy = copyOf(item)
    area.append(this.#copy)
    // A popover lies above all pages, and no list cuts it off.
    this.#copy.showPopover()
    area.toggleAttribute('data-sorting', true)
    item.toggleAttribute('data-sort-left', true)
    this.#run(performance.now())
  }

  move(finger: Finger): void {
    // The loop reads this at its next frame, so the list scrolls on even while the finger holds
    // still at the edge.
    this.#finger = finger
  }

  /** The list holds other items by now, or the same in another order. */
  get isOutdated(): boolean {
    const items = [...this.#area.querySelectorAll<HTMLElement>('[data-sort]')]
    // Compares the elements themselves, index by index, so an item drawn anew as another element
    // counts as a change too.
    return (
      items.length !== this.#items.size ||
      items.some((item) => this.#items.get(Number(item.dataset.sort)) !== item)
    )
  }

  /** Brings the copy home, or to the place that it was dropped at. */
  async rest(isDropped: boolean): Promise<{ readonly from: number; readonly to: number }> {
    // Another frame would aim at the finger again and could scroll the list while the copy glides.
    cancelAnimationFrame(this.#frame)
    const from = this.#from
    const to = isDropped ? this.#target : from
    this.#aim(to)
    const { left, top } = restAt(this.#boxes, from, to)
    const own = this.#boxes.get(from)!
    // The copy doesn't scroll with the list, so the scrolled way is taken off: for a place 120px
    // below its own, after 50px of scrolling, it goes to 70px.
    const home = `${left - own.left}px ${top - own.top - this.#scrolled}px`
    const duration = prefersReducedMotion() ? 0 : restMs
    await this.#copy.animate({ translate: home }, { duration, easing: 'ease-out', fill: 'forwards' }).finished
    this.drop()
    return { from, to }
  }

  /** Leaves everything as it was before. */
  drop(): void {
    cancelAnimationFrame(this.#frame)
    this.#copy.remove()
    this.#area.removeAttribute('data-sorting')
    for (const item of this.#items.values()) {
      item.removeAttribute('data-sort-left')
      item.removeAttribute('data-sort-target')
      item.style.translate = ''
    }
  }

  /** How far the list has run since the boxes were measured. */
  get #scrolled(): number {
    return this.#scroller.scrollTop - this.#scrolledAtFirst
  }

  #run(before: number): void {
    const own = this.#boxes.get(this.#from)!
    const x = this.#layout === 'grid' ? this.#finger.clientX - this.#grip.clientX : 0
    const y = this.#finger.clientY - this.#grip.clientY
    this.#copy.style.translate = `${x}px ${y}px`
    const top = own.top + y
    const now = performance.now()
    // Reckoned by elapsed time, so the speed doesn't hang on the frame rate: 10px over the edge
    // for 16ms scrolls 10 * 50 * 16 / 1000 = 8px.
    this.#scroller.scrollTop += (this.#overEdge(top, own.height) * stepsASecond * (now - before)) / 1000

    const { clientX, clientY } = this.#finger
    // A grid goes by the point under the finger, a list by the copy's own top and height. Adding
    // the scrolled way leads back to the measured boxes: after 50px, a finger at 300 counts as
    // 350.
    this.#aim(
      this.#layout === 'grid'
        ? targetInGrid(this.#boxes, this.#from, clientX, clientY + this.#scrolled)
        : targetInList(this.#boxes, this.#from, top + this.#scrolled, own.height),
    )
    this.#frame = requestAnimationFrame(() => this.#run(now))
  }

  #overEdge(top: number, height: number): number {
    const edge = this.#scroller.getBoundingClientRect()
    // Negative above the list and positive below it, so the sign gives the direction of the
    // scroll: a top at 90 in a list that begins at 100 gives -10.
    const over = Math.min(0, top - edge.top) + Math.max(0, top + height - edge.bottom)
    return Math.max(-mostOverEdgePx, Math.min(over, mostOverEdgePx))
  }

  #aim(target: number): void {
    // Runs at each frame, but touches the items only when the target changes.
    if (target === this.#target) return
    this.#target = target
    for (const [index, item] of this.#items) {
      if (this.#layout === 'grid') {
        item.toggleAttribute('data-sort-target', index === target && index !== this.#from)
      } else {
        item.style.translate = `0 ${shiftInList(this.#boxes, this.#from, target, index)}px`
      }
    }
  }
}

function scrollerOf(element: HTMLElement): HTMLElement {
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    const isScroller = /auto|scroll/.test(getComputedStyle(parent).overflowY)
    // An area that may scroll but has room for all its content is passed over for one farther out.
    if (isScroller && parent.scrollHeight > parent.clientHeight) return parent
  }
  return document.documentElement
}

function copyOf(item: HTMLElement): HTMLElement {
  const { left, top, width, height } = item.getBoundingClientRect()
  const copy = document.createElement('div')
  // Unlike an `auto` popover, a manual one isn't closed by a press elsewhere or by Escape.
  copy.popover = 'manual'
  copy.className = css.copy ?? ''
  copy.dataset.sortCopy = ''
  copy.style.cssText = `left: ${left}px; top: ${top}px; width: ${width}px; height: ${height}px`
  copy.append(item.cloneNode(true))
  // The copy lies within the area, so with `data-sort` left on it `isOutdated` would count it as
  // one more item and end the drag.
  for (const each of copy.querySelectorAll('[data-key], [data-sort]')) {
    each.removeAttribute('data-key')
    each.removeAttribute('data-sort')
  }
  return copy
}
