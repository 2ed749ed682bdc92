/*
 * Builds the settings page as two cards of entries with a sign-out button below them. The page's
 * logic supplies the youth mode label and colour and the sign-out state, while an entry simply
 * opens its page when tapped. Signing out goes through a confirmation dialog first, and the logic
 * is called after the user agrees. The button then shows its loading look for as long as the logic
 * reports that signing out is running.
 */
import { openPage, type PageName } from '../../lib_base/routers/open_page'
import { definePage } from '../../lib_base/routers/page_entry'
import type { Route } from '../../lib_base/routers/route'
import { XButton } from '../../lib_base/widgets/basic/x_button'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import { SettingsPageLogic } from '../../logic/settings/settings_page_logic'
import { CommonAppBar } from '../common/bars/common_app_bar'
import { SettingsActionTile, SettingsCardGroup } from '../common/menu/settings_action_tile'
import css from './settings_page.module.css'

export const settingsPage = definePage({
  create: () => new SettingsPageLogic(),
  view: ({ logic, route }) => (
    <main class={css.page} data-key="settings_page">
      <CommonAppBar title="设置" />
      <div class={css.content}>
        <SettingsCardGroup>
          <Entry name="account_security" title="账户与安全" page="/settings/account-security" />
          <Entry name="notice" icon="notification" title="通知设定" page="/settings/notification-settings" />
          <Entry name="blacklist" title="黑名单" page="/settings/blacklist" />
          <Entry
            name="youth_mode"
            icon="account_security"
            title="青少年模式"
            page="/settings/youth-mode"
            trailingText={logic.youthModeStatusLabel}
            trailingColor={logic.isYouthModeEnabled ? '#23c562' : undefined}
          />
        </SettingsCardGroup>
        <SettingsCardGroup>
          <Entry name="about" icon="about_us" title="关于我们" page="/settings/about-us" />
        </SettingsCardGroup>
        <XButton
          variant="primaryGradient"
          class={css.logout}
          dataKey="settings_logout_button"
          text="退出账号"
          height={52}
          width="100%"
          loading={logic.signingOut.isRunning}
          onPressed={() => void askToSignOut(logic, route)}
        />
      </div>
    </main>
  ),
})

interface EntryProps {
  readonly name: string
  /** The icon's name, when it isn't the entry's. */
  readonly icon?: string
  readonly title: string
  /**
   * Must be a known page name that also starts with /settings/, so a mistyped or foreign path
   * fails to compile.
   */
  readonly page: PageName & `/settings/${string}`
  readonly trailingText?: string
  readonly trailingColor?: string
}

/**
 * The icon falls back to the name, which is why name comes first in the destructuring. The notice
 * entry gets the key settings_notice but the picture figma_icon_notification.svg, whereas
 * blacklist uses its name for both. What is left over, the title and the trailing text and colour,
 * passes straight to the tile.
 */
const Entry = ({ name, icon = name, page, ...tile }: EntryProps) => (
  <SettingsActionTile
    {...tile}
    dataKey={`settings_${name}`}
    icon={`assets/settings/figma_icon_${icon}.svg`}
    onTap={() => openPage(page)}
  />
)

async function askToSignOut(logic: SettingsPageLogic, page: Route): Promise<void> {
  const isSure = await XDialog.showAlert({
    title: '确定退出登录吗？',
    message: '退出后需要重新登录才能继续使用当前账号。',
    confirmText: '退出登录',
    cancelText: '取消',
    page,
  })
  // The page may have gone while the dialog was waiting for an answer, so a yes counts only if it
  // is still open.
  if (isSure && page.isOpen) await logic.signOut()
}
