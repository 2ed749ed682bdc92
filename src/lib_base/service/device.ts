import type { DeviceHost, DeviceInfo, PackageInfo } from '../../platform/device/device_host'
import { outsideServices } from '../../platform/outside_services'
import { logger } from '../log/x_log'

/** The device and the installed app. Every value has a default until it is loaded. */
export class Device {
  static #info: DeviceInfo = {}
  static #package: Partial<PackageInfo> = {}

  /** To be called only after the user has accepted the privacy policy. */
  static async initDeviceInfo(host: DeviceHost = outsideServices.deviceHost): Promise<void> {
    Device.#info = { ...(await host.getDeviceInfo()) }
  }

  /** Never fails: the app starts also when its host can't tell anything. */
  static async initPackageInfo(host: DeviceHost = outsideServices.deviceHost): Promise<void> {
    const info = await host.getPackageInfo().catch((error) => logger.warning(`应用信息读取失败: ${error}`))
    Device.#package = { ...info }
  }

  static get systemVersion(): string {
    return Device.#info.systemVersion ?? 'unknown'
  }
  static get model(): string {
    return Device.#info.model ?? 'unknown'
  }
  static get deviceName(): string {
    return Device.model
  }
  static get brand(): string {
    return Device.#info.brand ?? 'unknown'
  }
  static get androidSdkInt(): number {
    return Device.#info.androidSdkInt ?? -1
  }
  static get getVersionCode(): string {
    return Device.#package.buildNumber?.trim() ?? ''
  }
  static get getAppVersion(): string {
    return Device.#package.version?.trim() ?? ''
  }
  static get getPackageName(): string {
    return Device.#package.packageName?.trim() ?? ''
  }
  static get appName(): string {
    return Device.#package.appName?.trim() || '应用'
  }
}
