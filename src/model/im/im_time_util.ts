import { systemClock } from '../../platform/clock/clock'
import type { ImChatMessageVm } from './im_view_models'

const weekdays = ['周日', '周一', '周二', '周三', '周四', '周五', '周六']
const dayMs = 24 * 60 * 60 * 1000
/** Messages closer together than this share one time. */
const dividerGapMs = 3 * 60 * 1000

const partsOf = (ms: number) => {
  const date = new Date(ms)
  return {
    year: date.getFullYear(),
    month: date.getMonth() + 1,
    day: date.getDate(),
    weekday: weekdays[date.getDay()] ?? '',
    clock: `${date.getHours()}:${String(date.getMinutes()).padStart(2, '0')}`,
  }
}

/** Whole periods of 24 hours, not calendar days: late last night is still "23:00" this morning. */
const daysSince = (ms: number, now: number) => Math.trunc((now - ms) / dayMs)

/** The time of a row in the message tab. */
export function formatConversationTime(ms: number, now = systemClock.now()): string {
  if (ms < 1) return ''
  const { year, month, day, weekday, clock } = partsOf(ms)
  if (year !== partsOf(now).year) return `${year}年${month}月${day}日`
  const days = daysSince(ms, now)
  if (days === 0) return clock
  if (days === 1) return '昨天'
  return days < 7 ? weekday : `${month}月${day}日`
}

/** The time between messages of a chat. */
export function formatChatTime(ms: number, now = systemClock.now()): string {
  if (ms < 1) return ''
  const { year, month, day, weekday, clock } = partsOf(ms)
  const today = partsOf(now)
  if (year !== today.year) return `${year}/${month}/${day} ${clock}`
  const days = daysSince(ms, now)
  if (month !== today.month || days >= 7) return `${month}/${day} ${clock}`
  if (days === 0) return clock
  return `${days === 1 ? '昨天' : weekday} ${clock}`
}

/** Whether a time stands above the row. */
export function shouldShowMessageTime(
  current: ImChatMessageVm,
  previous: ImChatMessageVm | undefined,
): boolean {
  if (!previous?.message) return true
  const timeOf = ({ message, sentAt }: ImChatMessageVm) => message?.sentTime ?? sentAt
  return Math.abs(timeOf(current) - timeOf(previous)) > dividerGapMs
}
