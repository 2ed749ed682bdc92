import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/chat/detail', load: async () => (await import('./chat_detail_page')).chatDetailPage },
]
