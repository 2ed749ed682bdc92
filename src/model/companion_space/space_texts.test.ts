/*
 * Checks the wording of online status, review scores and ratings at the edges where it changes.
 * Users are read from bare maps through `fromJson`, and times are counted back from a fixed `now`,
 * so the results don't depend on the clock.
 */
import { expect, test } from 'vitest'
import { CompanionSpaceUserSummary } from './companion_space_profile_resp'
import { onlineStatusOf, ratingWithUnit, reviewScoreText } from './space_texts'

const now = Date.UTC(2026, 0, 1)
const seen = (secondsAgo: number) => new Date(now - secondsAgo * 1000).toISOString()

const textOf = (user: object) => onlineStatusOf(CompanionSpaceUserSummary.fromJson(user), now)?.text

test('nothing is said of who hides it, or was never here', () => {
  expect(textOf({ online: true, onlineVisibilityStatus: 'HIDDEN' })).toBeUndefined()
  expect(textOf({ online: true })).toBe('在线')
  // No visibility was sent here, so the last activity goes untold, though being online is told
  // above.
  expect(textOf({ lastActiveAt: seen(60) })).toBeUndefined()
  expect(textOf({ onlineVisibilityStatus: 'ONLINE' })).toBeUndefined()
})

// A time ahead of `now` counts as just now. Both limits are inclusive: 600 and 86_400 still belong
// to the earlier wording.
test.each([
  [-60, '刚刚在线'],
  [600, '刚刚在线'],
  [601, '10分钟前在线'],
  [3599, '59分钟前在线'],
  [3600, '1小时前在线'],
  [86_400, '24小时前在线'],
  [86_401, undefined],
])('who was here %d seconds ago', (seconds, text) => {
  expect(textOf({ onlineVisibilityStatus: 'ONLINE', lastActiveAt: seen(seconds) })).toBe(text)
})

test('scores come out of five or of a hundred', () => {
  // 90 / 20 gives 4.5, while multiples of 20 lose the decimal; 7 and 150 lie outside the hundred
  // scale and stay as they are.
  expect([0, 7, 60, 90, 96, 100, 150].map(reviewScoreText)).toEqual([
    '暂无',
    '7',
    '3',
    '4.5',
    '4.8',
    '5',
    '150',
  ])
  expect(['4.8', '4.8 分', '暂无', ''].map((text) => ratingWithUnit(text, '暂无评分'))).toEqual([
    '4.8分',
    '4.8分',
    '暂无评分',
    '暂无评分',
  ])
})
