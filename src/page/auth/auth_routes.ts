/*
 * Maps the login and profile paths to their pages. Each page comes through a dynamic import inside
 * load, so its code is asked for when load is called and not when this list is read.
 */
import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  { name: '/auth', load: async () => (await import('./auth_page')).authPage },
  { name: '/auth/mobile-login', load: async () => (await import('./mobile_login_page')).mobileLoginPage },
  {
    name: '/auth/profile-setup',
    load: async () => (await import('./profile_setup/profile_setup_page')).profileSetupPage,
  },
  {
    name: '/auth/profile-edit',
    load: async () => (await import('./profile_edit/profile_edit_page')).profileEditPage,
  },
]
