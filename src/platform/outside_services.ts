import { browserPackageInstaller, type PackageInstaller } from './app_update/package_installer'
import { browserDeviceHost } from './device/browser_device_host'
import type { DeviceHost } from './device/device_host'
import type { CreateImSdk } from './im/im_sdk'
import { lateKit } from './kit/kit'
import { shellKit } from './kit/shell_kit'
import type { PhoneKits } from './kit/shell_protocol'
import type { OverApp } from './outside_app/outside_app'
import type { RtcEngine } from './rtc/rtc_engine'

/** Everything that other companies' services and the phone itself do for the app. Its code loads with the first use. */
export interface OutsideServices {
  readonly createImSdk: CreateImSdk
  /** Loads the engine's code. Whoever can't be reached without it tries this until it succeeds. */
  readonly prepareImSdk: () => Promise<unknown>
  readonly createRtcEngine: () => Promise<RtcEngine>
  /** Loads the engine's code, which is big, before a call rings. */
  readonly prepareRtcEngine: () => Promise<unknown>
  readonly phoneKit: <K extends keyof PhoneKits>(name: K, over: OverApp) => PhoneKits[K]
  readonly deviceHost: DeviceHost
  readonly packageInstaller: PackageInstaller
}

const loadRongcloud = () => import('./im/rongcloud/rongcloud_im_sdk')
const loadLocalIm = () => import('./im/local/local_im_sdk')
const loadAgora = () => import('./rtc/agora/agora_rtc_engine')
const loadLocalRtc = () => import('./rtc/local/local_rtc_engine')

/** The real ones or the sandbox's, as the build says. The others' code isn't even among its files. */
export const outsideServices: OutsideServices =
  import.meta.env.VITE_SERVICES === 'real'
    ? {
        createImSdk: async (...options) => (await loadRongcloud()).createRongcloudImSdk(...options),
        prepareImSdk: loadRongcloud,
        createRtcEngine: async () => (await loadAgora()).createAgoraRtcEngine(),
        prepareRtcEngine: loadAgora,
        phoneKit: (name) => shellKit(name),
        deviceHost: shellKit('device', browserDeviceHost),
        packageInstaller: shellKit('installer', browserPackageInstaller),
      }
    : {
        createImSdk: async (...options) => (await loadLocalIm()).createLocalImSdk(...options),
        prepareImSdk: loadLocalIm,
        createRtcEngine: async () => (await loadLocalRtc()).createLocalRtcEngine(),
        prepareRtcEngine: loadLocalRtc,
        phoneKit: (name, over) =>
          lateKit(async () => (await import('./outside_app/local_kits')).localKits[name](over)),
        deviceHost: browserDeviceHost,
        packageInstaller: browserPackageInstaller,
      }
