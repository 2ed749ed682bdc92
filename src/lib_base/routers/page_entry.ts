import type { ComponentChild } from 'preact'
import type { BaseLogic } from '../controller/base_logic'
import type { Key } from '../controller/registry'
import type { Route } from './route'

/** A page: its controller, made anew for each opening from that opening's arguments, and its view. */
export interface Page<Logic extends BaseLogic | undefined = BaseLogic | undefined> {
  /** The route closes what this gives. */
  readonly create?: (route: Route) => Logic
  /** Pages that name the same class and tag share one controller: the first makes it, it closes with the last. */
  readonly share?: (route: Route) => { readonly as: Key<Logic>; readonly tag?: string }
  readonly view: (props: { readonly logic: Logic; readonly route: Route }) => ComponentChild
}

// biome-ignore lint/suspicious/noExplicitAny: the table holds pages of every controller
export type AnyPage = Page<any>

export const definePage = <Logic extends BaseLogic | undefined = undefined>(page: Page<Logic>): Page<Logic> =>
  page

/**
 * How a page comes and goes, if it doesn't slide in from the right and go back by a swipe from the left edge. 'own'
 * leaves the motion to the page, which reads `route.phase`. A page that takes another's place fades in over it.
 */
type PageTransition = 'fade' | 'own'

/** One named route. A feature exports its own, each loading its page when it is first opened. */
export interface PageEntry {
  readonly name: string
  readonly load: () => Promise<AnyPage>
  /** What the page is about, when its arguments say more than that: it isn't opened over itself for the same subject. */
  readonly subjectOf?: (args: unknown) => string
  /**
   * While this is true, the user can't leave the page, and no other opens above it or in its place: from the start, also
   * while it loads. Only what closes everything ends that.
   */
  readonly isLocked?: () => boolean
  readonly transition?: PageTransition
  readonly durationMs?: number
  /** The page below stays in sight behind it. */
  readonly seeThrough?: boolean
  /** Of a sheet: what a screen reader calls the area around it. */
  readonly barrierLabel?: string
  /** Of a sheet: whether it follows the finger down and away; true when left out. */
  readonly enableDrag?: boolean
}
