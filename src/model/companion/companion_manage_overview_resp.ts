import { asRecords, by, int, jsonRecord, text, truthBy } from '../../lib_base/util/json_record'
import { byText, plainTruth } from '../../lib_base/util/record_reader'
import {
  companionSkillReviews,
  readCompanionAcceptOrderStatus,
  readCompanionApplicationStatus,
  readCompanionOnlineVisibilityStatus,
  readCompanionSkillContentReviewStatus,
  readCompanionSkillVisibilityStatus,
} from './companion_status'

/** One of a companion's own skills, as their list shows it. */
export class CompanionManageSkillItem extends jsonRecord({
  id: text(),
  catalogSkillId: text(),
  categoryId: text(),
  skillName: text(),
  iconUrl: text(),
  visibilityStatus: by(readCompanionSkillVisibilityStatus),
  acceptOrderStatus: by(readCompanionAcceptOrderStatus),
  contentReviewStatus: by(readCompanionSkillContentReviewStatus),
  /** The price of the cheapest service, in diamonds. */
  minUnitPrice: int().optional,
  minUnitTemplateName: text(),
  serviceItemCount: int(),
  skillLevelId: text(),
  skillLevelName: text(),
  description: text(),
  voiceIntroUrl: text(),
  lastReviewRemark: text(),
}) {
  get canToggleVisibility(): boolean {
    return companionSkillReviews[this.contentReviewStatus].mark === undefined
  }

  /** "30钻/局 · 2项服务"; '' while nothing can be sold. */
  get serviceSummaryText(): string {
    const { minUnitPrice = 0, minUnitTemplateName, serviceItemCount } = this
    if (minUnitPrice <= 0 || minUnitTemplateName.trim() === '' || serviceItemCount <= 0) return ''
    return `${minUnitPrice}钻/${minUnitTemplateName.trim()} · ${serviceItemCount}项服务`
  }

  get pendingSummaryText(): string {
    const { skillLevelName, description, serviceItemCount } = this
    const told = [skillLevelName.trim(), description.trim()].filter((part) => part !== '').join(' · ')
    if (told !== '') return told
    return serviceItemCount < 1 ? '资料已提交审核，等待审核结果' : `已提交${serviceItemCount}项服务，等待审核`
  }

  /** The line under the skill's name. */
  get managementSummaryText(): string {
    const { isSubmitted } = companionSkillReviews[this.contentReviewStatus]
    return this.serviceSummaryText || (isSubmitted ? this.pendingSummaryText : '未设置服务')
  }
}

/** Where a companion stands. Whatever changes something about it answers with this, too. */
export class CompanionManageOverviewResp extends jsonRecord({
  applicationStatus: by(readCompanionApplicationStatus),
  canManage: truthBy(byText(plainTruth)),
  acceptOrderStatus: by(readCompanionAcceptOrderStatus),
  onlineVisibilityStatus: by(readCompanionOnlineVisibilityStatus),
  primaryCompanionSkillId: text(),
  /** In the order of the companion's choice. */
  skills: by(asRecords(CompanionManageSkillItem)),
}) {}
