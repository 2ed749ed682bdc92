import { record } from '../../lib_base/util/record'
import {
  asMap,
  type JsonMap,
  readOptionalWhole,
  readRecord,
  readText,
} from '../../lib_base/util/record_reader'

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
export class HomeSpotlightCompanionItemResp extends record<{
  readonly userId: string
  readonly companionSkillId: string
  readonly catalogSkillId: string
  readonly nickname: string
  readonly avatarUrl: string
  readonly coverUrl: string
  readonly skillName: string
  readonly priceText: string
  readonly firstOrderPriceText: string
  readonly sourceType: string
  readonly sourceLabel: string
  readonly sourceRank?: number
}>() {
  static fromJson(json: JsonMap): HomeSpotlightCompanionItemResp {
    return new HomeSpotlightCompanionItemResp({
      userId: readText(json.userId),
      companionSkillId: readText(json.companionSkillId),
      catalogSkillId: readText(json.catalogSkillId),
      nickname: readText(json.nickname),
      avatarUrl: readText(json.avatarUrl),
      coverUrl: readText(json.coverUrl),
      skillName: readText(json.skillName),
      priceText: readText(json.priceText),
      firstOrderPriceText: readText(json.firstOrderPriceText),
      sourceType: readText(json.sourceType),
      sourceLabel: readText(json.sourceLabel),
      sourceRank: readOptionalWhole(json.sourceRank),
    })
  }

  toViewData(): HomeSpotlightCompanion {
    const { userId, nickname, skillName, priceText, companionSkillId } = this
    const imageUrl = this.coverUrl || this.avatarUrl
    return new HomeSpotlightCompanion({ userId, imageUrl, nickname, skillName, priceText, companionSkillId })
  }
}

export class HomeSpotlightCompanionResp extends record<{
  readonly companion?: HomeSpotlightCompanionItemResp
}>() {
  /** Any answer that holds no companion is one without. */
  static fromJson(json: unknown): HomeSpotlightCompanionResp {
    const companion = readRecord(asMap(json).companion, HomeSpotlightCompanionItemResp.fromJson)
    return new HomeSpotlightCompanionResp({ companion })
  }
}
