/*
 * Registers the companion list under its path and imports the page when it is loaded.
 */
import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  {
    name: '/home/skill-companions',
    load: async () => (await import('./skill_companion_list_page')).skillCompanionListPage,
  },
]
