import type { DeviceHost } from '../../platform/device/device_host'
import { KitError } from '../../platform/kit/kit'
import { outsideServices } from '../../platform/outside_services'
import { logger } from '../log/x_log'
import { Once } from '../util/once'
import { readOptionalText } from '../util/record_reader'

/** The last three are known only on iOS. */
export interface DeviceProfile {
  readonly oaid?: string
  readonly androidIdHash?: string
  readonly idfv?: string
  readonly idfa?: string
  readonly trackingStatus?: string
}

/** What the host can't tell is absent. */
const read = (reading: Promise<string | undefined>): Promise<string | undefined> =>
  reading.then(readOptionalText, (error) => {
    if (!(error instanceof KitError)) throw error
    return undefined
  })

/** What only the app's host knows of the device. */
export class DeviceProfileService {
  static readonly instance = new DeviceProfileService()

  readonly #reads = new Map<'getInstallChannel' | 'getPkgDate', Promise<string | undefined>>()
  readonly #consentSync = new Once()
  readonly #oaidWarmUp = new Once()
  #oaid: string | undefined

  constructor(private readonly host: DeviceHost = outsideServices.deviceHost) {}

  getAndroidId = () => read(this.host.getAndroidId())
  getInstallChannel = () => this.#readOnce('getInstallChannel')
  getPkgDate = () => this.#readOnce('getPkgDate')

  /** Tells the host, once a run, that it may read what the privacy policy covers. */
  syncPrivacyConsentAccepted = () => this.#consentSync.run(() => this.host.setPrivacyConsentAccepted())

  warmUpOaidAfterPrivacyConsent = () =>
    this.#oaidWarmUp.run(async () => {
      try {
        await this.syncPrivacyConsentAccepted()
        this.#oaid = await read(this.host.getOaid())
      } catch (error) {
        logger.error('warmUpOaidAfterPrivacyConsent failed', { error })
        throw error
      }
    })

  /** There is nothing to ask for on Android. */
  async warmUpIosAttributionAfterPrivacyConsent(): Promise<void> {}

  collectProfile = (androidIdHash?: string): DeviceProfile => ({ oaid: this.#oaid, androidIdHash })

  /** Asks the host once a run, also when it fails: what is absent then stays absent. */
  #readOnce(method: 'getInstallChannel' | 'getPkgDate'): Promise<string | undefined> {
    const known = this.#reads.get(method)
    if (known) return known
    const reading = read(this.host[method]())
    this.#reads.set(method, reading)
    reading.catch(() => this.#reads.set(method, Promise.resolve(undefined)))
    return reading
  }
}
