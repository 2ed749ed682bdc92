import { int, jsonRecord, text, truthBy } from '../../lib_base/util/json_record'
import { record } from '../../lib_base/util/record'
import { plainTruth } from '../../lib_base/util/record_reader'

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

export class AppVersionCheckUpdateResult extends jsonRecord({
  hasUpdate: truthBy(plainTruth),
  forceUpdate: truthBy(plainTruth),
  latestVersionCode: int(),
  latestVersionName: text(),
  updateTitle: text(),
  updateContent: text(),
  downloadUrl: text(),
  /** In bytes. */
  fileSize: int(),
  md5: text(),
}) {
  toJson(): object {
    return { ...this }
  }
}
