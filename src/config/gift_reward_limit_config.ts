import {
  isMap,
  type JsonMap,
  readOptionalInt,
  readText,
  readTruth,
  strictTruth,
} from '../lib_base/util/record_reader'

const largestAmount = 2 ** 31

/** How many diamonds a user may give away at once and in a day, and what to say about it. */
export class GiftRewardLimitConfig {
  readonly enabled: boolean = true
  readonly singleWarnDiamond: number = 1000
  readonly singleConfirmDiamond: number = 3000
  readonly singleLimitDiamond: number = 5000
  readonly dailyWarnDiamond: number = 8000
  readonly dailyLimitDiamond: number = 10000
  readonly singleWarnTip: string = '当前为大额打赏，请理性消费'
  readonly singleConfirmTip: string = '当前单次打赏金额较高，请确认是否继续赠送'
  readonly singleLimitTip: string = '单次打赏金额已超上限，请减少金额后再试'
  readonly dailyWarnTip: string = '今日打赏金额已较高，请理性消费'
  readonly dailyLimitTip: string = '今日打赏已达上限，暂无继续赠送礼物'
  readonly dailyBlockedTip: string = '今日打赏已达上限，请明日再试'

  constructor(fields: Partial<GiftRewardLimitConfig> = {}) {
    Object.assign(this, fields)
  }

  static fromJson(json: unknown): GiftRewardLimitConfig {
    const defaults = new GiftRewardLimitConfig()
    if (!isMap(json)) return defaults
    const amount = (key: AmountKey) => {
      const read = readOptionalInt(json[key]) ?? 0
      return read > 0 ? read : defaults[key]
    }
    const singleWarnDiamond = amount('singleWarnDiamond')
    const singleConfirmDiamond = between(singleWarnDiamond, amount('singleConfirmDiamond'))
    const dailyWarnDiamond = amount('dailyWarnDiamond')
    return new GiftRewardLimitConfig({
      enabled: readTruth(json.enabled, true, strictTruth),
      singleWarnDiamond,
      singleConfirmDiamond,
      singleLimitDiamond: between(singleConfirmDiamond, amount('singleLimitDiamond')),
      dailyWarnDiamond,
      dailyLimitDiamond: between(dailyWarnDiamond, amount('dailyLimitDiamond')),
      ...tips(json, defaults),
    })
  }

  toJson(): JsonMap {
    return Object.fromEntries(Object.entries(this))
  }
}

type AmountKey = {
  [Key in keyof GiftRewardLimitConfig]: GiftRewardLimitConfig[Key] extends number ? Key : never
}[keyof GiftRewardLimitConfig]

const between = (least: number, amount: number) => Math.max(least, Math.min(amount, largestAmount))

function tips(json: JsonMap, defaults: GiftRewardLimitConfig): Partial<GiftRewardLimitConfig> {
  const keys = Object.entries(defaults).filter(([key]) => key.endsWith('Tip'))
  return Object.fromEntries(keys.map(([key, text]) => [key, readText(json[key], text)]))
}
