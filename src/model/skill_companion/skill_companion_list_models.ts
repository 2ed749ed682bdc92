import { record } from '../../lib_base/util/record'
import {
  asList,
  asMap,
  byText,
  firstText,
  isMap,
  type JsonMap,
  pick,
  readInt,
  readOptionalTime,
  readOptionalTruth,
  readRecords,
  readTextList,
  readTruth,
  yesNoTruth,
} from '../../lib_base/util/record_reader'
import { lastSeenText } from '../companion/last_seen'
import type { LiveRoomEntryPreview } from '../live_room/room/live_room_entry_preview'
import { type LiveRoomType, parseLiveRoomType } from '../live_room/room/live_room_type'
import { type Gender, readGender } from '../user/user_enums'

/** One who offers the skill that a list is about. */
export class SkillCompanionListItem extends record<{
  readonly userId: string
  readonly companionSkillId: string
  readonly nickname: string
  readonly avatarUrl: string
  readonly gender: Gender
  readonly online: boolean
  /** In the back end's own words; '' when it has none. */
  readonly onlineText: string
  readonly lastActiveAt?: number
  readonly vipLevel: number
  readonly levelText: string
  readonly zodiac: string
  readonly city: string
  readonly tags: readonly string[]
  /** '' for who hasn't recorded an introduction. */
  readonly voiceDurationText: string
  readonly signature: string
  readonly priceText: string
}>() {
  /** Much of it may lie in a map of the user, of the skill, or of its introduction. */
  static fromJson(item: JsonMap): SkillCompanionListItem {
    const user = asMap(pick(item, 'user', 'profile'))
    const skill = asMap(pick(item, 'skill', 'companionSkill'))
    const introduction = asMap(pick(item, 'introduction') ?? skill.introduction)
    return new SkillCompanionListItem({
      userId: firstText(item.userId, item.uid, user.userId, user.uid, user.id),
      companionSkillId: firstText(
        item.companionSkillId,
        item.skillInstanceId,
        skill.companionSkillId,
        skill.id,
        item.id,
      ),
      nickname: firstText(item.nickname, item.name, user.nickname, user.name),
      avatarUrl: firstText(item.avatarUrl, item.avatar, user.avatarUrl, user.avatar),
      gender: readGender(pick(item, 'gender') ?? user.gender),
      online: readTruth(
        pick(item, 'online', 'isOnline') ?? pick(user, 'online', 'isOnline'),
        false,
        byText(yesNoTruth),
      ),
      onlineText: readOnlineText(firstText(item.onlineText, item.lastActiveText, user.onlineText)),
      lastActiveAt: readOptionalTime(
        pick(item, 'lastActiveAt', 'last_active_at') ?? pick(user, 'lastActiveAt', 'last_active_at'),
      ),
      vipLevel: readInt(
        [item, user, skill]
          .map((map) => pick(map, 'vipLevel', 'vip_level'))
          .find((level) => level !== undefined),
      ),
      levelText: firstText(
        item.levelText,
        item.level,
        item.scoreLevel,
        item.skillLevelName,
        item.skillLevelText,
        user.levelText,
        user.level,
        skill.skillLevelName,
        skill.levelText,
      ),
      zodiac: firstText(item.zodiac, user.zodiac),
      city: firstText(item.city, item.location, user.city, user.location),
      tags: readTextList(pick(item, 'tags') ?? user.tags),
      voiceDurationText: readVoiceText(item, skill, introduction),
      signature: firstText(
        item.signature,
        introduction.text,
        introduction.description,
        skill.description,
        isMap(item.introduction) ? '' : item.introduction,
      ),
      priceText: readPriceText(item, skill),
    })
  }

  /** Somebody may offer several skills under one name. */
  get id(): string {
    return this.companionSkillId === '' ? this.userId : `${this.userId}:${this.companionSkillId}`
  }
  get displayName(): string {
    return this.nickname || '陪玩师'
  }
  get displayPriceText(): string {
    return this.priceText || '价格待定'
  }

  /** Whether they are here, or were lately; '' when there is nothing to say. */
  displayOnlineText(now: number): string {
    const { online, onlineText } = this
    if (online && (onlineText === '' || onlineText === '刚刚在线')) return '在线'
    return onlineText || lastSeenText(this.lastActiveAt, now)
  }

  get displayTags(): readonly string[] {
    const about = [this.zodiac, this.city].filter((text) => text !== '')
    return [...about, ...new Set(this.tags.filter((tag) => !about.includes(tag)))].slice(0, 3)
  }

  get displayLevelBadgeText(): string {
    if (this.vipLevel > 0) return `VIP${Math.min(15, this.vipLevel)}`
    if (/^vip/i.test(this.levelText)) return this.levelText.toUpperCase()
    return /^\d+$/.test(this.levelText) ? `VIP${this.levelText}` : 'VIP0'
  }
}

function readOnlineText(text: string): string {
  const state = text.toUpperCase()
  if (state === 'ONLINE') return '在线'
  return ['OFFLINE', 'HIDDEN', '离线'].includes(state) ? '' : text
}

function readVoiceText(item: JsonMap, skill: JsonMap, introduction: JsonMap): string {
  const duration = firstText(
    item.voiceDurationText,
    item.voiceDuration,
    skill.voiceDurationText,
    skill.voiceDuration,
    introduction.durationSeconds,
  )
  if (duration !== '' && duration !== '0') return duration
  return firstText(item.voiceUrl, skill.voiceUrl, introduction.voiceUrl) === '' ? '' : '语音'
}

function readPriceText(item: JsonMap, skill: JsonMap): string {
  const text = firstText(item.priceText, item.displayPrice, skill.priceText, skill.displayPrice)
  if (text !== '') return text
  const keys = ['unitPrice', 'unitPriceDiamond', 'priceDiamond']
  const price = readInt(pick(item, ...keys) ?? pick(skill, ...keys))
  const unit = firstText(item.unitTemplateName, item.unitName, skill.unitTemplateName, skill.unitName)
  return price < 1 ? '' : `${price}钻/${unit || '小时'}`
}

/** A voice room where people who like the skill may meet. */
export class SkillCompanionVoiceRoom extends record<{
  readonly roomId: string
  readonly roomName: string
  readonly coverUrl: string
  /** At most four. */
  readonly memberAvatarUrls: readonly string[]
  readonly heatText: string
  readonly tagText: string
  readonly roomType: LiveRoomType
}>() {
  static fromJson(json: JsonMap): SkillCompanionVoiceRoom {
    const owner = asMap(pick(json, 'owner', 'host'))
    const avatars = [pick(json, 'memberAvatarUrls', 'memberAvatars'), json.avatars]
    return new SkillCompanionVoiceRoom({
      roomId: firstText(json.roomId, json.liveRoomId, json.id),
      roomName: firstText(json.roomName, json.name, json.title),
      coverUrl: firstText(json.coverUrl, json.cover, json.imageUrl, owner.avatarUrl, owner.avatar),
      memberAvatarUrls: avatars.flatMap(readTextList).slice(0, 4),
      heatText: firstText(json.heatText, json.heat, json.onlineCount),
      tagText: firstText(json.tagText, json.roomTypeLabel),
      roomType: parseLiveRoomType(pick(json, 'roomType', 'roomTypeCode')),
    })
  }

  get displayName(): string {
    return this.roomName || '语音厅房间名称'
  }

  /** What its card tells of the room. */
  get entryPreview(): LiveRoomEntryPreview {
    return {
      roomId: this.roomId,
      roomName: this.displayName,
      roomType: this.roomType,
      coverUrl: this.coverUrl,
      heatText: this.heatText,
      tagText: this.tagText || '语音厅',
      memberAvatarSources: this.memberAvatarUrls,
    }
  }
}

export class SkillCompanionListPageResp extends record<{
  readonly voiceRooms: readonly SkillCompanionVoiceRoom[]
  readonly companions: readonly SkillCompanionListItem[]
  readonly page: number
  readonly total: number
  readonly hasMore: boolean
}>() {
  /** The page may lie in a map of its own, or be nothing but the list. */
  static fromDynamic(data: unknown): SkillCompanionListPageResp {
    if (Array.isArray(data)) {
      const companions = readCompanions(data)
      return new SkillCompanionListPageResp({
        voiceRooms: [],
        companions,
        page: 1,
        total: companions.length,
        hasMore: false,
      })
    }
    const top = asMap(data)
    const page = asMap(pick(top, 'companions', 'companionPage', 'page', 'data'))
    const list = asList(
      pick(page, 'list', 'records', 'items') ?? pick(top, 'skillCompanions', 'records', 'items', 'list'),
    )
    const number = readInt(pick(page, 'page') ?? pick(top, 'page', 'current'), 1)
    const size = readInt(pick(page, 'size', 'pageSize') ?? pick(top, 'size', 'pageSize'), list.length)
    const total = readInt(pick(page, 'total') ?? top.total, list.length)
    const goesOn = size >= 1 && list.length >= size && number * size < total
    const rooms = asList(pick(top, 'recommendedVoiceRooms', 'voiceRooms', 'liveRooms', 'rooms'))
    return new SkillCompanionListPageResp({
      voiceRooms: readRecords(rooms, SkillCompanionVoiceRoom.fromJson).filter(({ roomId }) => roomId !== ''),
      companions: readCompanions(list),
      page: number,
      total,
      hasMore:
        readFlag(pick(page, 'hasMore', 'more') ?? pick(top, 'hasMore', 'more')) ??
        not(readFlag(pick(page, 'noMore') ?? top.noMore)) ??
        goesOn,
    })
  }
}

const readCompanions = (list: readonly unknown[]) =>
  readRecords(list, SkillCompanionListItem.fromJson).filter(({ userId }) => userId !== '')

const readFlag = (value: unknown) => readOptionalTruth(value, byText(yesNoTruth))
const not = (flag: boolean | undefined) => (flag === undefined ? undefined : !flag)
