/*
 * Reads the answer for a user's space into one record and answers questions about what can be
 * ordered there. The skills are read from the answer twice, once as skills and once for their
 * services, which end up in one flat list. The lookups by skill join the two lists again through
 * ids, and the default service and the first orderable skill build on those lookups. Lists for
 * ordering share one sort rule, by sort order and then by id.
 */
import {
  by,
  dateTime,
  from,
  int,
  jsonRecord,
  text,
  texts,
  time,
  truthBy,
} from '../../lib_base/util/json_record'
import { record } from '../../lib_base/util/record'
import {
  asList,
  asMap,
  byText,
  isMap,
  type JsonMap,
  readInt,
  readOptionalText,
  readRecords,
  readTruth,
  strictTruth,
} from '../../lib_base/util/record_reader'
import { readCompanionOnlineVisibilityStatus } from '../companion/companion_status'
import { AvatarFrameSnapshot } from '../decoration/avatar_frame_snapshot'
import { DynamicFeedItem } from '../dynamic/dynamic_post'
import { readGender, readUserRole, type UserRole } from '../user/user_enums'
import { CompanionSpaceServiceItem, CompanionSpaceSkill } from './companion_space_skill'

/**
 * For fields of a record; readFlag applies the same strict reading by text to single values.
 */
const flag = (...keys: readonly string[]) => truthBy(byText(strictTruth), ...keys)

/** Whose space it is. */
export class CompanionSpaceUserSummary extends jsonRecord({
  userId: text(),
  nickname: text(),
  avatarUrl: text(),
  avatarFrameUrl: by(AvatarFrameSnapshot.readDisplayUrl, 'avatarFrame'),
  avatarFrame: by(AvatarFrameSnapshot.fromDynamic),
  gender: by(readGender),
  age: int().optional,
  city: text(),
  zodiac: text(),
  followerCount: int(),
  vipLevel: from((json) => Math.min(15, Math.max(0, readInt(json.vipLevel)))),
  onlineVisibilityStatus: by(readCompanionOnlineVisibilityStatus),
  online: flag(),
  lastActiveAt: time(),
  roles: by((value): ReadonlySet<UserRole> => new Set(asList(value).map(readUserRole))),
}) {
  get displayName(): string {
    // An empty nickname must fall through to the id, which ?? would not do.
    return this.nickname || this.userId || '未知用户'
  }
}

/** What the user tells of themselves. */
export class CompanionSpaceProfile extends jsonRecord({
  introduction: text(),
  photoUrls: texts('photos'),
  voiceIntroUrl: text('voiceSignatureUrl'),
}) {}

/** What a buyer said of an order. */
export class CompanionSpaceReview extends jsonRecord({
  reviewerNickname: text(),
  score: int(),
  content: text(),
  companionSkillId: text(),
  reviewerAvatarUrl: text(),
  reviewerAvatarFrameUrl: by(AvatarFrameSnapshot.readDisplayUrl),
  createdAt: dateTime(),
  tags: texts(),
}) {}

/** How often the user was given a gift. */
export class CompanionSpaceGiftStat extends jsonRecord({
  giftName: text(),
  iconUrl: text(),
  count: int(),
}) {}

export class CompanionSpaceDynamicsPage extends jsonRecord({
  items: from((json) => readRecords(json.items, (item) => DynamicFeedItem.fromJson(item))),
  nextCursor: by(readOptionalText),
  hasMore: flag(),
}) {
  /** It has posts, and a way to the others. */
  get isUsable(): boolean {
    // A page that claims more posts but has no cursor is not usable, as the rest could not be
    // reached. An empty page isn't either.
    return this.items.length > 0 && (!this.hasMore || this.nextCursor !== undefined)
  }
}

interface CompanionSpaceFields {
  /**
   * The user and the profile are two views of the same "profile" map of the answer.
   */
  readonly user: CompanionSpaceUserSummary
  readonly profile: CompanionSpaceProfile
  readonly skills: readonly CompanionSpaceSkill[]
  /** The services of all skills, skill by skill. */
  readonly serviceItems: readonly CompanionSpaceServiceItem[]
  /** The user's first posts, unless they are left to a call of their own. */
  readonly dynamics: CompanionSpaceDynamicsPage
  readonly reviews: readonly CompanionSpaceReview[]
  readonly giftStats: readonly CompanionSpaceGiftStat[]
  readonly isFollowed: boolean
  readonly isBlocked: boolean
}

/** A user's space as the signed-in user sees it, and what can be ordered there. */
export class CompanionSpaceProfileResp extends record<CompanionSpaceFields>() {
  static fromJson(json: JsonMap): CompanionSpaceProfileResp {
    const social = asMap(json.social)
    // The maps are kept raw here because both the skills and the service items are made from them
    // below.
    const skills = readRecords(companionOf(json).skills, (skill) => skill)
    return new CompanionSpaceProfileResp({
      user: CompanionSpaceUserSummary.fromJson(json.profile),
      profile: CompanionSpaceProfile.fromJson(json.profile),
      skills: skills.map((skill) => CompanionSpaceSkill.fromJson(skill)),
      serviceItems: skills.flatMap(CompanionSpaceServiceItem.ofSkill),
      dynamics: CompanionSpaceDynamicsPage.fromJson(json.dynamics),
      reviews: readRecords(asMap(json.reviewWall).items, (item) => CompanionSpaceReview.fromJson(item)),
      giftStats: readRecords(asMap(json.giftWall).items, (item) => CompanionSpaceGiftStat.fromJson(item)),
      isFollowed: readFlag(social.following),
      isBlocked: readFlag(social.blocked),
    })
  }

  skillById(id: string): CompanionSpaceSkill | undefined {
    return findById(this.skills, id)
  }

  serviceItemById(id: string): CompanionSpaceServiceItem | undefined {
    return findById(this.serviceItems, id)
  }

  /**
   * toSorted makes a new list, so the skills themselves keep the order of the answer.
   */
  get sortedSkills(): readonly CompanionSpaceSkill[] {
    return this.skills.toSorted(inOrder)
  }

  /** Nothing while the skill is closed for orders. */
  serviceItemsForSkill(skillId: string): readonly CompanionSpaceServiceItem[] {
    // Trimmed here too, as the id is also compared directly with that of each service below.
    const id = skillId.trim()
    const skill = this.skillById(id)
    // Only a skill that is found and closed stops here. For an unknown skill the test is undefined
    // === false, so services that name its id are still returned.
    if (id === '' || skill?.isAvailable === false) return []
    // A service belongs to the skill if it names it or if the skill lists the service's id. The
    // filter gives a new list, so sorting it leaves serviceItems alone.
    return this.serviceItems
      .filter((item) => item.companionSkillId === id || skill?.serviceItemIds.includes(item.id))
      .sort(inOrder)
  }

  orderableServiceItemsForSkill(skillId: string): readonly CompanionSpaceServiceItem[] {
    return this.serviceItemsForSkill(skillId).filter(({ canOrder }) => canOrder)
  }

  /**
   * Chosen among the orderable services only, so a marked default that can't be ordered is passed
   * over. Without a mark the first in order is taken, and undefined is returned when there is
   * none.
   */
  defaultServiceItemForSkill(skillId: string): CompanionSpaceServiceItem | undefined {
    const items = this.orderableServiceItemsForSkill(skillId)
    return items.find(({ isDefault }) => isDefault) ?? items[0]
  }

  /**
   * Goes through the skills in their sorted order and skips an open one that has nothing to order.
   */
  get firstOrderableSkill(): CompanionSpaceSkill | undefined {
    return this.sortedSkills.find(
      ({ id, isAvailable }) => isAvailable && this.orderableServiceItemsForSkill(id).length > 0,
    )
  }

  /**
   * Sorted across all skills, not skill by skill: a service with sort order 1 in the second skill
   * comes before one with 2 in the first.
   */
  get orderableServiceItems(): readonly CompanionSpaceServiceItem[] {
    return this.serviceItems.filter(({ canOrder }) => canOrder).sort(inOrder)
  }

  get hasOrderableService(): boolean {
    return this.serviceItems.some(({ canOrder }) => canOrder)
  }
}

const readFlag = (value: unknown) => readTruth(value, false, byText(strictTruth))

/** The map that lists the skills. Where "companion" is only a yes or no, they stand beside it. */
function companionOf(json: JsonMap): JsonMap {
  // A map is taken first, even an empty one, and skills beside it are then ignored.
  if (isMap(json.companion)) return json.companion
  // True and false are treated alike. If "companion" is missing or anything else, the empty map
  // leads to no skills.
  return typeof json.companion === 'boolean' ? json : {}
}

/**
 * What skills and services have in common, so that both can be found and sorted by the same
 * functions.
 */
interface Placed {
  readonly id: string
  readonly sortOrder: number
}

function findById<T extends Placed>(list: readonly T[], id: string): T | undefined {
  // A blank id must find nothing, even if an entry has an empty id itself. With duplicates the
  // first entry wins.
  const wanted = id.trim()
  return wanted === '' ? undefined : list.find((item) => item.id === wanted)
}

/**
 * Ids are compared as texts, so with equal sort orders '10' comes before '9'.
 */
const inOrder = (a: Placed, b: Placed): number => a.sortOrder - b.sortOrder || (a.id < b.id ? -1 : 1)
