import { signal } from '@preact/signals'
import type { ComponentChild } from 'preact'

export type RouteKind = 'page' | 'dialog' | 'sheet'

/** What a dialog or sheet shows; pages come from the route table. */
export type RouteView = (route: Route) => ComponentChild

export interface RouteOptions {
  readonly kind: RouteKind
  readonly name: string
  readonly args?: unknown
  readonly query?: Readonly<Record<string, string>>
  /** The page that a dialog or sheet belongs to. It goes with that page. */
  readonly page?: Route
  readonly view?: RouteView
  /** Whether the system's back key may close it. */
  readonly closesOnBack?: boolean
}

let lastId = 0

/** One open page, dialog or sheet. It closes itself, at most once, wherever it stands in the stack. */
export class Route {
  readonly id = ++lastId
  readonly kind: RouteKind
  readonly name: string
  readonly args: unknown
  readonly query: Readonly<Record<string, string>>
  readonly page: Route | undefined
  readonly view: RouteView | undefined
  readonly closesOnBack: boolean
  /** Settles when the route is gone, however it went. */
  readonly closed: Promise<unknown>
  readonly #open = signal(true)
  readonly #backHandlers: (() => boolean)[] = []
  readonly #remove: (route: Route) => void
  #settle: (result: unknown) => void = () => {}

  constructor(options: RouteOptions, remove: (route: Route) => void) {
    this.kind = options.kind
    this.name = options.name
    this.args = options.args
    this.query = options.query ?? {}
    this.page = options.page
    this.view = options.view
    this.closesOnBack = options.closesOnBack ?? true
    this.#remove = remove
    this.closed = new Promise((settle) => {
      this.#settle = settle
    })
  }

  get isOpen(): boolean {
    return this.#open.value
  }

  close(result?: unknown): void {
    if (!this.#open.peek()) return
    this.#open.value = false
    this.#remove(this)
    this.#settle(result)
  }

  /** The newest handler is asked first; one that answers true has dealt with the back key itself. */
  interceptBack(handler: () => boolean): () => void {
    this.#backHandlers.push(handler)
    return () => {
      const at = this.#backHandlers.lastIndexOf(handler)
      if (at >= 0) this.#backHandlers.splice(at, 1)
    }
  }

  back(): void {
    if (this.#backHandlers.toReversed().some((handler) => handler())) return
    if (this.closesOnBack) this.close()
  }
}
