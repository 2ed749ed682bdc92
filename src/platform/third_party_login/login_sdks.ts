import type { EventStream } from '../../lib_base/util/event_stream'

/** What the other platforms' own kits can do, as far as the app needs it. Answers come later, on `events`. */

/** The state comes back with the answer, which proves that the answer belongs to the request. */
export interface AuthorisationRequest {
  readonly scope: string
  readonly state: string
}

export interface WechatResponse {
  /** The kit also reports payments and shares. */
  readonly type: 'auth' | 'pay' | 'share'
  readonly state?: string
  readonly errCode: number
  readonly code?: string
  readonly errStr?: string
}

export interface WechatSdk {
  readonly events: EventStream<WechatResponse>
  registerApp(appId: string): Promise<boolean>
  isInstalled(): Promise<boolean>
  /** True when the request has reached the other app. */
  sendAuth(request: AuthorisationRequest): Promise<boolean>
}

export interface QqResponse {
  readonly type: 'login' | 'share'
  readonly state?: string
  readonly ret: number
  readonly accessToken?: string
  readonly openid?: string
  readonly msg?: string
}

export interface QqSdk {
  readonly events: EventStream<QqResponse>
  setIsPermissionGranted(granted: boolean): Promise<void>
  registerApp(appId: string): Promise<void>
  isQqInstalled(): Promise<boolean>
  isTimInstalled(): Promise<boolean>
  login(request: AuthorisationRequest): Promise<void>
}

export interface DouyinResponse {
  readonly state?: string
  readonly code?: number
  readonly grantedPermission?: string
  readonly authCode?: string
}

export interface DouyinSdk {
  readonly events: EventStream<DouyinResponse>
  registerApp(appId: string): Promise<void>
  authorize(request: AuthorisationRequest): Promise<void>
}
