/*
 * Puts together the app's name and version labels from the device, and asks the back end for a
 * newer version. The labels build on one another, from versionName to the short label to the full
 * one, so a change to the first shows in the others. Despite their names, getAppVersion and
 * getVersionCode are read as properties and not called.
 */
import { ApiPaths } from '../../config/api_paths'
import { AppApiConfig } from '../../config/app_api_config'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { Device } from '../../lib_base/service/device'
import { asRecord } from '../../lib_base/util/json_record'
import {
  AppVersionCheckUpdateRequest,
  AppVersionCheckUpdateResult,
} from '../../model/system/app_version_check_update'

export const checkFailure = '检查版本更新失败'

/** What the app tells of itself, and whether there is a newer version. */
export class SettingsAboutService {
  constructor(
    private readonly api: ApiClient = ApiClient.instance,
    private readonly device: Pick<typeof Device, 'appName' | 'getAppVersion' | 'getVersionCode'> = Device,
  ) {}

  get appName(): string {
    return this.device.appName
  }
  get versionName(): string {
    // An empty version falls back too, so a label never ends up as a bare v.
    return this.device.getAppVersion || '0.0.0'
  }
  get shortVersionLabel(): string {
    return `v${this.versionName}`
  }
  get currentVersionLabel(): string {
    const code = this.device.getVersionCode
    // Version 1.2.0 with code 57 gives "v1.2.0 (57)", and without a code just "v1.2.0".
    return code === '' ? this.shortVersionLabel : `${this.shortVersionLabel} (${code})`
  }

  /** Fails with a text for the user. */
  checkForUpdate(): Promise<AppVersionCheckUpdateResult> {
    // An unknown version code is sent as 0, so the request still carries a number.
    const request = new AppVersionCheckUpdateRequest({
      appId: AppApiConfig.currentAppId,
      platform: 'ANDROID',
      versionCode: this.device.getVersionCode || '0',
    })
    return answerOf(this.api, {
      method: 'post',
      name: '关于页检查更新',
      about: `appId=${request.appId} versionCode=${request.versionCode}`,
      path: ApiPaths.app.checkUpdate,
      data: request.toJson(),
      parser: asRecord(AppVersionCheckUpdateResult),
      describe: ({ hasUpdate, forceUpdate, latestVersionCode }) =>
        `hasUpdate=${hasUpdate} forceUpdate=${forceUpdate} latestVersionCode=${latestVersionCode}`,
      fallback: checkFailure,
    })
  }
}
