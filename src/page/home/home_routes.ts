import type { PageEntry } from '../../lib_base/routers/page_entry'

export const routes: readonly PageEntry[] = [
  { name: '/home', load: async () => (await import('./home_page')).homePage },
]
