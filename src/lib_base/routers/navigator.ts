import { batch, signal } from '@preact/signals'
import { type BackStack, noBackStack } from '../../platform/history/back_stack'
import { BaseRouters } from './base_routers'
import { OverlayLayer } from './overlay_layer'
import type { PageEntry } from './page_entry'
import { Route, type RouteOptions, type RouteStack } from './route'

export interface ModalOptions extends Omit<RouteOptions, 'kind' | 'name' | 'entry' | 'query'> {
  readonly kind: 'dialog' | 'sheet'
  readonly name?: string
}

export interface NavigatorObserver {
  pushed?(route: Route): void
  /** The top route closed. */
  popped?(route: Route): void
  /** A route closed below others, or with the whole stack. */
  removed?(route: Route): void
  replaced?(old: Route, opened: Route): void
}

/** What pages, dialogs and sheets are open, as one stack. */
export class AppNavigator implements RouteStack {
  readonly #routes = signal<readonly Route[]>([])
  readonly #observers: NavigatorObserver[] = []
  /** Small windows above all pages. */
  readonly overlays = new OverlayLayer()
  #back: BackStack = noBackStack
  /** While one page takes another's place, observers hear of that as a whole, not of each step. */
  #isReplacing = false

  /** Bottom first. Reading it in a view subscribes that view. */
  get routes(): readonly Route[] {
    return this.#routes.value
  }

  get top(): Route | undefined {
    return this.#routes.value.at(-1)
  }

  get topPage(): Route | undefined {
    return topPage(this.#routes.value)
  }

  useBackStack(back: BackStack): void {
    this.#back = back
    back.onBack(() => this.back())
    this.followBackKey()
  }

  observe(observer: NavigatorObserver): void {
    this.#observers.push(observer)
  }

  /**
   * Opens a page by its path, or one that stands in no table. The result is there when the page is gone. Pushing what
   * is on top already does nothing; the same page of something else opens. When the page lies right below and names its
   * subject, this goes back to it: from a chat to its person's page, and to the chat again. Nothing opens above a locked
   * page.
   */
  async push<R = unknown>(
    page: string | PageEntry,
    args?: unknown,
    options: { readonly allowDuplicates?: boolean } = {},
  ): Promise<R | undefined> {
    const [top, below] = this.#routes.peek().toReversed().filter(isPage)
    if (top?.isLocked) return undefined
    const place = { ...placeOf(page), args }
    if (!options.allowDuplicates) {
      if (top && showsSame(top, place)) return undefined
      if (below && entryOf(place).subjectOf && showsSame(below, place)) {
        top?.back()
        return undefined
      }
    }
    return this.#open(this.#pageRoute(page, args)) as Promise<R | undefined>
  }

  /** Closes everything, each with no result, and opens the page as the only one. */
  async replaceAll<R = unknown>(page: string | PageEntry, args?: unknown): Promise<R | undefined> {
    const old = this.#routes.peek()
    const route = this.#pageRoute(page, args, true)
    this.#set([route])
    this.#tell((observer) => observer.pushed?.(route))
    for (const gone of old.toReversed()) gone.close()
    return route.closed as Promise<R | undefined>
  }

  /**
   * Opens the page in the place of another, wherever that lies; of the top one when left out. The other closes with no
   * result. Nothing opens in the place of a page that is gone.
   */
  async replace<R = unknown>(
    page: string | PageEntry,
    args?: unknown,
    old = topPage(this.#routes.peek()),
  ): Promise<R | undefined> {
    if (!old) return this.push<R>(page, args)
    if (!old.isOpen || old.isLocked) return undefined
    const route = this.#pageRoute(page, args, true)
    const routes = this.#routes.peek()
    this.#set(routes.toSpliced(routes.indexOf(old) + 1, 0, route))
    this.#isReplacing = true
    old.close()
    this.#isReplacing = false
    this.#tell((observer) => observer.replaced?.(old, route))
    return route.closed as Promise<R | undefined>
  }

  /**
   * Goes back from a page to the next one of that name below it: what lies between closes, and what has come on top
   * meanwhile stays. When there is none, the page opens in the place of the one that it was left from.
   */
  backTo(name: string, args?: unknown, from = topPage(this.#routes.peek())): void {
    const routes = this.#routes.peek()
    const end = from ? routes.indexOf(from) + 1 : 0
    const isTarget = (route: Route, at: number) => at < end && route.kind === 'page' && route.name === name
    const target = routes.findLastIndex(isTarget)
    if (target < 0) void this.replace(name, args, from)
    else {
      batch(() => {
        for (const route of routes.slice(target + 1, end)) route.close()
      })
    }
  }

  /** Shows a dialog or sheet above everything. Without any page there is nothing to show it over. */
  show<R = unknown>(
    options: ModalOptions,
  ): { readonly route: Route | undefined; readonly result: Promise<R | undefined> } {
    const page = options.page ?? topPage(this.#routes.peek())
    if (!page?.isOpen) return { route: undefined, result: Promise.resolve(undefined) }
    const route = new Route({ ...options, name: options.name ?? '', page }, this)
    return { route, result: this.#open(route) as Promise<R | undefined> }
  }

  /** What the system's back key does. */
  back(): void {
    this.#routes.peek().at(-1)?.back()
    this.followBackKey()
  }

  followBackKey(): void {
    this.#back.setDepth(this.#depth())
  }

  #pageRoute(page: string | PageEntry, args: unknown, isReplacing = false): Route {
    const place = { ...placeOf(page), args }
    const { isLocked } = entryOf(place)
    return new Route({ kind: 'page', ...place, isReplacing, isLocked }, this)
  }

  #open(route: Route): Promise<unknown> {
    this.#set([...this.#routes.peek(), route])
    this.#tell((observer) => observer.pushed?.(route))
    return route.closed
  }

  isOnlyPage(route: Route): boolean {
    return this.#routes.peek().every((other) => other === route || other.kind !== 'page')
  }

  /** Told by the route when it closes. */
  remove(route: Route): void {
    const routes = this.#routes.peek()
    const isTop = routes.at(-1) === route
    this.#set(routes.filter((other) => other !== route))
    if (!this.#isReplacing) {
      this.#tell((observer) => (isTop ? observer.popped?.(route) : observer.removed?.(route)))
    }
    for (const other of routes) if (other.page === route) other.close()
  }

  #tell(say: (observer: NavigatorObserver) => void): void {
    for (const observer of this.#observers) say(observer)
  }

  #set(routes: readonly Route[]): void {
    this.#routes.value = routes
    this.followBackKey()
  }

  /** How often the back key stays in the app: on the first page it leaves, unless that page intercepts it. */
  #depth(): number {
    const [first, ...others] = this.#routes.peek()
    return others.length + (first?.interceptsBack ? 1 : 0)
  }
}

const isPage = ({ kind }: Route) => kind === 'page'
const topPage = (routes: readonly Route[]) => routes.findLast(isPage)

type Place = Pick<RouteOptions, 'name' | 'entry' | 'query' | 'args'>

function placeOf(page: string | PageEntry): Place {
  if (typeof page !== 'string') return { name: page.name, entry: page }
  const [name = '', ...query] = page.split('?')
  return { name, query: Object.fromEntries(new URLSearchParams(query.join('?'))) }
}

const showsSame = ({ options }: Route, place: Place): boolean =>
  options.name === place.name && options.entry === place.entry && subjectOf(options) === subjectOf(place)

const entryOf = ({ name, entry }: Place) => entry ?? BaseRouters.find(name)

/** What a page is about. What isn't data, such as a function, makes no difference. */
const subjectOf = (place: Place): string =>
  entryOf(place).subjectOf?.(place.args) ?? JSON.stringify([place.query ?? {}, place.args ?? {}])

export const appNavigator = new AppNavigator()
