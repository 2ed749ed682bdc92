import type { PictureSize } from '../../../platform/image_edit/picture_edit'
import { atRest, type Point, type Pose, PoseLimits, zoomedAround } from './pose'
import { Spring } from './spring'

/** What moves: the picture on the current page, and the row of pages, in points from its start. */
export interface Stand extends Pose {
  readonly row: number
}

export interface GalleryParts {
  readonly count: number
  readonly initialIndex: number
  readonly pageSize: () => PictureSize
  /** The picture's size at rest; undefined while the current page has none. */
  readonly pictureSize: () => PictureSize | undefined
  readonly draw: (stand: Stand, isResting: boolean) => void
  /** A neighbour comes into sight. */
  readonly onTurning: () => void
  readonly onIndex: (index: number) => void
  readonly onClose: () => void
}

/** What the fingers do: turn pages, draw the picture off to close it, or move and enlarge it. */
type Gesture = 'turn' | 'pull' | 'pan' | 'pinch'

const pageGapPx = 16
/** A finger that moves less taps. */
const slackPx = 8
const doubleTapMs = 250
/** Points a millisecond. A finger that leaves faster throws. */
const throwSpeed = 0.3
/** How long a thrown picture goes on. */
const throwMs = 160
/** How much of a drag is followed beyond an end. */
const beyondEnd = 0.35
const still: Point = { x: 0, y: 0 }

/** Moves a gallery with the fingers, and brings it to rest. Places count from the middle of the page. */
export class GalleryMotion {
  #index: number
  #stand: Stand
  #gesture: Gesture | undefined
  readonly #fingers = new Map<number, Point>()
  #travel = still
  #speed = still
  #movedAt = 0
  /** Runs while a tap may still become a double one. */
  #tapTimer: ReturnType<typeof setTimeout> | undefined
  #isSecondTap = false
  readonly #spring = new Spring<keyof Stand>((stand, isOver) => this.#draw(stand, isOver))

  constructor(private readonly parts: GalleryParts) {
    this.#index = parts.initialIndex
    this.#stand = { ...atRest, row: this.#rowOf(this.#index) }
    parts.draw(this.#stand, true)
  }

  get stand(): Stand {
    return this.#stand
  }

  /** The page has another size now. */
  readonly resize = (): void => {
    this.#spring.stop()
    this.#draw({ ...atRest, row: this.#rowOf(this.#index) }, true)
  }

  close(): void {
    this.#spring.stop()
    this.#forgetTap()
  }

  down(id: number, at: Point, time: number): void {
    this.#spring.stop()
    if (this.#fingers.size === 0) {
      this.#gesture = undefined
      this.#travel = still
      this.#speed = still
      this.#movedAt = time
      this.#isSecondTap = this.#tapTimer !== undefined
      this.#forgetTap()
    }
    if (this.#fingers.size < 2) this.#fingers.set(id, at)
    const canPinch = this.#gesture !== 'turn' && this.parts.pictureSize() !== undefined
    if (this.#fingers.size === 2 && canPinch) this.#gesture = 'pinch'
  }

  move(id: number, at: Point, time: number): void {
    if (!this.#fingers.has(id)) return
    const before = this.#grip()
    this.#fingers.set(id, at)
    const now = this.#grip()
    const delta = { x: now.x - before.x, y: now.y - before.y }
    const ms = Math.max(1, time - this.#movedAt)
    this.#speed = { x: (this.#speed.x + delta.x / ms) / 2, y: (this.#speed.y + delta.y / ms) / 2 }
    this.#movedAt = time
    this.#travel = { x: this.#travel.x + delta.x, y: this.#travel.y + delta.y }
    if (!this.#gesture) {
      if (Math.hypot(this.#travel.x, this.#travel.y) < slackPx) return
      this.#gesture = this.#gestureOf(this.#travel)
      if (this.#gesture === 'turn') this.parts.onTurning()
    }
    this.#follow(this.#gesture, delta, now.span / before.span, now)
  }

  up(id: number, time: number, isCancelled = false): void {
    const at = this.#fingers.get(id)
    if (!at) return
    this.#fingers.delete(id)
    if (this.#fingers.size > 0) {
      this.#gesture = 'pan'
      return
    }
    // A finger that rested before it left throws nothing.
    if (isCancelled || time - this.#movedAt > 100) this.#speed = still
    if (this.#gesture === 'turn') this.#finishTurn()
    else if (this.#gesture === 'pull' && this.#isPulledOff()) this.parts.onClose()
    else if (this.#gesture || isCancelled || this.#isTurning) this.#settle()
    else this.#tap(at)
  }

  /** Where the fingers hold the picture, and how far apart they are. */
  #grip(): Point & { readonly span: number } {
    const [a = still, b = a] = [...this.#fingers.values()]
    return { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2, span: Math.hypot(a.x - b.x, a.y - b.y) || 1 }
  }

  #gestureOf({ x, y }: Point): Gesture {
    const isSideways = Math.abs(x) > Math.abs(y)
    const { scale } = this.#stand
    if (scale <= 1.01) return isSideways ? 'turn' : 'pull'
    // An enlarged picture is moved until its edge shows; who goes on from there turns the page.
    const reach = this.#limits()?.reach(scale).x ?? 0
    const isAtEdge = this.#stand.x * Math.sign(x) >= reach - 1
    return isSideways && isAtEdge ? 'turn' : 'pan'
  }

  #follow(gesture: Gesture, delta: Point, spread: number, grip: Point): void {
    const stand = this.#stand
    const { height } = this.parts.pageSize()
    if (gesture === 'turn') {
      const row = stand.row - delta.x
      const isInside = row >= 0 && row <= this.#rowOf(this.parts.count - 1)
      this.#draw({ ...stand, row: isInside ? row : stand.row - delta.x * beyondEnd })
    } else if (gesture === 'pull') {
      const y = stand.y + delta.y
      this.#draw({ ...stand, x: stand.x + delta.x, y, scale: 1 - Math.min(0.4, Math.abs(y) / height) })
    } else if (gesture === 'pan') this.#draw(this.#panned(delta))
    else {
      const moved = this.#panned(delta)
      const { most = 1 } = this.#limits() ?? {}
      const isBeyond = moved.scale * spread < 1 || moved.scale * spread > most
      const scale = moved.scale * (isBeyond ? spread ** beyondEnd : spread)
      this.#draw({ ...moved, ...zoomedAround(grip, moved, scale) })
    }
  }

  #panned(delta: Point): Stand {
    const reach = this.#limits()?.reach(this.#stand.scale) ?? still
    const along = (axis: 'x' | 'y') => {
      const place = this.#stand[axis] + delta[axis]
      const isInside = this.#gesture === 'pinch' || Math.abs(place) <= reach[axis]
      return isInside ? place : this.#stand[axis] + delta[axis] * beyondEnd
    }
    return { ...this.#stand, x: along('x'), y: along('y') }
  }

  /** A finger that came down has stopped the row between two pages. */
  get #isTurning(): boolean {
    return Math.abs(this.#stand.row - this.#rowOf(this.#index)) > 1
  }

  /** The picture was thrown away, or drawn far and not thrown back. */
  #isPulledOff(): boolean {
    const { y } = this.#stand
    const speed = this.#speed.y * Math.sign(y)
    return speed > throwSpeed || (Math.abs(y) > this.parts.pageSize().height / 8 && speed > -throwSpeed)
  }

  #finishTurn(): void {
    const pages = this.#stand.row / this.#rowOf(1)
    const thrown = Math.abs(this.#speed.x) < throwSpeed ? 0 : -Math.sign(this.#speed.x)
    const wanted = thrown === 0 ? Math.round(pages) : thrown > 0 ? Math.ceil(pages) : Math.floor(pages)
    const near = Math.min(Math.max(wanted, this.#index - 1), this.#index + 1)
    this.#turnTo(Math.min(Math.max(near, 0), this.parts.count - 1))
  }

  #turnTo(index: number): void {
    if (index !== this.#index) {
      this.#index = index
      this.#stand = { ...atRest, row: this.#stand.row }
      this.parts.onIndex(index)
    }
    this.#settle()
  }

  /** Lets everything come to rest where it may stay, a thrown picture a little further on. */
  #settle(): void {
    const { x, y, scale } = this.#stand
    const isThrown = this.#gesture === 'pan'
    const speed = isThrown ? this.#speed : still
    const thrown = { x: x + speed.x * throwMs, y: y + speed.y * throwMs, scale }
    const pose = this.#limits()?.nearest(thrown) ?? atRest
    const speeds = this.#gesture === 'turn' ? { row: -this.#speed.x } : speed
    this.#spring.start(this.#stand, { ...pose, row: this.#rowOf(this.#index) }, speeds)
  }

  #tap(at: Point): void {
    if (!this.#isSecondTap) {
      this.#tapTimer = setTimeout(this.parts.onClose, doubleTapMs)
      return
    }
    const limits = this.#limits()
    if (!limits) return
    const isLarge = this.#stand.scale > 1.01
    const pose = isLarge ? atRest : limits.nearest(zoomedAround(at, this.#stand, Math.max(2, limits.cover)))
    this.#spring.start(this.#stand, { ...pose, row: this.#stand.row }, {})
  }

  #forgetTap(): void {
    clearTimeout(this.#tapTimer)
    this.#tapTimer = undefined
  }

  #limits(): PoseLimits | undefined {
    const picture = this.parts.pictureSize()
    return picture && new PoseLimits(picture, this.parts.pageSize())
  }

  #rowOf(index: number): number {
    return index * (this.parts.pageSize().width + pageGapPx)
  }

  #draw(stand: Stand, isResting = false): void {
    this.#stand = stand
    this.parts.draw(stand, isResting)
  }
}
