import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/home', load: async () => (await import('./home_page')).homePage },
  { name: '/home/orders', load: async () => (await import('./orders/order_tab_page')).orderTabPage },
  { name: '/home/rooms', load: async () => (await import('./rooms/party_queue_page')).partyQueuePage },
  { name: '/home/mine', load: async () => (await import('./mine/mine_tab_page')).mineTabPage },
  {
    name: '/home/leaderboard',
    load: async () => (await import('./leaderboard/leaderboard_page')).leaderboardPage,
  },
  {
    name: '/home/all-skills',
    load: async () => (await import('./all_skills/all_skills_page')).allSkillsPage,
  },
]
