/*
 * Adds the chat paths to NamedPages; only the detail page takes arguments.
 */
import type { ImChatRouteArgs } from '../im/im_chat_route_args'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    /** The home's message tab. */
    '/chat/conversations': () => void
    '/chat/detail': (args: ImChatRouteArgs) => void
  }
}
