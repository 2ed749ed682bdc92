import type { NamedPageEntry } from '../../lib_base/routers/open_page'
import { buildImChatDetailLogicTag, ImChatRouteArgs } from '../../model/im/im_chat_route_args'

export const routes: readonly NamedPageEntry[] = [
  {
    name: '/chat/detail',
    load: async () => (await import('./chat_detail_page')).chatDetailPage,
    // The arguments may tell more or less of the other one: the chat is told by whom it is with.
    subjectOf: (args) => buildImChatDetailLogicTag(args instanceof ImChatRouteArgs ? args : undefined),
  },
]
