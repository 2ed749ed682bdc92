import { signal } from '@preact/signals'
import type { PageEntry } from './page_entry'
import type { Route } from './route'

/**
 * Where a route's view stands: out of sight at the side it comes from, in its place, or behind the page above it.
 * Going from one to another is the transition.
 */
type Stance = 'away' | 'here' | 'behind'

export interface Card {
  readonly route: Route
  /** A page's entry in the table. */
  readonly entry: PageEntry | undefined
  readonly stance: Stance
  /** The page in front, whose motion this one answers. */
  readonly front: PageEntry | undefined
  /** Still on the stack; else on its way out. */
  readonly isOpen: boolean
  /** Its view is there, so that it may come in. */
  readonly isReady: boolean
  /** It rests behind a page, and costs nothing. */
  readonly isHidden: boolean
}

/** What is drawn: the open routes, and those on their way out. */
export class RouteStage {
  readonly #cards = signal<readonly Card[]>([])
  /** Pages that were seen to go: they don't come back into sight, whatever comes next. */
  readonly #gone = new WeakSet<Route>()
  #isHeld = false

  /** Bottom first. Reading it in a view subscribes that view. */
  get cards(): readonly Card[] {
    return this.#cards.value
  }

  /** Takes the routes as they are now. Those that are gone stay drawn until they are out of sight. */
  show(routes: readonly Route[], entryOf: (route: Route) => PageEntry | undefined): void {
    const old = this.#cards.peek()
    const newCard = (route: Route) => ({
      route,
      entry: route.kind === 'page' ? entryOf(route) : undefined,
      isOpen: true,
      // The first page is simply there.
      isReady: old.length === 0,
      isHidden: false,
    })
    // What is on its way out keeps its place, and what is new may stand below others.
    const rest = [...routes]
    const kept = old.flatMap((card) => {
      const at = rest.indexOf(card.route)
      if (at < 0) return card.isHidden ? [] : [{ ...card, isOpen: false }]
      return [
        ...rest
          .splice(0, at + 1)
          .slice(0, -1)
          .map(newCard),
        { ...card, isOpen: true },
      ]
    })
    this.#arrange([...kept, ...rest.map(newCard)])
  }

  /** The route's view is there: it comes in. */
  ready(route: Route): void {
    this.#arrange(
      this.#cards.peek().map((card) => (card.route === route ? { ...card, isReady: true } : card)),
    )
  }

  /** The browser has drawn the cards as they are now. */
  drawn(): void {
    for (const { route, isOpen, stance } of this.#cards.peek()) {
      if (!isOpen && stance === 'away') this.#gone.add(route)
    }
  }

  /** Whether a page stands below this one. */
  hasBehind(route: Route): boolean {
    return this.#behind(route) >= 0
  }

  /** Shows what lies behind a page for as long as a finger holds the page aside. */
  hold(route: Route): void {
    this.#isHeld = true
    const cards = this.#cards.peek()
    const from = this.#behind(route)
    const to = cards.findIndex((card) => card.route === route)
    this.#cards.value = cards.map((card, index) =>
      index >= from && index < to ? { ...card, isHidden: false } : card,
    )
  }

  release(): void {
    this.#isHeld = false
    this.#cards.value = [...this.#cards.peek()]
  }

  /** Nothing moves any more: what went is dropped, what is covered is hidden. */
  settle(): void {
    if (this.#isHeld) return
    const cards = this.#cards.peek()
    const staying = cards.filter((card) => card.isOpen || card.stance === 'here')
    for (const { route, isOpen, stance } of staying) if (isOpen && stance !== 'away') route.phase = 'resting'
    if (staying.length === cards.length && cards.every((card) => card.isHidden === isCovered(card))) return
    this.#cards.value = staying.map((card) => ({ ...card, isHidden: isCovered(card) }))
  }

  /** The index of the next open page below this one; -1 when there is none. */
  #behind(route: Route): number {
    const cards = this.#cards.peek()
    const at = cards.findIndex((card) => card.route === route)
    return cards.findLastIndex((card, index) => index < at && card.route.kind === 'page' && card.isOpen)
  }

  #arrange(cards: readonly Omit<Card, 'stance' | 'front'>[]): void {
    const arranged: Card[] = []
    let front: Omit<Card, 'stance' | 'front'> | undefined
    for (const card of cards.toReversed()) {
      const stance = this.#gone.has(card.route) ? 'away' : stanceOf(card, front)
      arranged.push({ ...card, stance, front: front?.entry, isHidden: card.isHidden && stance === 'behind' })
      if (!card.isOpen) card.route.phase = 'leaving'
      else if (card.route.kind === 'page' && (card.isReady || !front)) front = card
    }
    this.#cards.value = arranged.reverse()
  }
}

const isCovered = ({ stance, front }: Card): boolean => stance === 'behind' && !front?.seeThrough

function stanceOf(
  { route, isOpen, isReady }: Pick<Card, 'route' | 'isOpen' | 'isReady'>,
  front: Pick<Card, 'isReady'> | undefined,
): Stance {
  if (!isOpen && route.kind !== 'page') return 'away'
  if (front?.isReady) return 'behind'
  // A page that goes while another comes stays until that one covers it.
  if (!isOpen) return front ? 'here' : 'away'
  return isReady ? 'here' : 'away'
}
