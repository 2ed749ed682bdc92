import { prefersReducedMotion } from '../../../platform/motion/reduced_motion'
import { logger } from '../../log/x_log'
import {
  type Bounds,
  boundsOf,
  type Dock,
  type DraggableFloatWidgetBaseConfig,
  dockAt,
  placeOfDock,
  type Screen,
  type Size,
  startOf,
} from './float_bounds'

export type DraggableFloatWidgetState = 'show' | 'dragInProgress' | 'autoAttachInProgress'

interface Point {
  readonly x: number
  readonly y: number
}

/** A finger that moved less may still be tapping what is in the window. */
const slopPx = 6

const text = ({ x, y }: Point) => `(${x.toFixed(1)}, ${y.toFixed(1)})`

const css = ({ x, y }: Point) => `translate(${x}px, ${y}px)`

/** Moves a floating window's element: follows the finger, then glides home; stays on a screen that changes. */
export class FloatingWindow {
  readonly #element: HTMLElement
  readonly #size: Size
  readonly #config: DraggableFloatWidgetBaseConfig
  readonly #listening = new AbortController()
  readonly #resizes = new ResizeObserver(() => this.#fit())
  #state: DraggableFloatWidgetState = 'show'
  #screen: Screen
  #bounds: Bounds
  /** Where the user wants it. A screen that is low for a while, as with a keyboard, doesn't change that. */
  #dock: Dock
  #at: Point
  #grip: Point | undefined
  #hasDragged = false
  /** In pixels a second. */
  #velocity: Point = { x: 0, y: 0 }
  #movedAt = 0

  constructor(element: HTMLElement, size: Size, config: DraggableFloatWidgetBaseConfig) {
    this.#element = element
    this.#size = size
    this.#config = config
    this.#screen = screenAround(element)
    this.#bounds = boundsOf(config, size, this.#screen)
    this.#dock = startOf(config, this.#bounds)
    this.#at = placeOfDock(this.#dock, this.#bounds)
    this.#draw()
    if (element.offsetParent) this.#resizes.observe(element.offsetParent)
    const listen = (type: string, listener: (event: PointerEvent) => void, capture = false) =>
      element.addEventListener(type, listener as EventListener, { capture, signal: this.#listening.signal })
    listen('pointerdown', (event) => this.#grab(event))
    // The click at the end of a drag isn't one. A click by the keyboard is known by its `detail` of 0.
    listen('click', (event) => this.#hasDragged && event.detail > 0 && event.stopPropagation(), true)
    const tell = (how: (velocity: string, offset: string) => string) => () => this.#letGo(how)
    const end = tell((velocity, offset) => {
      return `drag End! DraggableDetails(wasAccepted: false, velocity: ${velocity}, offset: ${offset})`
    })
    listen('pointerup', end)
    // When what was dragged is gone, no pointerup comes here, but a move without a button.
    listen('pointermove', (event) => (event.buttons === 0 ? end() : this.#drag(event)))
    listen(
      'pointercancel',
      tell((velocity, offset) => `drag Canceled! {velocity: ${velocity}, offset: ${offset}}`),
    )
  }

  close(): void {
    this.#listening.abort()
    this.#resizes.disconnect()
  }

  #fit(): void {
    this.#screen = screenAround(this.#element)
    this.#bounds = boundsOf(this.#config, this.#size, this.#screen)
    if (this.#state === 'show') this.#glide()
  }

  /** The window keeps the pointer from the start: a mouse may leave it with its first step. */
  #grab(event: PointerEvent): void {
    this.#hasDragged = false
    if (!event.isPrimary || this.#state !== 'show') return
    ;(event.target as Element).setPointerCapture(event.pointerId)
    this.#grip = { x: event.clientX - this.#at.x, y: event.clientY - this.#at.y }
  }

  #drag(event: PointerEvent): void {
    if (!this.#grip) return
    const to = { x: event.clientX - this.#grip.x, y: event.clientY - this.#grip.y }
    if (this.#state === 'show') {
      if (Math.hypot(to.x - this.#at.x, to.y - this.#at.y) < slopPx) return
      this.#hasDragged = true
      this.#enter('dragInProgress')
    }
    const ms = event.timeStamp - this.#movedAt
    if (ms > 0)
      this.#velocity = { x: (1000 * (to.x - this.#at.x)) / ms, y: (1000 * (to.y - this.#at.y)) / ms }
    this.#movedAt = event.timeStamp
    this.#at = to
    this.#draw()
  }

  #letGo(how: (velocity: string, offset: string) => string): void {
    this.#grip = undefined
    if (this.#state !== 'dragInProgress') return
    if (this.#config.debug) logger.debug(how(text(this.#velocity), text(this.#at)))
    this.#dock = dockAt(this.#at.x, this.#at.y, this.#size, this.#screen)
    this.#glide()
  }

  #glide(): void {
    const from = this.#at
    this.#at = placeOfDock(this.#dock, this.#bounds)
    this.#draw()
    if (from.x === this.#at.x && from.y === this.#at.y) {
      this.#enter('show')
      return
    }
    this.#enter('autoAttachInProgress')
    const duration = prefersReducedMotion() ? 0 : this.#config.animDurationMs
    const glide = this.#element.animate([{ transform: css(from) }, { transform: css(this.#at) }], {
      duration,
    })
    glide.onfinish = () => {
      this.#enter('show')
      // The screen may have changed while the window glided.
      this.#fit()
    }
  }

  #draw(): void {
    this.#element.style.transform = css(this.#at)
  }

  #enter(state: DraggableFloatWidgetState): void {
    if (state === this.#state) return
    this.#state = state
    if (this.#config.debug) logger.debug(`current state: ${state}`)
  }
}

/** The layer that the window moves in, and the parts of it that the system covers. */
function screenAround(element: HTMLElement): Screen {
  const layer = element.offsetParent ?? document.documentElement
  const style = getComputedStyle(element)
  const length = (name: string) => Number.parseFloat(style.getPropertyValue(name)) || 0
  return {
    width: layer.clientWidth,
    height: layer.clientHeight,
    safeTop: length('--safe-top'),
    safeBottom: length('--safe-bottom'),
  }
}
