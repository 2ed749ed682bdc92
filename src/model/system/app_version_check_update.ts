import { record } from '../../lib_base/util/record'
import { asMap, plainTruth, readInt, readText, readTruth } from '../../lib_base/util/record_reader'

/** Asks whether there is a newer version of the app. */
export class AppVersionCheckUpdateRequest extends record<{
  readonly appId: string
  readonly platform: string
  readonly versionCode: string
}>() {
  toJson(): object {
    const { appId, platform, versionCode } = this
    return { appId, platform, versionCode }
  }
}

export class AppVersionCheckUpdateResult extends record<{
  readonly hasUpdate: boolean
  readonly forceUpdate: boolean
  readonly latestVersionCode: number
  readonly latestVersionName: string
  readonly updateTitle: string
  readonly updateContent: string
  readonly downloadUrl: string
  /** In bytes. */
  readonly fileSize: number
  readonly md5: string
}>() {
  static fromJson(value: unknown): AppVersionCheckUpdateResult {
    const json = asMap(value)
    return new AppVersionCheckUpdateResult({
      hasUpdate: readTruth(json.hasUpdate, false, plainTruth),
      forceUpdate: readTruth(json.forceUpdate, false, plainTruth),
      latestVersionCode: readInt(json.latestVersionCode),
      latestVersionName: readText(json.latestVersionName),
      updateTitle: readText(json.updateTitle),
      updateContent: readText(json.updateContent),
      downloadUrl: readText(json.downloadUrl),
      fileSize: readInt(json.fileSize),
      md5: readText(json.md5),
    })
  }

  toJson(): object {
    return { ...this }
  }
}
