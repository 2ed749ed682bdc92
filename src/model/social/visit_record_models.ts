import { jsonRecord, text } from '../../lib_base/util/json_record'
import { moment, socialPage, socialUser } from './social_records'

/** A look at somebody's space: by the user, or at the user's own. */
export class VisitRecordItem extends jsonRecord({
  recordId: text('id', 'recordId'),
  user: socialUser,
  visitTime: moment('visitTime'),
}) {
  get id(): string {
    return this.recordId || `${this.user.userId}_${this.visitTime ?? 0}`
  }
}

export class VisitRecordPageResp extends socialPage(VisitRecordItem) {}

const minuteMs = 60_000

/** "刚刚", "5分钟前", "昨天", "3个月前" */
export function formatVisitRecordRelativeTime(time: number | undefined, now: number): string {
  const minutes = Math.floor((now - (time ?? now)) / minuteMs)
  const hours = Math.floor(minutes / 60)
  const days = Math.floor(hours / 24)
  if (minutes < 1) return '刚刚'
  if (hours < 1) return `${minutes}分钟前`
  if (days < 1) return `${hours}小时前`
  if (days < 2) return '昨天'
  if (days < 30) return `${days}天前`
  return days < 365 ? `${Math.floor(days / 30)}个月前` : `${Math.floor(days / 365)}年前`
}
