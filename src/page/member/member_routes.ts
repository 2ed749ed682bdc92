/*
 * Names the member level page's route, importing its code only on demand.
 */
import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/member/level', load: async () => (await import('./member_level_page')).memberLevelPage },
]
