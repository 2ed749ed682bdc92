import { signal } from '@preact/signals'
import { type BackStack, noBackStack } from '../../platform/history/back_stack'
import { Route, type RouteView } from './route'

export interface ModalOptions {
  readonly kind: 'dialog' | 'sheet'
  readonly view: RouteView
  readonly name?: string
  /** The page it belongs to; the top one when left out. */
  readonly page?: Route
  readonly closesOnBack?: boolean
}

/** What pages, dialogs and sheets are open, as one stack. */
export class AppNavigator {
  readonly #routes = signal<readonly Route[]>([])
  #back: BackStack = noBackStack

  /** Bottom first. Reading it in a view subscribes that view. */
  get routes(): readonly Route[] {
    return this.#routes.value
  }

  get top(): Route | undefined {
    return this.#routes.value.at(-1)
  }

  get topPage(): Route | undefined {
    return this.#routes.value.findLast((route) => route.kind === 'page')
  }

  useBackStack(back: BackStack): void {
    this.#back = back
    back.onBack(() => this.back())
    back.setDepth(this.#depth())
  }

  /** The result is there when the page is gone. Pushing the name of the page on top does nothing. */
  async push<R = unknown>(
    path: string,
    args?: unknown,
    options: { allowDuplicates?: boolean } = {},
  ): Promise<R | undefined> {
    const { name, query } = readPath(path)
    if (!options.allowDuplicates && this.#topPage()?.name === name) return undefined
    return this.#open(new Route({ kind: 'page', name, args, query }, this.#remove)) as Promise<R | undefined>
  }

  /** Closes everything, each with no result, and opens the page as the only one. */
  async replaceAll<R = unknown>(path: string, args?: unknown): Promise<R | undefined> {
    const { name, query } = readPath(path)
    const old = this.#routes.peek()
    const route = new Route({ kind: 'page', name, args, query }, this.#remove)
    this.#set([route])
    for (const gone of old.toReversed()) gone.close()
    return route.closed as Promise<R | undefined>
  }

  /** Opens the page in the place of the top one. */
  async replace<R = unknown>(path: string, args?: unknown): Promise<R | undefined> {
    const old = this.#topPage()
    const opened = this.push<R>(path, args, { allowDuplicates: true })
    old?.close()
    return opened
  }

  /** Shows a dialog or sheet above everything. Without any page there is nothing to show it over. */
  show<R = unknown>(
    options: ModalOptions,
  ): { readonly route: Route | undefined; readonly result: Promise<R | undefined> } {
    const page = options.page ?? this.#topPage()
    if (!page?.isOpen) return { route: undefined, result: Promise.resolve(undefined) }
    const route = new Route({ ...options, name: options.name ?? '', page }, this.#remove)
    return { route, result: this.#open(route) as Promise<R | undefined> }
  }

  /** What the system's back key does. */
  back(): void {
    this.#routes.peek().at(-1)?.back()
    this.#back.setDepth(this.#depth())
  }

  #open(route: Route): Promise<unknown> {
    this.#set([...this.#routes.peek(), route])
    return route.closed
  }

  readonly #remove = (route: Route): void => {
    const routes = this.#routes.peek()
    if (!routes.includes(route)) return
    this.#set(routes.filter((other) => other !== route))
    for (const other of routes) if (other.page === route) other.close()
  }

  #topPage(): Route | undefined {
    return this.#routes.peek().findLast((route) => route.kind === 'page')
  }

  #set(routes: readonly Route[]): void {
    this.#routes.value = routes
    this.#back.setDepth(this.#depth())
  }

  #depth(): number {
    return Math.max(0, this.#routes.peek().length - 1)
  }
}

function readPath(path: string): { name: string; query: Record<string, string> } {
  const at = path.indexOf('?')
  if (at < 0) return { name: path, query: {} }
  return { name: path.slice(0, at), query: Object.fromEntries(new URLSearchParams(path.slice(at + 1))) }
}

export const navigator = new AppNavigator()
