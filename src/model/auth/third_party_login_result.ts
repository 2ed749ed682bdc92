/** "unavailable": the other app or its configuration is missing, or the way in isn't supported. */
export type ThirdPartyLoginStatus = 'success' | 'cancelled' | 'failed' | 'unavailable'

/** How an authorisation by another platform ended. A text that doesn't apply is empty. */
export class ThirdPartyLoginResult {
  readonly code: string
  readonly accessToken: string
  readonly openId: string
  readonly identityToken: string
  readonly userIdentifier: string

  constructor(
    readonly status: ThirdPartyLoginStatus,
    /** For the user; empty on success. */
    readonly message = '',
    credentials: Partial<Omit<ThirdPartyLoginResult, 'status' | 'message'>> = {},
  ) {
    this.code = credentials.code ?? ''
    this.accessToken = credentials.accessToken ?? ''
    this.openId = credentials.openId ?? ''
    this.identityToken = credentials.identityToken ?? ''
    this.userIdentifier = credentials.userIdentifier ?? ''
  }
}
