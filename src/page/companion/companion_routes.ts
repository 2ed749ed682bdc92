import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  {
    name: '/companion/skill-management/detail/promotion',
    load: async () => (await import('./promotion_page')).companionSkillPromotionPage,
  },
]
