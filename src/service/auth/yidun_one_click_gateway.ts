import type { YidunAuthResult } from '../../model/auth/yidun_auth_result'

/** Sign-in with the phone's own number, vouched for by its operator. The operations in the order of their use. */
export abstract class YidunOneClickGateway {
  /** Fails with a message for the user. */
  abstract initIfNeeded(businessId: string): Promise<void>
  /** Whether it works here and now. */
  abstract checkVerifyEnable(): Promise<boolean>
  /** Empty when there is no token. */
  abstract preFetchToken(): Promise<string>
  /** Shows the operator's page. A refusal is a result. */
  abstract requestAccessToken(): Promise<YidunAuthResult>
  abstract closeAuthView(): void
  abstract dispose(): Promise<void>
}
