/*
 * Ties /report to its page through a dynamic import, so the page's module is loaded when load is
 * called.
 */
import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/report', load: async () => (await import('./report_page')).reportPage },
]
