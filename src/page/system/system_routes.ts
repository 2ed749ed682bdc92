import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  {
    name: '/coming-later',
    load: async () => (await import('../common/coming_later/coming_later_page')).comingLaterPage,
  },
]
