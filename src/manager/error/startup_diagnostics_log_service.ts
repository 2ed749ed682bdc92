import { AppApiConfig } from '../../config/app_api_config'
import { logger } from '../../lib_base/log/x_log'
import { Device } from '../../lib_base/service/device'
import { DeviceIdService, DeviceIdType } from '../../lib_base/service/device_id_service'
import { DeviceProfileService } from '../../lib_base/service/device_profile_service'
import { readOptionalText } from '../../lib_base/util/record_reader'
import { BaseReq } from '../../model/auth/base_req'

/** The value of each log line by its name, in the order of the lines. */
type Snapshot = Readonly<Record<string, string | number | undefined>>

/** Writes to the log what this device and this installation are, once the user has agreed to that. */
export class StartupDiagnosticsLogService {
  static readonly instance = new StartupDiagnosticsLogService()
  readonly #load: () => Promise<Snapshot>
  readonly #print: (line: string) => void

  constructor(load: () => Promise<Snapshot> = collect, print = (line: string) => logger.info(line)) {
    this.#load = load
    this.#print = print
  }

  async printStartupDeviceInfo(): Promise<void> {
    for (const line of StartupDiagnosticsLogService.formatSnapshot(await this.#load())) this.#print(line)
  }

  static formatSnapshot(snapshot: Snapshot): readonly string[] {
    const hyphens = '-'.repeat(22)
    const lines = Object.entries(snapshot).map(([name, value]) => `${name}: ${value ?? 'null'}`)
    return [`${hyphens}StartupDeviceInfo${hyphens}`, ...lines, '-'.repeat(60)]
  }
}

async function collect(): Promise<Snapshot> {
  const identity = await DeviceIdService.instance.getDeviceIdentity()
  const profiles = DeviceProfileService.instance
  const profile = profiles.collectProfile(identity.androidIdHash)
  return {
    platform: 'ANDROID',
    osVersion: Device.systemVersion,
    brand: Device.brand,
    model: Device.model,
    deviceName: Device.deviceName,
    androidSdkInt: Device.androidSdkInt,
    appName: Device.appName,
    packageName: Device.getPackageName,
    versionName: Device.getAppVersion,
    versionCode: Device.getVersionCode,
    channel: await BaseReq.resolveRuntimeChannel(),
    pkgDate: readOptionalText(await profiles.getPkgDate()),
    apiOrigin: AppApiConfig.apiOrigin,
    deviceId: identity.deviceId,
    deviceIdType: DeviceIdType[identity.idType],
    oaid: readOptionalText(profile.oaid ?? identity.oaid),
    androidId: readOptionalText(await profiles.getAndroidId()),
    androidIdHash: readOptionalText(identity.androidIdHash ?? profile.androidIdHash),
    idfv: readOptionalText(profile.idfv),
    idfa: readOptionalText(profile.idfa),
    iosTrackingAuthorizationStatus: readOptionalText(profile.trackingStatus),
  }
}
