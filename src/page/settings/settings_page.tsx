import { openPage } from '../../lib_base/routers/open_page'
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
          <SettingsActionTile
            dataKey="settings_account_security"
            icon="assets/settings/figma_icon_account_security.svg"
            title="账户与安全"
            onTap={() => openPage('/settings/account-security')}
          />
          <SettingsActionTile
            dataKey="settings_notice"
            icon="assets/settings/figma_icon_notification.svg"
            title="通知设定"
            onTap={() => openPage('/settings/notification-settings')}
          />
          <SettingsActionTile
            dataKey="settings_blacklist"
            icon="assets/settings/figma_icon_blacklist.svg"
            title="黑名单"
            onTap={() => openPage('/settings/blacklist')}
          />
          <SettingsActionTile
            dataKey="settings_youth_mode"
            icon="assets/settings/figma_icon_account_security.svg"
            title="青少年模式"
            trailingText={logic.youthModeStatusLabel}
            trailingColor={logic.isYouthModeEnabled ? '#23c562' : undefined}
            onTap={() => openPage('/settings/youth-mode')}
          />
        </SettingsCardGroup>
        <SettingsCardGroup>
          <SettingsActionTile
            dataKey="settings_about"
            icon="assets/settings/figma_icon_about_us.svg"
            title="关于我们"
            onTap={() => openPage('/settings/about-us')}
          />
        </SettingsCardGroup>
        <XButton
          variant="primaryGradient"
          class={css.logout}
          dataKey="settings_logout_button"
          text="退出账号"
          height={52}
          width="100%"
          loading={logic.isSigningOut}
          onPressed={() => void askToSignOut(logic, route)}
        />
      </div>
    </main>
  ),
})

async function askToSignOut(logic: SettingsPageLogic, page: Route): Promise<void> {
  const isSure = await XDialog.showAlert({
    title: '确定退出登录吗？',
    message: '退出后需要重新登录才能继续使用当前账号。',
    confirmText: '退出登录',
    cancelText: '取消',
    page,
  })
  if (isSure && page.isOpen) await logic.signOut()
}
