import { Accounts } from '../accounts/accounts'
import { firstFew, numberedPage } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import { Blacklist } from '../im/blacklist'
import { OpenRooms } from '../rooms/open_rooms'
import type { Room } from '../rooms/room'
import { cardOf, showRoom } from '../rooms/room_card'
import { findSkill } from '../skills/catalogue'
import { zodiacOf } from './birthday'
import { Companions, cheapestItem, type PublishedSkill, priceText } from './companions'
import { Presence } from './presence'
import { appearance } from './space'

const ROOMS = 10

/** Who offers a skill, page by page, and rooms to meet them in. */
export function showSkillCompanions(
  sandbox: Sandbox,
  visitorId: string,
  query: Readonly<Record<string, string>>,
): object {
  const { skillId = '', gender = '' } = query
  const accounts = sandbox.service(Accounts)
  const parted = sandbox.service(Blacklist).partedFrom(visitorId)
  const offered = sandbox
    .service(Companions)
    .offering(skillId)
    .filter(({ userId }) => userId !== visitorId && !parted.has(userId))
  const wanted = offered.filter(
    ({ userId }) => !['MALE', 'FEMALE'].includes(gender) || accounts.find(userId)?.gender === gender,
  )
  const { items, ...page } = numberedPage(sorted(sandbox, wanted, query.sort ?? ''), query.page, query.size)
  return {
    companions: { list: items.map((skill) => showCompanion(sandbox, skill)), ...page },
    recommendedVoiceRooms: roomsOf(sandbox, visitorId, new Set(offered.map(({ userId }) => userId))).map(
      (room) => showRoom(cardOf(room, accounts)),
    ),
  }
}

/** By what was asked for; those who are alike in that stay in their order. */
function sorted(
  sandbox: Sandbox,
  skills: readonly PublishedSkill[],
  sort: string,
): readonly PublishedSkill[] {
  const companions = sandbox.service(Companions)
  const rankOf: Readonly<Record<string, (skill: PublishedSkill) => number>> = {
    ORDER_VOLUME_DESC: () => 0,
    PRICE_ASC: ({ published }) => cheapestItem(published)?.unitPrice ?? Infinity,
    NEWCOMER_FIRST: ({ userId }) => -(companions.find(userId)?.approvedAt ?? 0),
  }
  const rank = Object.hasOwn(rankOf, sort)
    ? rankOf[sort]!
    : ({ userId }: PublishedSkill) => timeAway(sandbox, userId)
  return skills
    .map((skill) => ({ skill, rank: rank(skill) }))
    .sort((a, b) => a.rank - b.rank)
    .map(({ skill }) => skill)
}

/** Sorts who is free before who is busy, then who was here last. Who hides being online comes at the end. */
function timeAway(sandbox: Sandbox, userId: string): number {
  const isHidden = sandbox.service(Companions).find(userId)?.showsOnline === false
  const { state, lastActiveAt = 0 } = isHidden ? {} : sandbox.service(Presence).of(userId)
  if (state === 'online') return 0
  return state === 'busy' ? 1 : 2 + sandbox.now() - lastActiveAt
}

function showCompanion(sandbox: Sandbox, { id, skillId, userId, published }: PublishedSkill): object {
  const accounts = sandbox.service(Accounts)
  const { vipLevel } = accounts.profile(userId)
  const { nickname, avatar, gender, birthDate = '', city } = accounts.find(userId) ?? {}
  const level = findSkill(skillId)?.levels.find((each) => each.id === published.levelId)
  return {
    userId,
    companionSkillId: id,
    nickname,
    avatarUrl: avatar,
    gender,
    ...appearance(sandbox, userId),
    vipLevel,
    zodiac: zodiacOf(birthDate),
    city,
    tags: level ? [level.name] : [],
    voiceUrl: published.voiceUrl,
    voiceDurationText: published.voiceSeconds ? `${published.voiceSeconds}''` : '',
    signature: published.introduction,
    priceText: priceText(published),
  }
}

/** Those in which somebody sits who offers the skill, then the liveliest. */
function roomsOf(sandbox: Sandbox, visitorId: string, companionIds: ReadonlySet<string>): readonly Room[] {
  const open = new OpenRooms(sandbox, visitorId)
  const hasCompanion = ({ seats }: Room) => seats.some(({ userId }) => companionIds.has(userId))
  const withCompanion = firstFew(open, ROOMS, hasCompanion)
  const others = firstFew(open, ROOMS - withCompanion.length, (room) => !hasCompanion(room))
  return [...withCompanion, ...others]
}
