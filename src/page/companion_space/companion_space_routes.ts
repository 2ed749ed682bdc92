import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/companion/space', load: async () => (await import('./companion_space_page')).companionSpacePage },
]
