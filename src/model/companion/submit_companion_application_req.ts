/** The application, with the first skill. */
export interface SubmitCompanionApplicationReq {
  /** The applicant has agreed before the first step. */
  readonly agreedToTerms: true
  readonly skillPriceOptionId: string
  /** In diamonds. */
  readonly unitPrice: number
  readonly unitTemplateId: string
  readonly skillLevelId: string
  readonly skillIntroduction: string
  readonly voiceIntroUrl: string
  readonly voiceDurationSeconds: number
}
