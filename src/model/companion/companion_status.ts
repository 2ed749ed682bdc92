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
