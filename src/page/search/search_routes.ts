/*
 * Registers '/search' with a loader that imports the page on demand.
 */
import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/search', load: async () => (await import('./search_page')).searchPage },
]
