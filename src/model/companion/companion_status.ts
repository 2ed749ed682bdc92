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

interface SkillReviewMeaning {
  /** How the companion's list marks the skill. Without a mark it says whether buyers see it, which can be changed. */
  readonly mark: { readonly label: string; readonly color: string } | undefined
  /** The reviewer has the content, or had it and refused it. */
  readonly isSubmitted: boolean
  /** The list offers to change the skill. */
  readonly canManage: boolean
  /** Told to a companion who has just sent the skill. */
  readonly outcome: string
}

/** What each status means: whatever depends on the review of a skill is read from here. */
export const companionSkillReviews: Readonly<Record<CompanionSkillContentReviewStatus, SkillReviewMeaning>> =
  {
    none: { mark: undefined, isSubmitted: false, canManage: true, outcome: '资料已发布' },
    draft: {
      mark: { label: '待完善', color: '#a9aeb5' },
      isSubmitted: false,
      canManage: true,
      outcome: '保存成功',
    },
    pendingApproval: {
      mark: { label: '审核中', color: '#ffbb00' },
      isSubmitted: true,
      canManage: false,
      outcome: '资料审核中',
    },
    rejected: {
      mark: { label: '未通过', color: '#e25b5b' },
      isSubmitted: true,
      canManage: true,
      outcome: '资料未通过，请修改后重试',
    },
    unknown: { mark: undefined, isSubmitted: false, canManage: true, outcome: '保存成功' },
  }
