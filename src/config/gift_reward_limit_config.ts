/*
 * Reads the gift limits so that the amounts always rise in order, whatever the back end sends.
 * Each amount or tip that is missing or unreadable takes its default first, and only then are the
 * amounts compared with each other. The single amounts form one chain and the daily ones another;
 * the two aren't compared.
 */
import { record } from '../lib_base/util/record'
import { asMap, readOptionalInt, readText, readTruth, strictTruth } from '../lib_base/util/record_reader'

const defaults = {
  enabled: true,
  singleWarnDiamond: 1000,
  singleConfirmDiamond: 3000,
  singleLimitDiamond: 5000,
  dailyWarnDiamond: 8000,
  dailyLimitDiamond: 10000,
  singleWarnTip: '当前为大额打赏，请理性消费',
  singleConfirmTip: '当前单次打赏金额较高，请确认是否继续赠送',
  singleLimitTip: '单次打赏金额已超上限，请减少金额后再试',
  dailyWarnTip: '今日打赏金额已较高，请理性消费',
  dailyLimitTip: '今日打赏已达上限，暂无继续赠送礼物',
  dailyBlockedTip: '今日打赏已达上限，请明日再试',
}

const largestAmount = 2 ** 31
/**
 * The lower bound is applied last, so it wins over the cap and the order holds in any case.
 */
const between = (least: number, amount: number) => Math.max(least, Math.min(amount, largestAmount))

/** How many diamonds a user may give away at once and in a day, and what to say about it. */
export class GiftRewardLimitConfig extends record<typeof defaults>() {
  static fromJson(value: unknown): GiftRewardLimitConfig {
    const json = asMap(value)
    // Zero and negative amounts count as unset, just like unreadable ones, and give the default.
    const amount = (key: `${'single' | 'daily'}${'Warn' | 'Limit'}Diamond` | 'singleConfirmDiamond') => {
      const read = readOptionalInt(json[key]) ?? 0
      return read > 0 ? read : defaults[key]
    }
    const tip = (
      key: `${'single' | 'daily'}${'Warn' | 'Limit'}Tip` | 'singleConfirmTip' | 'dailyBlockedTip',
    ) => readText(json[key], defaults[key])
    const singleWarnDiamond = amount('singleWarnDiamond')
    // Each step is bounded by the result of the one before. With a warn amount of 4000 and nothing
    // else sent, the default confirm amount of 3000 is raised to 4000, and the limit stays at
    // 5000.
    const singleConfirmDiamond = between(singleWarnDiamond, amount('singleConfirmDiamond'))
    const dailyWarnDiamond = amount('dailyWarnDiamond')
    return new GiftRewardLimitConfig({
      enabled: readTruth(json.enabled, defaults.enabled, strictTruth),
      singleWarnDiamond,
      singleConfirmDiamond,
      singleLimitDiamond: between(singleConfirmDiamond, amount('singleLimitDiamond')),
      dailyWarnDiamond,
      dailyLimitDiamond: between(dailyWarnDiamond, amount('dailyLimitDiamond')),
      singleWarnTip: tip('singleWarnTip'),
      singleConfirmTip: tip('singleConfirmTip'),
      singleLimitTip: tip('singleLimitTip'),
      dailyWarnTip: tip('dailyWarnTip'),
      dailyLimitTip: tip('dailyLimitTip'),
      dailyBlockedTip: tip('dailyBlockedTip'),
    })
  }

  toJson(): object {
    return { ...this }
  }
}
