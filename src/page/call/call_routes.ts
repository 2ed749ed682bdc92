/*
 * Lists the call page by name, its code behind a dynamic import.
 */
import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  {
    name: '/call/session',
    load: async () => (await import('./call_session_page')).callSessionPage,
    transition: 'fade',
  },
]
