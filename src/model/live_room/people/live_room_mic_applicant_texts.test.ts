/*
 * Pins the waiting texts of mic applicants at the edges where the wording changes, and checks that
 * the timeout flag agrees with the text.
 */
import { expect, test } from 'vitest'
import {
  formatLiveRoomMicApplicantsSheetTitle,
  formatLiveRoomMicApplicantWaitingText,
  isLiveRoomMicApplicantAwaitingTimeoutSync,
} from './live_room_mic_applicant_texts'

const appliedAt = 1_700_000_000_000
const after = (seconds: number) => appliedAt + seconds * 1_000

// An expiry of 0 means the usual two minutes. After 85 s, 35 s are left and 36 is shown, as the
// countdown adds one to whole seconds.
test.each([
  [0, 0, '刚刚申请 · 剩余2分钟'],
  [60, 0, '已等1分钟 · 剩余1分钟'],
  [85, 0, '已等1分钟 · 剩余36秒'],
  [90, 0, '已等1分钟 · 即将超时31秒'],
  [90.6, 0, '已等1分钟 · 即将超时30秒'],
  [120, 0, '已等2分钟 · 待同步超时状态'],
  [7_200, after(7_200 + 3_600) / 1_000, '已等2小时 · 剩余1小时'],
  [200_000, after(1), '已等2天 · 待同步超时状态'],
])('%i s after applying, to expire at %i', (seconds, expireAtMillis, text) => {
  // The same moment in milliseconds and in seconds must give the same text.
  for (const appliedAtMillis of [appliedAt, appliedAt / 1_000]) {
    const times = { appliedAtMillis, expireAtMillis }
    expect(formatLiveRoomMicApplicantWaitingText(times, after(seconds))).toBe(text)
    const isLate = isLiveRoomMicApplicantAwaitingTimeoutSync(times, after(seconds))
    expect(isLate).toBe(text.endsWith('待同步超时状态'))
  }
})

test('without a time nobody waits too long', () => {
  // The valid expiry doesn't help: without a time of applying both functions stop early.
  const timeless = { appliedAtMillis: 0, expireAtMillis: appliedAt }
  expect(formatLiveRoomMicApplicantWaitingText(timeless, after(9))).toBe('')
  expect(isLiveRoomMicApplicantAwaitingTimeoutSync(timeless, after(9))).toBe(false)
  expect([0, 2].map(formatLiveRoomMicApplicantsSheetTitle)).toEqual(['申请上麦的用户', '申请上麦的用户（2）'])
})
