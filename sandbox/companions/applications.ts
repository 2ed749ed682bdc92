import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { ImService } from '../im/im_service'
import { groupOf } from '../skills/catalogue'
import { usualServices } from '../skills/usual_services'
import { FaceChecks } from '../verification/face_checks'
import { RealPeople } from '../verification/real_people'
import { type Companion, type CompanionSkill, Companions, type SkillOffer } from './companions'
import { IntroQuiz } from './intro_quiz'
import { newSkill } from './new_skill'
import { readOffer } from './offer_form'
import { showSkillToEdit } from './own_skill_view'
import { Reviewer } from './reviewer'

/** Everybody can offer it, so new companions begin with it. */
export const FIRST_SKILL = 'talk'

interface Application {
  readonly userId: string
  readonly offer: SkillOffer
  /** Epoch milliseconds. */
  readonly submittedAt: number
  /** 0 while it is under review. */
  readonly auditedAt: number
  /** What the reviewer has against it. */
  readonly remark: string
}

type ApplicationStatus = Companion['applicationStatus']

/** What each status allows, and where its applicant stands. Other steps come before the application. */
const statuses = {
  NOT_APPLIED: { canSubmit: true, entryState: undefined },
  PENDING_APPROVAL: { canSubmit: false, entryState: 'PENDING' },
  REJECTED: { canSubmit: true, entryState: 'REJECTED' },
  APPROVED: { canSubmit: false, entryState: 'APPROVED' },
} as const satisfies Readonly<Record<ApplicationStatus | 'NOT_APPLIED', object>>

/** Who wants to become a companion, and with which first skill. */
export class Applications {
  readonly #sandbox: Sandbox
  readonly #accounts: Accounts
  readonly #companions: Companions
  readonly #applications: Table<Application>
  readonly #reviewer: Reviewer

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#accounts = sandbox.service(Accounts)
    this.#companions = sandbox.service(Companions)
    this.#applications = sandbox.world.table('companion_applications')
    this.#reviewer = sandbox.service(Reviewer)
    sandbox.every(1_000, () => this.#review())
  }

  /** Where the user stands on the way to become a companion. */
  showState(userId: string): object {
    const application = this.show(userId)
    const isCompanion = application.applicationStatus === 'APPROVED'
    const introQuizPassed = isCompanion || this.#sandbox.service(IntroQuiz).hasPassed(userId)
    const realPersonAuthPassed = this.#sandbox.service(RealPeople).has(userId)
    const { realNameStatus = false, mobile = '' } = this.#accounts.find(userId) ?? {}
    const next = !introQuizPassed ? 'QUIZ' : !realPersonAuthPassed ? 'REAL_PERSON_AUTH' : 'PROFILE'
    return {
      ...application,
      entryState: statuses[application.applicationStatus].entryState ?? next,
      introQuizPassed,
      realNameVerified: realNameStatus || realPersonAuthPassed,
      realPersonAuthPassed,
      realPersonAuthFailReason: this.#sandbox.service(FaceChecks).failReasonOf(userId),
      mobileBound: mobile !== '',
      canSubmitApplication: application.canSubmit,
    }
  }

  show(userId: string) {
    this.#review()
    const application = this.#applications.get(userId)
    const applicationStatus: ApplicationStatus | 'NOT_APPLIED' =
      this.#companions.find(userId)?.applicationStatus ?? 'NOT_APPLIED'
    return {
      applicationStatus,
      canSubmit: statuses[applicationStatus].canSubmit,
      canSwitchPanel: applicationStatus === 'APPROVED',
      reviewSlaText: this.#reviewer.timeText,
      auditRemark: application?.remark ?? '',
      submittedAt: application ? localTime(application.submittedAt) : '',
      auditedAt: application?.auditedAt ? localTime(application.auditedAt) : '',
      defaultSkillSnapshot:
        application && showSkillToEdit({ ...firstSkillOf(userId), draft: application.offer }, ''),
    }
  }

  submit(userId: string, form: Readonly<Record<string, unknown>>): void {
    const { mobile, avatar, nickname, gender = '', birthDate } = this.#accounts.find(userId) ?? {}
    if (!this.show(userId).canSubmit) throw new ApiError(409, '你已经提交过申请了')
    if (!this.#sandbox.service(IntroQuiz).hasPassed(userId)) throw new ApiError(403, '请先通过入门测试')
    if (!this.#sandbox.service(RealPeople).has(userId)) throw new ApiError(403, '请先完成实名认证')
    if (!mobile) throw new ApiError(403, '请先绑定手机号')
    if (!avatar || !nickname || !birthDate || !['MALE', 'FEMALE'].includes(gender))
      throw new ApiError(403, '请先完善个人资料')
    if (form.agreedToTerms !== true) throw new ApiError(400, '请先勾选申请协议')
    const { skillLevelId, skillPriceOptionId, unitTemplateId, voiceIntroUrl, voiceDurationSeconds } = form
    const [[name, description] = []] = usualServices[groupOf(FIRST_SKILL)?.id ?? ''] ?? []
    const service = { id: 'local-1', name, description, skillPriceOptionId, unitTemplateId }
    const offer = readOffer(
      {
        skillLevelId,
        description: form.skillIntroduction,
        // The level of a voice needs no proof: its own picture takes the screenshot's place.
        levelScreenshotUrls: [`/media/levels/${skillLevelId}.webp`],
        voiceIntroUrl,
        voiceDurationSeconds,
        serviceItems: [service],
      },
      firstSkillOf(userId),
      gender,
    )
    const submittedAt = this.#sandbox.now()
    this.#applications.set(userId, { userId, offer, submittedAt, auditedAt: 0, remark: '' })
    this.#setStatus(userId, 'PENDING_APPROVAL')
  }

  pending(): readonly Application[] {
    return this.#applications.all().filter(({ auditedAt }) => auditedAt === 0)
  }

  #review(): void {
    for (const { userId, offer, submittedAt } of this.pending()) {
      const remark = this.#reviewer.verdictOn(offer.introduction, submittedAt)
      if (remark !== undefined) this.decide(userId, remark)
    }
  }

  /** The remark says what there is against the application; '' approves it. */
  decide(userId: string, remark: string): void {
    const application = this.pending().find((each) => each.userId === userId)
    if (!application) throw new ApiError(404, '没有等待审核的申请')
    const now = this.#sandbox.now()
    this.#applications.update(userId, { auditedAt: now, remark })
    this.#setStatus(userId, remark ? 'REJECTED' : 'APPROVED')
    this.#sandbox.service(ImService).sendNotice(
      userId,
      remark
        ? {
            content: `你的陪玩师申请未通过审核：${remark}。`,
            button: { text: '去修改', path: '/companion/onboarding' },
          }
        : { content: '你已经是陪玩师了！在「我的」里点「切换」，就能管理技能和订单。' },
    )
    if (remark) return
    const { offer, submittedAt } = application
    this.#companions.setSkill({ ...firstSkillOf(userId), published: offer, submittedAt, approvedAt: now })
    this.#accounts.update(userId, { roles: ['PLAYER', 'COMPANION'] })
  }

  #setStatus(userId: string, applicationStatus: ApplicationStatus): void {
    const isApproved = applicationStatus === 'APPROVED'
    this.#companions.set({
      userId,
      applicationStatus,
      approvedAt: isApproved ? this.#sandbox.now() : 0,
      acceptsOrders: true,
      showsOnline: true,
      companionSkillIds: isApproved ? [firstSkillOf(userId).id] : [],
    })
  }
}

const firstSkillOf = (userId: string): CompanionSkill => ({
  ...newSkill(userId, FIRST_SKILL),
  reviewStatus: 'NONE',
})
