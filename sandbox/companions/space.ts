import { Accounts } from '../accounts/accounts'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import { gifts } from '../gifts/catalogue'
import { Gifts } from '../gifts/gifts'
import { Blacklist } from '../im/blacklist'
import { Orders } from '../orders/orders'
import { findSkill } from '../skills/catalogue'
import { Follows } from '../social/follows'
import { ageAt, zodiacOf } from './birthday'
import { Companions, cheapestItem, type PublishedSkill, type SkillOffer, unitName } from './companions'
import { Presence } from './presence'
import { Reviews } from './reviews'

/** What a visitor sees of a person; undefined for nobody, and for who has closed the account. */
export function showSpace(sandbox: Sandbox, userId: string, visitorId: string): object | undefined {
  const accounts = sandbox.service(Accounts)
  const account = accounts.findOpen(userId)
  if (!account) return undefined
  const { avatarFrameSnapshot, vipLevel } = accounts.profile(userId)
  const { nickname, avatar, gender, birthDate, city, roles, introduction, photos, voiceSignatureUrl } =
    account
  return {
    profile: {
      userId,
      nickname,
      avatarUrl: avatar,
      avatarFrame: avatarFrameSnapshot,
      gender,
      age: ageAt(birthDate, sandbox.now()),
      city,
      zodiac: zodiacOf(birthDate),
      followerCount: sandbox.service(Follows).to(userId).length,
      vipLevel,
      ...appearance(sandbox, userId),
      roles,
      introduction,
      photos,
      voiceSignatureUrl,
    },
    social: {
      following: sandbox.service(Follows).has(visitorId, userId),
      blocked: sandbox.service(Blacklist).has(visitorId, userId),
    },
    companion: { skills: showSkills(sandbox, userId, visitorId) },
    reviewWall: { items: showReviews(sandbox, userId) },
    giftWall: { items: showGifts(sandbox, userId) },
  }
}

/** Who hides being online is shown as offline, without the time of their last visit. */
export function appearance(sandbox: Sandbox, userId: string): object {
  const companion = sandbox.service(Companions).find(userId)
  if (companion?.showsOnline === false) return { onlineVisibilityStatus: 'HIDDEN', online: false }
  const { state, lastActiveAt } = sandbox.service(Presence).of(userId)
  return {
    onlineVisibilityStatus: 'ONLINE',
    online: state !== 'offline',
    // With its time zone, because phones compare it with their own clock.
    lastActiveAt: lastActiveAt === undefined ? null : new Date(lastActiveAt).toISOString(),
  }
}

/** Who has ordered before isn't told of the offer for a first order. */
export function showSkills(sandbox: Sandbox, userId: string, visitorId: string): readonly object[] {
  const isFirst = sandbox.service(Orders).isFirst(visitorId, userId)
  return sandbox
    .service(Companions)
    .publishedSkillsOf(userId)
    .map((skill, at) => showSkill(sandbox, skill, at + 1, isFirst))
}

function showSkill(sandbox: Sandbox, skill: PublishedSkill, sortOrder: number, isFirst: boolean): object {
  const { published } = skill
  const catalogue = findSkill(skill.skillId)
  const canOrder = sandbox.service(Companions).canOrder(skill)
  const rating = sandbox.service(Reviews).rating(skill.id)
  const cheapest = cheapestItem(published)
  return {
    companionSkillId: skill.id,
    catalogSkillId: skill.skillId,
    skillName: catalogue?.name,
    iconUrl: catalogue?.iconUrl,
    acceptOrderStatus: canOrder ? 'AVAILABLE' : 'UNAVAILABLE',
    sortOrder,
    publishedContent: {
      skillLevelName: catalogue?.levels.find(({ id }) => id === published.levelId)?.name,
      description: published.introduction,
      levelScreenshotUrls: published.screenshotUrls,
      voiceIntroUrl: published.voiceUrl,
      voiceDurationSeconds: published.voiceSeconds,
    },
    serviceItemIds: published.serviceItems.map(({ id }) => id),
    serviceItems: published.serviceItems.map((item, at) => ({
      id: item.id,
      name: item.name,
      description: item.description,
      unitPrice: item.unitPrice,
      unitTemplateId: item.unitId,
      unitTemplateName: unitName(item),
      promotionText:
        isFirst && published.firstOrderDiscount > 0 ? `首单立减${published.firstOrderDiscount}钻` : '',
      bonusText: bonusText(published),
      orderCountText: skill.orderCount > 0 ? `${skill.orderCount}单` : '',
      ratingText: rating?.toFixed(1) ?? '',
      canOrder,
      isDefault: item === cheapest,
      // The order page shows the services of all skills in one list.
      sortOrder: sortOrder * 100 + at,
    })),
  }
}

const bonusText = ({ bonusRules }: SkillOffer): string =>
  bonusRules.map(({ reachCount, giftCount }) => `满${reachCount}赠${giftCount}`).join('，')

/** A space shows so many of each skill. */
const REVIEWS = 5

const showReviews = (sandbox: Sandbox, userId: string): readonly object[] =>
  sandbox
    .service(Companions)
    .publishedSkillsOf(userId)
    .flatMap(({ id }) => sandbox.service(Reviews).ofSkill(id).slice(0, REVIEWS))
    .map(({ orderId, companionSkillId, reviewerId, score, content, tags, createdAt }) => {
      const reviewer = sandbox.service(Accounts).profile(reviewerId)
      return {
        id: orderId,
        companionSkillId,
        reviewerNickname: reviewer.nickname,
        reviewerAvatarUrl: reviewer.avatar,
        reviewerAvatarFrameUrl: reviewer.avatarFrameSnapshot,
        score,
        content,
        tags,
        createdAt: localTime(createdAt),
      }
    })

/** The dearest first. */
function showGifts(sandbox: Sandbox, userId: string): readonly object[] {
  const wall = sandbox.service(Gifts).wallOf(userId)
  return gifts.toReversed().flatMap(({ id, name, icon }) => {
    const count = wall[id]
    return count ? [{ giftId: id, giftName: name, iconUrl: icon, count }] : []
  })
}
