/*
 * Lets the user check for a newer version and turns the outcome into data for a dialog or into a
 * toast. The check runs inside a single action, which drops a second tap while the first is under
 * way and words the failures.
 */
import { BaseLogic } from '../../lib_base/controller/base_logic'
import { UserAction } from '../../lib_base/controller/user_action'
import { errorToastText } from '../../lib_base/net/exception_handle'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import {
  type AppVersionUpdateDialogData,
  buildAppVersionUpdateDialogData,
} from '../../model/system/app_version_update_dialog_data'
import { checkFailure, SettingsAboutService } from '../../service/settings/settings_about_service'

/** Which version this is, and whether there is a newer one. */
export class AboutUsPageLogic extends BaseLogic {
  readonly checking = new UserAction(this, {
    fallback: checkFailure,
    afterClose: 'keepQuiet',
    // Puts the general text before the server's reason, as in 检查版本更新失败：系统维护中. When there is no
    // reason, the text is the fallback itself and must not appear twice; an empty text shows
    // nothing.
    tell: (error, fallback) => {
      const text = errorToastText(error, fallback)
      if (text) AppToast.show(text === fallback ? text : `${fallback}：${text}`)
    },
  })

  constructor(readonly about = new SettingsAboutService()) {
    super({ viewState: 'idle' })
  }

  /** The newer version to show; without one the user has been told why. */
  checkForUpdate = (): Promise<AppVersionUpdateDialogData | undefined> =>
    this.checking.run(async () => {
      const result = await this.about.checkForUpdate()
      if (result.hasUpdate) return buildAppVersionUpdateDialogData(this.about.versionName, result)
      // A page that was closed meanwhile stays quiet, though the result is still undefined.
      if (this.isAlive) AppToast.show('当前已是最新版本')
      return undefined
    })
}
