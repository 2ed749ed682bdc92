import type { JsonMap } from '../../lib_base/util/record_reader'
import type { WechatSdk } from '../third_party_login/login_sdks'

/** What the payment apps' own kits can do, as far as the app needs it. */

export interface WechatPayRequest {
  readonly appId: string
  readonly partnerId: string
  readonly prepayId: string
  readonly packageValue: string
  readonly nonceStr: string
  readonly timestamp: number
  readonly sign: string
}

export interface WechatPaySdk extends Pick<WechatSdk, 'events' | 'registerApp' | 'isInstalled'> {
  /** True when the other app has come up. Its answer comes later, on `events`, or never. */
  pay(request: WechatPayRequest): Promise<boolean>
}

export interface AlipaySdk {
  registerApp(appId: string): Promise<void>
  /** "resultStatus" and "memo". */
  pay(orderString: string): Promise<JsonMap>
}
