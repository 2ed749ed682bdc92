/*
 * Gathers what the device and app services know into two shapes: the record sent with a sign-in or
 * binding, and a smaller set of request headers. The record is collected first and assembled in a
 * separate synchronous step, which needs no device services. A failed read rejects the sign-in
 * record, while the headers replace it with a fallback.
 */
import { Device } from '../../lib_base/service/device'
import { type DeviceIdentity, DeviceIdService } from '../../lib_base/service/device_id_service'
import { DeviceProfileService } from '../../lib_base/service/device_profile_service'
import { record } from '../../lib_base/util/record'
import type { JsonMap } from '../../lib_base/util/record_reader'

interface BaseReqFields {
  readonly deviceId: string
  readonly platform: 'ANDROID'
  readonly osVersion: string
  /** Where the app was installed from. */
  readonly channel: string
  readonly model: string
  readonly appId: string
  readonly versionCode: string
  readonly versionName: string
  readonly androidId?: string
  /** The advertising id. */
  readonly oaid?: string
  readonly idfv?: string
  readonly idfa?: string
  readonly brand: string
  /** When the app was built. */
  readonly pkgDate?: string
}

/**
 * The device id and `oaid` come out of `identity` and the platform is fixed, so a caller can't
 * pass values that contradict them.
 */
type Collected = Omit<BaseReqFields, 'deviceId' | 'platform' | 'oaid'> & { readonly identity: DeviceIdentity }

const defaultChannel = 'official'

/** What every sign-in and every binding tells the back end of the device and the app. */
export class BaseReq extends record<BaseReqFields>() {
  static async buildLoginReq(): Promise<BaseReq> {
    const profiles = DeviceProfileService.instance
    const identity = await DeviceIdService.instance.getDeviceIdentity()
    // Needs the hash from the identity, so the identity has to be awaited first.
    const { idfv, idfa } = profiles.collectProfile(identity.androidIdHash)
    return BaseReq.buildLoginReqFromCollected({
      identity,
      idfv,
      idfa,
      androidId: await profiles.getAndroidId(),
      pkgDate: await profiles.getPkgDate(),
      appId: Device.getPackageName,
      osVersion: Device.systemVersion,
      model: Device.model,
      versionCode: Device.getVersionCode,
      versionName: Device.getAppVersion,
      channel: await BaseReq.resolveRuntimeChannel(),
      brand: Device.brand,
    })
  }

  static buildLoginReqFromCollected({ identity, ...rest }: Collected): BaseReq {
    return new BaseReq({ ...rest, deviceId: identity.deviceId, oaid: identity.oaid, platform: 'ANDROID' })
  }

  /** The headers of every request. What can't be told is left out; it never fails. */
  static async buildCommonHeaders(): Promise<Record<string, string>> {
    // Each asynchronous read has its own fallback: a failed build date becomes '' and is dropped
    // below, a failed channel becomes 'official'.
    const headers = {
      platform: 'ANDROID',
      appId: Device.getPackageName,
      versionName: Device.getAppVersion,
      versionCode: Device.getVersionCode,
      pkgDate: (await DeviceProfileService.instance.getPkgDate().catch(() => undefined)) ?? '',
      channel: await BaseReq.resolveRuntimeChannel().catch(() => defaultChannel),
    }
    // Trimming comes before the filter, so '  ' is left out and ' 1.2 ' is sent as '1.2'.
    return Object.fromEntries(
      Object.entries(headers)
        .map(([name, value]) => [name, value.trim()] as const)
        .filter(([, value]) => value !== ''),
    )
  }

  /**
   * A failed read passes through to the caller; only `buildCommonHeaders` catches it.
   */
  static async resolveRuntimeChannel(): Promise<string> {
    const installChannel = await DeviceProfileService.instance.getInstallChannel()
    return BaseReq.resolveChannelFromCollected({ installChannel })
  }

  static resolveChannelFromCollected(collected: { readonly installChannel?: string }): string {
    // `||` and not `??`, so that a blank channel also becomes 'official'.
    return collected.installChannel?.trim() || defaultChannel
  }

  /**
   * Blank optional ids, brand and build date are left out. The other fields are sent even when
   * empty.
   */
  toJson(): JsonMap {
    return {
      deviceId: this.deviceId,
      ...withoutBlank({ androidId: this.androidId, oaid: this.oaid, idfv: this.idfv, idfa: this.idfa }),
      platform: this.platform,
      osVersion: this.osVersion,
      channel: this.channel,
      ...withoutBlank({ brand: this.brand }),
      model: this.model,
      appId: this.appId,
      versionCode: this.versionCode,
      versionName: this.versionName,
      ...withoutBlank({ pkgDate: this.pkgDate }),
    }
  }
}

/**
 * Trims only to test: ' a ' is kept with its spaces, '  ' is dropped.
 */
export const withoutBlank = (texts: Readonly<Record<string, string | undefined>>): JsonMap =>
  Object.fromEntries(Object.entries(texts).filter(([, text]) => text !== undefined && text.trim() !== ''))
