import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  {
    name: '/chat/conversations',
    load: async () => (await import('./conversation_list_page')).conversationListPage,
  },
]
