import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/feedback', load: async () => (await import('./feedback_page')).feedbackPage },
]
