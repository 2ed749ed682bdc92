import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  {
    name: '/gift/records',
    load: async () => (await import('./records/gift_record_page')).giftRecordPage,
  },
  {
    name: '/gift/sheet',
    load: async () => (await import('./sheet/gift_sheet')).giftSheet,
    barrierLabel: '送礼物',
  },
]
