import { batch, computed, type ReadonlySignal, signal } from '@preact/signals'
import type { ComponentChild } from 'preact'
import { Lifetime } from '../controller/lifetime'
import { pageComesIn } from '../controller/shared'
import type { PageEntry } from './page_entry'

export type RouteKind = 'page' | 'dialog' | 'sheet'

/** A route comes in, rests, and goes out. Its view stays until it is out of sight. */
export type RoutePhase = 'entering' | 'resting' | 'leaving'

/** What a dialog or sheet shows. Without one it comes from the route table, as pages do. */
export type RouteView = (route: Route) => ComponentChild

export interface RouteOptions {
  readonly kind: RouteKind
  readonly name: string
  readonly args?: unknown
  readonly query?: Readonly<Record<string, string>>
  /** The page that a dialog or sheet belongs to. It goes with that page. */
  readonly page?: Route
  readonly view?: RouteView
  /** A page that stands in no table. */
  readonly entry?: PageEntry
  /** The route takes the place of a page, or of all. */
  readonly isReplacing?: boolean
  /** The `isLocked` of a page's entry. */
  readonly isLocked?: () => boolean
  /** Whether the user may dismiss it: the back key, a tap beside it, a drag. */
  readonly dismissible?: boolean
  /** What a screen reader calls the area around a dialog or sheet. */
  readonly barrierLabel?: string
  /** The result when the user dismisses it by a tap beside it. */
  readonly dismissValue?: unknown
  /** Whether a drag downwards closes a sheet. */
  readonly enableDrag?: boolean
}

/** Where a route stands among the others, as the navigator knows it. */
export interface RouteStack {
  readonly routes: readonly Route[]
  isOnlyPage(route: Route): boolean
  remove(route: Route): void
  /** Whether a route intercepts the back key has changed. */
  followBackKey(): void
}

let lastId = 0

/**
 * One open page, dialog or sheet. It closes itself, at most once, wherever it stands in the stack, and with it
 * ends what it owns: controllers, timers, subscriptions.
 */
export class Route extends Lifetime {
  readonly id = ++lastId
  readonly kind: RouteKind
  readonly name: string
  readonly args: unknown
  readonly query: Readonly<Record<string, string>>
  readonly options: RouteOptions
  /** Settles when the route is gone, however it went. */
  readonly closed: Promise<unknown>
  /** Keeps what this page may share with one that closes now, until its controller is there or it closes itself. */
  readonly comingIn: (() => void) | undefined
  readonly #stack: RouteStack
  readonly #backHandlers: (() => boolean)[] = []
  readonly #isOnTop: ReadonlySignal<boolean>
  readonly #isVisible: ReadonlySignal<boolean>
  readonly #phase = signal<RoutePhase>('entering')
  #settle: (result: unknown) => void = () => {}

  constructor(options: RouteOptions, stack: RouteStack) {
    super()
    this.kind = options.kind
    this.name = options.name
    this.args = options.args
    this.query = options.query ?? {}
    this.options = options
    this.comingIn = options.kind === 'page' ? this.own(pageComesIn()) : undefined
    this.#stack = stack
    this.closed = new Promise((settle) => {
      this.#settle = settle
    })
    this.#isOnTop = computed(() => stack.routes.at(-1) === this)
    this.#isVisible = computed(() => {
      const at = stack.routes.indexOf(this)
      return at >= 0 && !stack.routes.some((other, index) => index > at && other.kind === 'page')
    })
    if (options.isLocked) this.interceptBack(options.isLocked)
  }

  /** Reading it in a view subscribes that view. */
  get phase(): RoutePhase {
    return this.#phase.value
  }

  /** Told by whoever draws the routes. */
  set phase(phase: RoutePhase) {
    this.#phase.value = phase
  }

  get page(): Route | undefined {
    return this.options.page
  }

  get isOpen(): boolean {
    return this.isAlive
  }

  /** Nothing stands above it. Reading it in a view subscribes that view. */
  get isOnTop(): boolean {
    return this.#isOnTop.value
  }

  /** No page covers it; a dialog or sheet may stand above. Views stop their work while it is false. */
  get isVisible(): boolean {
    return this.#isVisible.value
  }

  /** The only page stays: without it the app would be empty. */
  override close(result?: unknown): void {
    if (!this.isAlive || (this.kind === 'page' && this.#stack.isOnlyPage(this))) return
    // In one batch, so that whoever looks at the stack finds this route closed.
    batch(() => {
      this.#stack.remove(this)
      super.close()
    })
    this.#settle(result)
  }

  /**
   * Lets a page or sheet answer for itself when the user wants to leave it. The newest handler is asked first; one that
   * answers true has dealt with it: by staying, or by closing with a result.
   *
   *   route.interceptBack(() => this.isSubmitting)
   */
  interceptBack(handler: () => boolean): () => void {
    this.#backHandlers.push(handler)
    this.#stack.followBackKey()
    return () => {
      const at = this.#backHandlers.lastIndexOf(handler)
      if (at >= 0) this.#backHandlers.splice(at, 1)
      this.#stack.followBackKey()
    }
  }

  get isLocked(): boolean {
    return this.options.isLocked?.() ?? false
  }

  get interceptsBack(): boolean {
    return this.#backHandlers.length > 0
  }

  /** What the system's back key, Escape, a back button and a tap beside a dialog do. */
  back(result?: unknown): void {
    if (this.#backHandlers.toReversed().some((handler) => handler())) return
    if (this.options.dismissible !== false) this.close(result)
  }
}
