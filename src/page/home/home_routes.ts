import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/home', load: async () => (await import('./home_page')).homePage },
]
