import { dateTimeText } from '../../lib_base/util/date_time'
import { lastSeenText, wasHereJustNow } from '../companion/last_seen'
import type { CompanionSpaceReview, CompanionSpaceUserSummary } from './companion_space_profile_resp'

/** How a space puts things into words. */

export interface CompanionSpaceOnlineStatusViewData {
  readonly text: string
  readonly tone: 'green' | 'gray'
}

/** Whether the user is here, or was lately; undefined when there is nothing to say. */
export function onlineStatusOf(
  user: CompanionSpaceUserSummary,
  now: number,
): CompanionSpaceOnlineStatusViewData | undefined {
  const { onlineVisibilityStatus: visibility, online, lastActiveAt } = user
  if (visibility === 'hidden') return undefined
  if (online) return { text: '在线', tone: 'green' }
  const text = visibility === 'unknown' ? '' : lastSeenText(lastActiveAt, now)
  return text === '' ? undefined : { text, tone: wasHereJustNow(lastActiveAt, now) ? 'green' : 'gray' }
}

export const voiceIntroText = (seconds = 0): string => (seconds < 1 ? '语音介绍' : `${seconds}''`)

/** Scores above ten are out of a hundred, and shown out of five. */
export function reviewScoreText(score: number): string {
  if (score < 1) return '暂无'
  if (score <= 10 || score > 100) return String(score)
  return (score / 20).toFixed(score % 20 === 0 ? 0 : 1)
}

export const reviewDayText = ({ createdAt }: CompanionSpaceReview): string =>
  createdAt ? dateTimeText(createdAt).slice(0, 10) : ''

/** "4.8分"; a rating that isn't there yet has no unit. */
export function ratingWithUnit(rating: string, missing: string): string {
  const text = rating.replaceAll(' ', '')
  if (text === '' || text === '暂无') return missing
  return text.endsWith('分') ? text : `${text}分`
}

/** The reviews of a skill; all reviews while none of them names a skill. */
export const reviewsOf = (
  reviews: readonly CompanionSpaceReview[],
  skillId: string,
): readonly CompanionSpaceReview[] =>
  reviews.some(({ companionSkillId }) => companionSkillId !== '')
    ? reviews.filter(({ companionSkillId }) => companionSkillId === skillId)
    : reviews
