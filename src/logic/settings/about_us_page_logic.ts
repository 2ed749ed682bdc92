import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { errorToastText } from '../../lib_base/net/exception_handle'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import {
  type AppVersionUpdateDialogData,
  buildAppVersionUpdateDialogData,
} from '../../model/system/app_version_update_dialog_data'
import { checkFailure, SettingsAboutService } from '../../service/settings/settings_about_service'

/** Which version this is, and whether there is a newer one. */
export class AboutUsPageLogic extends BaseLogic {
  @reactive accessor isChecking = false

  constructor(readonly about = new SettingsAboutService()) {
    super({ viewState: 'idle' })
  }

  /** The newer version to show; without one the user has been told why. */
  async checkForUpdate(): Promise<AppVersionUpdateDialogData | undefined> {
    if (this.isChecking) return undefined
    this.isChecking = true
    try {
      const result = await this.about.checkForUpdate()
      if (result.hasUpdate) return buildAppVersionUpdateDialogData(this.about.versionName, result)
      if (this.isAlive) AppToast.show('当前已是最新版本')
    } catch (error) {
      const text = errorToastText(error, checkFailure)
      if (text && this.isAlive) AppToast.show(text === checkFailure ? text : `${checkFailure}：${text}`)
    } finally {
      this.isChecking = false
    }
    return undefined
  }
}
