import type { PageEntry } from '../../lib_base/routers/page_entry'

export const routes: readonly PageEntry[] = [
  { name: '/coming-later', load: async () => (await import('../common/coming_later_page')).comingLaterPage },
]
