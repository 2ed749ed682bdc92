import { version } from '../../../package.json'
import type { DeviceHost } from './device_host'

/** Chromium tells the model and the exact version here, no longer in the user agent's text. */
interface UserAgentData {
  getHighEntropyValues(hints: readonly string[]): Promise<{ model?: string; platformVersion?: string }>
}

const absent = async () => undefined

/** A browser knows neither hardware ids nor where the app was installed from. */
export const browserDeviceHost: DeviceHost = {
  getAndroidId: absent,
  getOaid: absent,
  getInstallChannel: absent,
  getPkgDate: absent,
  setPrivacyConsentAccepted: absent,
  async getDeviceInfo() {
    const { userAgent, userAgentData } = navigator as Navigator & { userAgentData?: UserAgentData }
    const hints = ['model', 'platformVersion']
    const told = await userAgentData?.getHighEntropyValues(hints).catch(() => undefined)
    const [, systemVersion, model] = /Android ([\d.]+)(?:; ([^;)]+))?/.exec(userAgent) ?? []
    return { systemVersion: told?.platformVersion || systemVersion, model: told?.model || model }
  },
  getPackageInfo: async () => ({
    appName: document.title,
    packageName: 'com.norv.veltrano',
    version,
    buildNumber: '1',
  }),
}
