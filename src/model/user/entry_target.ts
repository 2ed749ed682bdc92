import { parseDateTime } from '../../lib_base/util/date_time'
import type { UserResp } from './user_resp'

export type AuthenticatedEntryTarget = 'youthMode' | 'profileSetup' | 'home'

/** The steps of the profile setup, in their order. */
export type ProfileSetupEntryStep = 'basicInfo' | 'avatarNickname' | 'interests'

/** Where a signed-in user goes first. */
export function resolveAuthenticatedEntryTarget(user: UserResp): AuthenticatedEntryTarget {
  if (shouldEnterYouthMode(user)) return 'youthMode'
  return shouldEnterProfileSetupAfterLogin(user) ? 'profileSetup' : 'home'
}

export const shouldEnterYouthMode = (user: UserResp): boolean =>
  user.isLogin && user.youthModePassword.trim() !== ''

export const shouldEnterProfileSetupAfterLogin = (user: UserResp): boolean =>
  resolveProfileSetupEntryStep(user) !== undefined

/** The first step that is still missing; undefined when the profile is complete. */
export function resolveProfileSetupEntryStep(user: UserResp): ProfileSetupEntryStep | undefined {
  if (user.gender === 'unknown' || !parseDateTime(user.birthDate)) return 'basicInfo'
  if (!user.hasAvatar || !user.hasNickname) return 'avatarNickname'
  return user.needCompleteProfile ? 'interests' : undefined
}
