import { child, jsonRecord, text, whole } from '../../lib_base/util/json_record'
import { record } from '../../lib_base/util/record'

/** What the spotlight card shows. */
export class HomeSpotlightCompanion extends record<{
  readonly userId: string
  readonly imageUrl: string
  readonly nickname: string
  readonly skillName: string
  readonly priceText: string
  readonly companionSkillId: string
}>() {
  /** Stands in the card while there is no companion. */
  static readonly placeholder = new HomeSpotlightCompanion({
    userId: '',
    imageUrl: '',
    nickname: '发现优质陪玩',
    skillName: '正在推荐',
    priceText: '稍后查看',
    companionSkillId: '',
  })

  get hasUser(): boolean {
    return this.userId.trim() !== ''
  }
  get hasSkill(): boolean {
    return this.companionSkillId.trim() !== ''
  }
  get canOpen(): boolean {
    return this.hasUser && this.hasSkill
  }
  get unavailableToast(): string {
    return this.hasUser ? '该技能暂不可用' : '该用户暂不可查看'
  }
}

/** The companion that the back end puts into the spotlight, and why. */
export class HomeSpotlightCompanionItemResp extends jsonRecord({
  userId: text(),
  companionSkillId: text(),
  catalogSkillId: text(),
  nickname: text(),
  avatarUrl: text(),
  coverUrl: text(),
  skillName: text(),
  priceText: text(),
  firstOrderPriceText: text(),
  sourceType: text(),
  sourceLabel: text(),
  sourceRank: whole().optional,
}) {
  toViewData(): HomeSpotlightCompanion {
    const { userId, nickname, skillName, priceText, companionSkillId } = this
    const imageUrl = this.coverUrl || this.avatarUrl
    return new HomeSpotlightCompanion({ userId, imageUrl, nickname, skillName, priceText, companionSkillId })
  }
}

/** An answer in which no companion can be read means that there is none. */
export class HomeSpotlightCompanionResp extends jsonRecord({
  companion: child(HomeSpotlightCompanionItemResp),
}) {}
