/*
 * Maps the paths of a companion's workbench to their pages. Each `load` imports its module on
 * demand and resolves to the page object exported there, so the list itself pulls in no page code.
 * The paths look nested, but the list is flat: every entry carries its whole path and stands for a
 * page of its own.
 */
import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  {
    name: '/companion/recent-orders',
    load: async () => (await import('./recent_orders/recent_orders_page')).companionRecentOrdersPage,
  },
  {
    name: '/companion/score',
    load: async () => (await import('./score/score_page')).companionScorePage,
  },
  {
    name: '/companion/invite-note',
    // This page takes nothing from its route, so the path alone is enough to open it.
    load: async () => (await import('./invite_note/invite_note_page')).companionInviteNotePage,
  },
  {
    name: '/companion/skill-management/add-skill',
    load: async () => (await import('./add_skill/add_skill_page')).companionSkillAddPage,
  },
  {
    name: '/companion/skill-management',
    load: async () => (await import('./skill_management/skill_management_page')).companionSkillManagementPage,
  },
  {
    name: '/companion/skill-management/detail',
    load: async () => (await import('./skill_detail/skill_detail_page')).companionSkillDetailPage,
  },
  {
    name: '/companion/skill-management/detail/intro-level',
    // Has to be opened with arguments that its page can parse; otherwise that page makes no
    // controller.
    load: async () => (await import('./intro_level/intro_level_page')).companionSkillIntroLevelPage,
  },
  {
    name: '/companion/skill-management/detail/service-setting',
    load: async () =>
      (await import('./service_setting/service_setting_page')).companionSkillServiceSettingPage,
  },
  {
    name: '/companion/skill-management/detail/promotion',
    load: async () => (await import('./promotion/promotion_page')).companionSkillPromotionPage,
  },
]
