import { by, int, jsonRecord, records, text } from '../../lib_base/util/json_record'
import { readMember } from '../../lib_base/util/record_reader'

export const CompanionScoreMetricType = {
  returnRate: 'RETURN_RATE',
  avgReturnAmount: 'AVG_RETURN_AMOUNT',
  goodReviewRate: 'GOOD_REVIEW_RATE',
  unknown: 'UNKNOWN',
} as const
export type CompanionScoreMetricType = keyof typeof CompanionScoreMetricType

export const CompanionScoreMetricLevel = {
  excellent: 'EXCELLENT',
  good: 'GOOD',
  normal: 'NORMAL',
  poor: 'POOR',
  unknown: 'UNKNOWN',
} as const
export type CompanionScoreMetricLevel = keyof typeof CompanionScoreMetricLevel

const NOTHING = '--'

class CompanionScoreMetricDetail extends jsonRecord({ label: text(), value: text() }) {}

/** One side of a companion's work, with its grade. */
export class CompanionScoreMetric extends jsonRecord({
  type: by((value) => readMember(value, CompanionScoreMetricType, 'unknown', { byName: true })),
  title: text(),
  displayValue: text().or(NOTHING),
  level: by((value) => readMember(value, CompanionScoreMetricLevel, 'unknown', { byName: true })),
  levelText: text(),
  description: text(),
  details: records(CompanionScoreMetricDetail),
}) {
  get valueText(): string {
    if (this.displayValue !== NOTHING) return this.displayValue
    return this.type === 'returnRate' || this.type === 'goodReviewRate' ? '0%' : '0'
  }
}

/** A skill that can be looked at by itself. */
class CompanionScoreSkillOption extends jsonRecord({
  companionSkillId: text(),
  catalogSkillId: text(),
  skillName: text(),
  iconUrl: text(),
}) {}

/** What the back end makes of a companion's work, for all skills or for one. */
export class CompanionScoreResp extends jsonRecord({
  maxScore: int().or(800),
  totalScore: int().optional,
  scoreDisplayText: text().or(NOTHING),
  periodDays: int().or(30),
  /** As the back end writes it. */
  settledAt: text(),
  nextSettleAt: text(),
  /** '' for all skills. */
  selectedCompanionSkillId: text(),
  skillOptions: records(CompanionScoreSkillOption),
  metrics: records(CompanionScoreMetric),
}) {
  get totalText(): string {
    return this.scoreDisplayText === NOTHING ? '0' : this.scoreDisplayText
  }
}
