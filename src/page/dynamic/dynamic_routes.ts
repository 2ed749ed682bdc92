import type { NamedPageEntry } from '../../lib_base/routers/open_page'
import { asMap, readText } from '../../lib_base/util/record_reader'

export const routes: readonly NamedPageEntry[] = [
  {
    name: '/dynamics/plaza',
    load: async () => (await import('./plaza/dynamic_plaza_page')).dynamicPlazaPage,
  },
  {
    name: '/dynamics/publish',
    load: async () => (await import('./publish/dynamic_publish_page')).dynamicPublishPage,
  },
  {
    name: '/dynamics/detail',
    subjectOf: (args) => readText(asMap(args).dynamicId),
    load: async () => (await import('./detail/dynamic_detail_page')).dynamicDetailPage,
  },
]
