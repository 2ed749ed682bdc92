import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  {
    name: '/gift/sheet',
    load: async () => (await import('./sheet/gift_sheet')).giftSheet,
    barrierLabel: '送礼物',
  },
]
