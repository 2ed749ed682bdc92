import type { PageEntry } from '../../lib_base/routers/page_entry'

export const routes: readonly PageEntry[] = [
  { name: '/', load: async () => (await import('./startup_page')).startupPage },
]
