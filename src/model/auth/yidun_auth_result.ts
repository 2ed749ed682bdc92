import type { LoginType } from '../user/user_enums'

/** Besides the plain ends: the user wants to sign in with another number, or by another platform. */
export type YidunAuthStatus =
  'success' | 'cancelled' | 'failed' | 'switchMobileRequested' | 'thirdPartyRequested'

/** How a one-click authorisation ended. */
export interface YidunAuthResult {
  readonly status: YidunAuthStatus
  /** For the user; empty on success. */
  readonly message: string
  readonly yidunToken: string
  /** Given by the mobile operator. */
  readonly accessToken: string
  /** The platform that the user has chosen instead. */
  readonly loginType?: LoginType
}

export const yidunAuthResult = (
  status: YidunAuthStatus,
  message: string,
  fields: Partial<Omit<YidunAuthResult, 'status' | 'message'>> = {},
): YidunAuthResult => ({ status, message, yidunToken: '', accessToken: '', ...fields })
