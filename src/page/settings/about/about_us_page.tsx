/*
 * Shows the app's name and version, with tiles that open the two agreements and check for an
 * update. The logic supplies the texts and tracks the running check, which the update tile
 * reflects in its trailing label. A tap on that tile runs the check and then, if there is
 * something to offer and the page is still visible, shows the update dialog.
 */
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import { AboutUsPageLogic } from '../../../logic/settings/about_us_page_logic'
import { openPrivacyPolicy, openUserAgreement } from '../../../service/agreement/open_agreement'
import { showAppVersionUpdateDialog } from '../../common/app_update/app_version_update_dialog'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { SettingsActionTile, SettingsCardGroup } from '../../common/menu/settings_action_tile'
import css from './about_us_page.module.css'

export const aboutUsPage = definePage({
  create: () => new AboutUsPageLogic(),
  // The update tile reads checking.isRunning twice, for the text and for the colour. While a check
  // runs it shows a grey "检查中"; otherwise it shows the short version label and passes undefined,
  // which leaves the colour to the tile.
  view: ({ logic, route }) => (
    <main class={css.page} data-key="about_us_page">
      <CommonAppBar title="关于我们" />
      <div class={css.content}>
        <header class={css.header}>
          <div class={css.logo}>
            <LoadImage url="assets/auth/app_logo.svg" width={64} height={64} dataKey="about_us_logo" />
          </div>
          <h2>{logic.about.appName}</h2>
          <p data-key="about_us_version_text">当前版本 {logic.about.currentVersionLabel}</p>
        </header>
        <SettingsCardGroup>
          <SettingsActionTile
            dataKey="about_us_user_agreement"
            icon="assets/settings/icon_user_agreement.svg"
            title="用户协议"
            onTap={openUserAgreement}
          />
          <SettingsActionTile
            dataKey="about_us_privacy_policy"
            icon="assets/settings/icon_privacy_policy.svg"
            title="隐私政策"
            onTap={openPrivacyPolicy}
          />
          <SettingsActionTile
            dataKey="about_us_check_update"
            icon="assets/settings/icon_version_update.svg"
            title="版本更新"
            trailingText={logic.checking.isRunning ? '检查中' : logic.about.shortVersionLabel}
            trailingColor={logic.checking.isRunning ? '#a9aeb5' : undefined}
            onTap={() => offerUpdate(logic, route)}
          />
        </SettingsCardGroup>
        <p class={css.hint}>一期先提供协议查看与版本检查能力，便于快速确认当前安装信息和升级状态。</p>
      </div>
    </main>
  ),
})

/**
 * Waits for the check first and for the dialog second. The route is passed in because both the
 * visibility test and the dialog need it.
 */
async function offerUpdate(logic: AboutUsPageLogic, page: Route): Promise<void> {
  const update = await logic.checkForUpdate()
  // The check takes time, and the user may have left by the time it ends. Visibility is therefore
  // read after the await; a value taken before it could put the dialog over another page.
  if (update && page.isVisible) await showAppVersionUpdateDialog(page, update)
}
