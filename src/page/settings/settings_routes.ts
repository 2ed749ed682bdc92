import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/settings/blacklist', load: async () => (await import('./blacklist_page')).blacklistPage },
]
