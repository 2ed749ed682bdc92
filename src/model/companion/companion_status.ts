import { readMember } from '../../lib_base/util/record_reader'

/** Where the user's application to become a companion stands. */
export const CompanionApplicationStatus = {
  notApplied: 'NOT_APPLIED',
  pendingApproval: 'PENDING_APPROVAL',
  approved: 'APPROVED',
  rejected: 'REJECTED',
} as const
export type CompanionApplicationStatus = keyof typeof CompanionApplicationStatus
export const readCompanionApplicationStatus = (value: unknown): CompanionApplicationStatus =>
  readMember(value, CompanionApplicationStatus, 'notApplied')

/** Whether the companion shows as online. */
export const CompanionOnlineVisibilityStatus = {
  online: 'ONLINE',
  hidden: 'HIDDEN',
  unknown: 'UNKNOWN',
} as const
export type CompanionOnlineVisibilityStatus = keyof typeof CompanionOnlineVisibilityStatus
export const readCompanionOnlineVisibilityStatus = (value: unknown): CompanionOnlineVisibilityStatus =>
  readMember(value, CompanionOnlineVisibilityStatus, 'unknown')

/** Whether the companion, or one of its skills, takes orders. */
export const CompanionAcceptOrderStatus = {
  available: 'AVAILABLE',
  unavailable: 'UNAVAILABLE',
  unknown: 'UNKNOWN',
} as const
export type CompanionAcceptOrderStatus = keyof typeof CompanionAcceptOrderStatus
export const readCompanionAcceptOrderStatus = (value: unknown): CompanionAcceptOrderStatus =>
  readMember(value, CompanionAcceptOrderStatus, 'unknown')

/** Whether buyers see a skill. */
export const CompanionSkillVisibilityStatus = {
  onShelf: 'ON_SHELF',
  offShelf: 'OFF_SHELF',
  unknown: 'UNKNOWN',
} as const
export type CompanionSkillVisibilityStatus = keyof typeof CompanionSkillVisibilityStatus
export const readCompanionSkillVisibilityStatus = (value: unknown): CompanionSkillVisibilityStatus =>
  readMember(value, CompanionSkillVisibilityStatus, 'unknown')

/** Where the review of a skill's content stands. */
export const CompanionSkillContentReviewStatus = {
  none: 'NONE',
  draft: 'DRAFT',
  pendingApproval: 'PENDING_APPROVAL',
  rejected: 'REJECTED',
  unknown: 'UNKNOWN',
} as const
export type CompanionSkillContentReviewStatus = keyof typeof CompanionSkillContentReviewStatus
export const readCompanionSkillContentReviewStatus = (value: unknown): CompanionSkillContentReviewStatus =>
  readMember(value, CompanionSkillContentReviewStatus, 'unknown')
