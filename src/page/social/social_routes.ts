/*
 * Registers the follow and visit record pages by path, and imports their code when they are
 * loaded.
 */
import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/social/follows', load: async () => (await import('./follow_relation_page')).followRelationPage },
  { name: '/social/visit-records', load: async () => (await import('./visit_record_page')).visitRecordPage },
]
