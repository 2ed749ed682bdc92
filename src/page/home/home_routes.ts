/*
 * Ties the names of the home pages to functions that import them. A page's module is loaded when
 * its function is called, so listing it here doesn't pull in its code.
 */
import type { NamedPageEntry } from '../../lib_base/routers/open_page'

/**
 * The names for orders, rooms and mine are also used by the tabs in home_tabs and must change
 * together.
 */
export const routes: readonly NamedPageEntry[] = [
  { name: '/home', load: async () => (await import('./home_page')).homePage },
  { name: '/home/orders', load: async () => (await import('./orders/home_order_tab_view')).homeOrderTabView },
  {
    name: '/home/rooms',
    load: async () => (await import('./rooms/home_party_queue_view')).homePartyQueueView,
  },
  { name: '/home/mine', load: async () => (await import('./mine/home_profile_tab_view')).homeProfileTabView },
  {
    name: '/home/leaderboard',
    load: async () => (await import('./leaderboard/leaderboard_page')).leaderboardPage,
  },
  {
    name: '/home/all-skills',
    load: async () => (await import('./all_skills/all_skills_page')).allSkillsPage,
  },
]
