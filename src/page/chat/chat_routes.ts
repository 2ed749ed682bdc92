import type { NamedPageEntry } from '../../lib_base/routers/open_page'
import { buildImChatDetailLogicTag, ImChatRouteArgs } from '../../model/im/im_chat_route_args'

export const routes: readonly NamedPageEntry[] = [
  {
    name: '/chat/detail',
    load: async () => (await import('./chat_detail_page')).chatDetailPage,
    // Whoever opens it may know more or less of the other one.
    subjectOf: (args) => buildImChatDetailLogicTag(args instanceof ImChatRouteArgs ? args : undefined),
  },
]
