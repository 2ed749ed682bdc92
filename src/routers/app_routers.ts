import type { PageEntry } from '../lib_base/routers/page_entry'
import { routeNames } from './route_names'

/** Every feature exports `routes` from its own `<feature>_routes.ts`; nothing else needs to know a new page. */
const features = import.meta.glob<{ routes: readonly PageEntry[] }>('../page/*/*_routes.ts', { eager: true })

/** A name whose feature isn't there yet opens a page that says so. */
const comingLater = (name: string): PageEntry => ({
  name,
  load: async () => (await import('../page/system/coming_later_page')).comingLaterPage,
})

export class AppRouters {
  /** The app's named pages, in the order of `routeNames`. */
  static readonly pages: readonly PageEntry[] = inOrder(
    Object.values(features).flatMap((feature) => feature.routes),
  )
}

function inOrder(entries: readonly PageEntry[]): readonly PageEntry[] {
  const byName = new Map(entries.map((entry) => [entry.name, entry]))
  if (byName.size < entries.length) throw new Error('two features export a page of the same name')
  const named = routeNames.map((name) => byName.get(name) ?? comingLater(name))
  return [...named, ...entries.filter((entry) => !(routeNames as readonly string[]).includes(entry.name))]
}
