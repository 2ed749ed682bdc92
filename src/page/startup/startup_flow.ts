import { logger } from '../../lib_base/log/x_log'
import type { Route } from '../../lib_base/routers/route'
import { Device } from '../../lib_base/service/device'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import { AppExitUtil } from '../../lib_base/x_app'
import type { StartupLogic, UpdateHandler } from '../../logic/startup/startup_logic'
import { buildAppVersionUpdateDialogData } from '../../model/system/app_version_update_dialog_data'
import { showPrivacyDeclineDialog, showPrivacyDialog } from './privacy_dialogs'

/** What the start-up page asks and shows on the way to the first page. */
export async function runStartup(logic: StartupLogic, page: Route): Promise<void> {
  if (logic.hasConsent) return acceptAndContinue(logic, page, { skipPersist: true })
  const accepted = (await showPrivacyDialog(page)) || (page.isOpen && (await showPrivacyDeclineDialog(page)))
  if (!page.isOpen) return
  if (accepted) await acceptAndContinue(logic, page, { skipPersist: false })
  else AppExitUtil.closeApp()
}

async function acceptAndContinue(
  logic: StartupLogic,
  page: Route,
  options: { readonly skipPersist: boolean },
): Promise<void> {
  try {
    await logic.acceptPrivacyAndInitialize(options)
    if (page.isOpen) await logic.continueToMainFlow(showUpdate(page))
  } catch (error) {
    logger.warning(`startup privacy gate failed: ${error}\n${error instanceof Error ? error.stack : ''}`)
    if (!page.isOpen) return
    const wantsRetry = await XDialog.showAlert({
      title: '启动初始化失败',
      message: '初始化基础能力时遇到问题，请重试。',
      confirmText: '重试',
      showCloseButton: false,
      barrierDismissible: false,
      page,
    })
    if (wantsRetry && page.isOpen) await acceptAndContinue(logic, page, { skipPersist: true })
  }
}

const showUpdate =
  (page: Route): UpdateHandler =>
  async (result) => {
    if (!page.isOpen) return true
    const { showAppVersionUpdateDialog } = await import('../common/app_update/app_version_update_dialog')
    const data = buildAppVersionUpdateDialogData(Device.getAppVersion, result)
    await showAppVersionUpdateDialog(page, data)
    return !(result.forceUpdate && data.hasDownloadUrl)
  }
