import { browserPreferences, type Preferences } from '../../platform/preferences/preferences'
import { randomUuid, sha256Hex } from '../util/digest'
import { SingleFlight } from '../util/single_flight'
import { DeviceProfileService } from './device_profile_service'

export const DeviceIdType = {
  androidId: 'ANDROID_ID',
  iosKeychain: 'IOS_KEYCHAIN',
  webInstance: 'WEB_INSTANCE',
} as const
export type DeviceIdType = keyof typeof DeviceIdType

export interface DeviceIdentity {
  readonly deviceId: string
  readonly idType: DeviceIdType
  readonly oaid?: string
  readonly androidIdHash?: string
}

const idKey = 'lib_base_device_id_v2'
const typeKey = 'lib_base_device_id_type_v2'
const seedKey = 'lib_base_installation_seed_v1'

/** The id by which the back end recognises this installation. It stays the same once it is stored. */
export class DeviceIdService {
  static readonly instance = new DeviceIdService()

  readonly #reading = new SingleFlight<DeviceIdentity>()

  constructor(
    private readonly profiles: DeviceProfileService = DeviceProfileService.instance,
    private readonly preferences: Preferences = browserPreferences,
  ) {}

  getDeviceIdentity = () => this.#reading.run(async () => (await this.#readStored()) ?? this.#create())

  async warmUp(): Promise<void> {
    await this.getDeviceIdentity()
  }

  async #readStored(): Promise<DeviceIdentity | undefined> {
    const deviceId = this.preferences.get(idKey) ?? ''
    const types = Object.keys(DeviceIdType) as DeviceIdType[]
    const idType = types.find((type) => DeviceIdType[type] === this.preferences.get(typeKey))
    if (deviceId === '' || !idType) return undefined
    if (idType !== 'androidId') return { deviceId, idType }
    const androidId = await this.profiles.getAndroidId()
    const { oaid, androidIdHash } = this.profiles.collectProfile(androidId && (await sha256Hex(androidId)))
    return { deviceId, idType, oaid, androidIdHash }
  }

  async #create(): Promise<DeviceIdentity> {
    const source = (await this.profiles.getAndroidId()) ?? this.#seed()
    const identity: DeviceIdentity = {
      deviceId: `dvc_${await sha256Hex(`d|${source}`)}`,
      idType: 'androidId',
      ...this.profiles.collectProfile(await sha256Hex(source)),
    }
    this.preferences.set(idKey, identity.deviceId)
    this.preferences.set(typeKey, DeviceIdType[identity.idType])
    return identity
  }

  /** Stands in for the Android id where there is none. */
  #seed(): string {
    const known = this.preferences.get(seedKey)
    if (known) return known
    const seed = randomUuid()
    this.preferences.set(seedKey, seed)
    return seed
  }
}
