/*
 * Lists the pages under /settings by name, with a loader for each. The loaders import their page
 * module when called, so listing a page here doesn't pull in its code. The youth mode entry also
 * carries a lock condition that asks the user manager.
 */
import { registry } from '../../lib_base/controller/registry'
import type { NamedPageEntry } from '../../lib_base/routers/open_page'
import { UserManager } from '../../manager/user/user_manager'

/**
 * The names are the paths that openPage is given, so renaming one means changing its callers too.
 */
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
  {
    name: '/settings/notification-settings',
    load: async () => (await import('./notifications/notification_settings_page')).notificationSettingsPage,
  },
  { name: '/settings/about-us', load: async () => (await import('./about/about_us_page')).aboutUsPage },
  {
    name: '/settings/customer-service',
    load: async () => (await import('./about/customer_service_page')).customerServicePage,
  },
  {
    name: '/settings/youth-mode',
    load: async () => (await import('./youth_mode/youth_mode_page')).youthModePage,
    // This is a function so that the manager is looked up, and its present state read, when the
    // lock is asked about and not while this module loads.
    isLocked: () => registry.find(UserManager).isInYouthMode,
  },
]
