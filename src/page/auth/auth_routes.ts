import type { PageEntry } from '../../lib_base/routers/page_entry'

export const routes: readonly PageEntry[] = [
  { name: '/auth', load: async () => (await import('./auth_page')).authPage },
  { name: '/auth/mobile-login', load: async () => (await import('./mobile_login_page')).mobileLoginPage },
  {
    name: '/auth/profile-setup',
    load: async () => (await import('./profile_setup/profile_setup_page')).profileSetupPage,
  },
]
