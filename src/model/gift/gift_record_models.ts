/*
 * Reads the pages of gifts given and received. A page reads its list into records, and a record
 * reads its gift, sender and receiver into small objects that supply a display name when the data
 * has none. Times of different shapes are first brought to one DateTime, from which both the month
 * key for grouping and the shown time are derived.
 */
import { type DateTime, dateTimeText, parseDateTime } from '../../lib_base/util/date_time'
import { by, from, int, jsonRecord, records, text } from '../../lib_base/util/json_record'
import { monthKeyOf } from '../../lib_base/util/months'
import { byText, plainTruth, readInt, readOptionalTruth, readText } from '../../lib_base/util/record_reader'

class GiftRecordUserInfo extends jsonRecord({ uid: text(), nickname: text(), avatar: text() }) {
  get displayName(): string {
    return this.nickname || this.uid || '未知用户'
  }
}

class GiftRecordGiftInfo extends jsonRecord({ name: text(), icon: text() }) {
  get displayName(): string {
    return this.name || '礼物'
  }
}

const person = (key: string) => by((value) => GiftRecordUserInfo.fromJson(value), key)

/** One gift that somebody gave to somebody. */
export class GiftRecordItem extends jsonRecord({
  id: text(),
  gift: by((value) => GiftRecordGiftInfo.fromJson(value)),
  sender: person('sender'),
  receiver: person('receiver'),
  quantity: from((json) => Math.min(9999, Math.max(1, readInt(json.quantity, 1)))),
  createTime: by(readRecordTime),
}) {
  get monthKey(): string {
    return monthKeyOf(this.createTime)
  }

  /** "2024-03-05 09:07" */
  get displayTime(): string {
    // The first 16 characters end at the minutes, so the seconds are cut off.
    return this.createTime ? dateTimeText(this.createTime).slice(0, 16).replace('T', ' ') : '--'
  }
}

/** Seconds or milliseconds since the epoch, the parts of a local time in a list, or a text. */
function readRecordTime(value: unknown): DateTime | undefined {
  // Below 100,000,000,000 in size the number is taken for seconds: 1,709,629,620 is multiplied by
  // 1000, while 1,709,629,620,000 stays as it is. Milliseconds from before March 1973 would
  // therefore be misread as seconds.
  if (typeof value === 'number') {
    const time = Math.trunc(value)
    return { ms: Math.abs(time) < 100_000_000_000 ? time * 1000 : time, hasZone: false }
  }
  if (!Array.isArray(value)) return parseDateTime(readText(value))
  // The day falls back to 1 both when it is absent and when it can't be read. The other parts fall
  // back to 0, which for year and month means no time at all.
  const [year = 0, month = 0, day = 1, ...clock] = value.map((part, at) => readInt(part, at === 2 ? 1 : 0))
  const [hour = 0, minute = 0, second = 0] = clock
  if (year <= 0 || month <= 0) return undefined
  // Date counts months from 0, so [2024, 3, 5, 9, 7] needs month 2 to give 5 March.
  return { ms: new Date(year, month - 1, day, hour, minute, second).getTime(), hasZone: false }
}

export class GiftRecordPageResp extends jsonRecord({
  list: records(GiftRecordItem),
  page: int().or(1),
  total: int(),
  noMore: from((json) => {
    // With page 2, size 20 and total 45, 40 >= 45 is false, so more follows. A readable noMore
    // overrides this sum.
    const isLast = readInt(json.page, 1) * readInt(json.size, 20) >= readInt(json.total)
    return readOptionalTruth(json.noMore, byText(plainTruth)) ?? isLast
  }),
}) {}
