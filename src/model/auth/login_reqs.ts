/** What each sign-in request says besides the device and the app. */

export interface SendLoginCodeReq {
  readonly mobile: string
  readonly scene: 'LOGIN'
}

export interface MobileLoginReq {
  readonly mobile: string
  readonly code: string
}

export interface WechatLoginReq {
  readonly code: string
}

export interface QqLoginReq {
  readonly accessToken: string
  readonly openId: string
}

export interface DouyinLoginReq {
  readonly code: string
}

export interface LoginAppleReq {
  /**
   * These two names are in snake case, unlike those of the other sign-ins.
   */
  readonly identity_token: string
  readonly user_identifier: string
}

export interface OneClickLoginReq {
  readonly yidunToken: string
  readonly yidunAccessToken: string
}

/**
 * Carries no tag: the WeChat and Douyin requests have the same shape, so whoever holds a
 * `LoginReq` must know from elsewhere which platform its `code` belongs to.
 */
export type LoginReq =
  MobileLoginReq | WechatLoginReq | QqLoginReq | DouyinLoginReq | LoginAppleReq | OneClickLoginReq
