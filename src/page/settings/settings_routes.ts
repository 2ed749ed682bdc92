import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/settings', load: async () => (await import('./settings_page')).settingsPage },
  {
    name: '/settings/account-security',
    load: async () => (await import('./account/account_security_page')).accountSecurityPage,
  },
  { name: '/settings/blacklist', load: async () => (await import('./blacklist_page')).blacklistPage },
  {
    name: '/settings/real-name-auth',
    load: async () => (await import('./real_name_auth_page')).realNameAuthPage,
  },
]
