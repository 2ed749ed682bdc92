import type { LiveRoomMicApplicant } from '../session/live_room_realtime_records'

type Times = Pick<LiveRoomMicApplicant, 'appliedAtMillis' | 'expireAtMillis'>

const second = 1_000
const minute = 60 * second
const hour = 60 * minute
const usualWaitMs = 2 * minute

/** Some sources count in seconds. */
function millisOf(time: number): number | undefined {
  if (time < 1_000_000_000) return undefined
  return time < 1_000_000_000_000 ? time * second : time
}

const expiryOf = ({ expireAtMillis }: Times, appliedAt: number) =>
  millisOf(expireAtMillis) ?? appliedAt + usualWaitMs

/** How long somebody has waited for a seat, and how long they still will. Empty when that isn't known. */
export function formatLiveRoomMicApplicantWaitingText(applicant: Times, now: number): string {
  const appliedAt = millisOf(applicant.appliedAtMillis)
  if (appliedAt === undefined) return ''
  return `${elapsedText(now - appliedAt)} · ${countdownText(expiryOf(applicant, appliedAt) - now)}`
}

/** The application has ended, but the back end hasn't said so yet. */
export function isLiveRoomMicApplicantAwaitingTimeoutSync(applicant: Times, now: number): boolean {
  const appliedAt = millisOf(applicant.appliedAtMillis)
  return appliedAt !== undefined && now >= expiryOf(applicant, appliedAt)
}

export const formatLiveRoomMicApplicantsSheetTitle = (count: number): string =>
  count < 1 ? '申请上麦的用户' : `申请上麦的用户（${count}）`

function elapsedText(ms: number): string {
  if (ms < minute) return '刚刚申请'
  if (ms < hour) return `已等${Math.floor(ms / minute)}分钟`
  return ms < 24 * hour ? `已等${Math.floor(ms / hour)}小时` : `已等${Math.floor(ms / (24 * hour))}天`
}

function countdownText(ms: number): string {
  if (ms <= 0) return '待同步超时状态'
  if (ms < minute) return `${ms <= 30 * second ? '即将超时' : '剩余'}${Math.floor(ms / second) + 1}秒`
  return ms < hour ? `剩余${Math.floor(ms / minute)}分钟` : `剩余${Math.floor(ms / hour)}小时`
}
