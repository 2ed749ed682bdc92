import type { PageEntry } from '../lib_base/routers/page_entry'
import { AppServiceRegistry } from '../manager/app_service_registry'
import { routeNames } from './route_names'

/**
 * Every feature exports `routes` from its own `<feature>_routes.ts`. A page's name also stands in `<feature>_pages.ts`,
 * with what the page takes and gives back. Nothing else needs to know a new one.
 */
const features = import.meta.glob<{ routes: readonly PageEntry[] }>('../page/*/*_routes.ts', { eager: true })

/** The pages that can open before the app's services are there. */
const needNoServices: readonly string[] = ['/', '/webViewPage']

export class AppRouters {
  /** The named pages in the order of `routeNames`, then the others. */
  static readonly pages = inOrder(Object.values(features).flatMap((feature) => feature.routes))
}

function inOrder(entries: readonly PageEntry[]): readonly PageEntry[] {
  const byName = new Map(entries.map((entry) => [entry.name, entry]))
  if (byName.size < entries.length) throw new Error('two features export a page of the same name')
  const named = routeNames.map((name) => {
    const entry = byName.get(name)
    if (!entry) throw new Error(`no feature exports ${name}`)
    return entry
  })
  return [...named, ...entries.filter(({ name }) => !isNamed(name))].map(withServices)
}

function isNamed(name: string): boolean {
  return (routeNames as readonly string[]).includes(name)
}

/**
 * Which services there are depends on the public configuration, so they are looked at again before each page.
 */
function withServices(entry: PageEntry): PageEntry {
  if (needNoServices.includes(entry.name)) return entry
  const onlyForHome = entry.name === '/home'
  return {
    ...entry,
    async load() {
      const [page] = await Promise.all([entry.load(), AppServiceRegistry.ensureRegistered({ onlyForHome })])
      return page
    },
  }
}
