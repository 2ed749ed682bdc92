import { readMember } from '../../lib_base/util/record_reader'

export const Gender = { male: 'MALE', female: 'FEMALE', unknown: 'UNKNOWN' } as const
export type Gender = keyof typeof Gender
export const readGender = (value: unknown): Gender =>
  readMember(value, Gender, 'unknown', { aliases: { 1: 'male', 2: 'female' } })

export const UserRole = {
  player: 'PLAYER',
  companion: 'COMPANION',
  cs: 'CS',
  admin: 'ADMIN',
  superAdmin: 'SUPER_ADMIN',
} as const
export type UserRole = keyof typeof UserRole
export const readUserRole = (value: unknown): UserRole => readMember(value, UserRole, 'player')

/** Who the user currently acts as. */
export const UserIdentity = { player: 'PLAYER', companion: 'COMPANION' } as const
export type UserIdentity = keyof typeof UserIdentity
export const readUserIdentity = (value: unknown): UserIdentity => readMember(value, UserIdentity, 'player')

export const LoginType = {
  anonymous: 'ANONYMOUS',
  normal: 'NORMAL',
  mobile: 'MOBILE',
  wechat: 'WECHAT',
  wechatMp: 'WECHAT_MP',
  qq: 'QQ',
  douyin: 'DOUYIN',
  apple: 'APPLE',
  oneclick: 'ONECLICK',
  wechatMpMobile: 'WECHAT_MP_MOBILE',
  wechatWeb: 'WECHAT_WEB',
} as const
export type LoginType = keyof typeof LoginType
export const readLoginType = (value: unknown): LoginType =>
  readMember(value, LoginType, 'anonymous', { byName: true, aliases: { PHONE: 'mobile' } })

export const UserProfileReviewStatus = {
  none: '',
  pending: 'PENDING',
  autoPassed: 'AUTO_PASSED',
  autoRejected: 'AUTO_REJECTED',
  manualPassed: 'MANUAL_PASSED',
  manualRejected: 'MANUAL_REJECTED',
} as const
export type UserProfileReviewStatus = keyof typeof UserProfileReviewStatus
export const readUserProfileReviewStatus = (value: unknown): UserProfileReviewStatus =>
  readMember(value, UserProfileReviewStatus, 'none', { byName: true })
