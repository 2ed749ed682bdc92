import { by, jsonRecord, member, text, truth } from '../../lib_base/util/json_record'
import { readCompanionApplicationStatus } from './companion_status'

/** Where an applicant stands. */
export const CompanionOnboardingEntryState = {
  quiz: 'QUIZ',
  realPersonAuth: 'REAL_PERSON_AUTH',
  /** The profile and the first skill are to be filled in. */
  profile: 'PROFILE',
  pending: 'PENDING',
  rejected: 'REJECTED',
  approved: 'APPROVED',
} as const
export type CompanionOnboardingEntryState = keyof typeof CompanionOnboardingEntryState

/** How far the application, with its profile and first skill, is in each state. */
const applications: Readonly<Record<CompanionOnboardingEntryState, 'none' | 'open' | 'sent'>> = {
  quiz: 'none',
  realPersonAuth: 'none',
  profile: 'open',
  pending: 'sent',
  rejected: 'open',
  approved: 'sent',
}

/** Which steps of becoming a companion are done, and which one is open. */
export class CompanionOnboardingStateResp extends jsonRecord({
  entryState: member(CompanionOnboardingEntryState, 'quiz'),
  applicationStatus: by(readCompanionApplicationStatus),
  introQuizPassed: truth(),
  realNameVerified: truth(),
  realPersonAuthPassed: truth(),
  realPersonAuthFailReason: text(),
  canSwitchPanel: truth(),
  /** What the reviewer has against the application. */
  auditRemark: text(),
  /** How long the review takes. */
  reviewSlaText: text(),
}) {
  get hasCompletedQuizStep(): boolean {
    return this.introQuizPassed
  }

  get hasCompletedRealPersonStep(): boolean {
    return this.realPersonAuthPassed || this.hasApplication
  }

  get canOpenRealPersonStep(): boolean {
    return this.introQuizPassed || this.entryState === 'realPersonAuth' || this.hasCompletedRealPersonStep
  }

  get canEditProfileStep(): boolean {
    return applications[this.entryState] === 'open'
  }

  get hasCompletedProfileStep(): boolean {
    return applications[this.entryState] === 'sent'
  }

  /** The back end keeps an application, if only an empty one. */
  get hasApplication(): boolean {
    return applications[this.entryState] !== 'none'
  }

  get isPendingAudit(): boolean {
    return this.applicationStatus === 'pendingApproval'
  }

  get isApproved(): boolean {
    return this.applicationStatus === 'approved'
  }

  get shouldHighlightRejected(): boolean {
    return this.applicationStatus === 'rejected'
  }
}
