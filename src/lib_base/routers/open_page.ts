import type { WebViewPageArguments } from '../model/web_view_page_route_args'
import { BaseRouters } from './base_routers'
import { appNavigator } from './navigator'
import type { PageEntry } from './page_entry'
import type { Route } from './route'

/**
 * Every named page: what it takes and what it gives back. A feature adds its own pages, a line each, in
 * `src/model/<feature>/<feature>_pages.ts`:
 *
 *   declare module '../../lib_base/routers/open_page' {
 *     interface NamedPages {
 *       '/dynamics/detail': (args: DynamicDetailRouteArgs) => void
 *     }
 *   }
 *
 *   await openPage('/dynamics/detail', { dynamicId })
 */
export interface NamedPages {
  '/webViewPage': (args: WebViewPageArguments) => void
}

/** The same for sheets that several features show. Their pages stand in the route tables, as all others do. */
// biome-ignore lint/suspicious/noEmptyInterface: features fill it
export interface NamedSheets {}

export type PageName = keyof NamedPages

/** An entry of a feature's `routes`. */
export interface NamedPageEntry extends PageEntry {
  readonly name: PageName | keyof NamedSheets
}

export interface OpenPageOptions {
  /** Opens it although a page of the same name is on top. */
  readonly allowDuplicates?: boolean
}

export interface OpenSheetOptions {
  /** The page it belongs to, and goes with; the top one when left out. */
  readonly page?: Route
  /** In place of the sheet's own. */
  readonly barrierLabel?: string
}

type Signature = (args: never) => unknown
type Opening<S extends Signature, Options extends readonly unknown[] = []> =
  Parameters<S> extends [infer Args] ? [args: Args, ...Options] : [args?: Parameters<S>[0], ...Options]
type Result<S extends Signature> = Promise<ReturnType<S> | undefined>

/** Opens a page on top. Settles when that page is gone, however it went, with the result that it gave. */
export function openPage<Name extends PageName>(
  name: Name,
  ...[args, options]: Opening<NamedPages[Name], [options?: OpenPageOptions]>
): Result<NamedPages[Name]> {
  return appNavigator.push(name, args, options)
}

/** Loads the code of a page that will probably be opened next. The page itself tells of a failure. */
export function preparePage(name: PageName): void {
  BaseRouters.find(name)
    .load()
    .catch(() => {})
}

/** Opens a page in the place of the old one, whatever has come on top of that; of the top one when left out. */
export function openPageInstead<Name extends PageName>(
  name: Name,
  ...[args, old]: Opening<NamedPages[Name], [old?: Route]>
): Result<NamedPages[Name]> {
  return appNavigator.replace(name, args, old)
}

/**
 * Goes back to the page of that name, from the given page or the top one. When there is none below, the page opens in
 * that one's place.
 */
export function backToPage<Name extends PageName>(
  name: Name,
  ...[args, from]: Opening<NamedPages[Name], [from?: Route]>
): void {
  appNavigator.backTo(name, args, from)
}

/** Closes everything, and opens the page as the only one. */
export function openOnlyPage<Name extends PageName>(
  name: Name,
  ...[args]: Opening<NamedPages[Name]>
): Result<NamedPages[Name]> {
  return appNavigator.replaceAll(name, args)
}

/** Shows a sheet over a page. Settles when it is gone, with the result that it gave. */
export function openSheet<Name extends keyof NamedSheets>(
  name: Name,
  ...[args, options]: Opening<NamedSheets[Name], [options?: OpenSheetOptions]>
): Result<NamedSheets[Name]> {
  const { barrierLabel, enableDrag } = BaseRouters.find(name)
  return appNavigator.show<ReturnType<NamedSheets[Name]>>({
    kind: 'sheet',
    name,
    args,
    page: options?.page,
    barrierLabel: options?.barrierLabel ?? barrierLabel,
    enableDrag,
  }).result
}
