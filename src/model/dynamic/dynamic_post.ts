/*
 * Reads posts for feeds and for the detail page, with their authors, media and related skill, and
 * derives what can be shown of them. Both kinds of post start from the same fields; the feed's
 * replaces some with more lenient or stricter readers. Getters combine the parts, so a feed item
 * asks its media and skill snapshot whether there is anything to display. Missing texts become ''
 * and unknown times the epoch.
 */
import { normalizeAspectRatio } from '../../lib_base/util/aspect_ratio'
import { type DateTime, parseDateTime } from '../../lib_base/util/date_time'
import {
  by,
  child,
  from,
  int,
  jsonRecord,
  member,
  real,
  text,
  texts,
  truthBy,
} from '../../lib_base/util/json_record'
import {
  asMap,
  byText,
  type JsonMap,
  pick,
  readOptionalText,
  readRawText,
  readRecords,
  readText,
  requireList,
  strictTruth,
} from '../../lib_base/util/record_reader'
import { AvatarFrameSnapshot } from '../decoration/avatar_frame_snapshot'

export const DynamicContentType = { text: 'TEXT', image: 'IMAGE', video: 'VIDEO' } as const
export type DynamicContentType = keyof typeof DynamicContentType

/**
 * Accepts numbers and texts as well as booleans. What is neither a clear yes nor a clear no gives
 * the default, which is false unless `or` sets another.
 */
const flag = (...keys: readonly string[]) => truthBy(byText(strictTruth), ...keys)

/** Width over height, of what posts show. */
export const postAspectRatios = { min: 0.65, max: 1.45 }

/**
 * Stands for an unknown time, so that a post or comment has a time in any case. Check for it
 * before showing one.
 */
const epoch: DateTime = { ms: 0, hasZone: false }
export const readPostTime = (value: unknown): DateTime => parseDateTime(readText(value)) ?? epoch
/** In feeds, a time with blanks around it counts as unknown. */
const readFeedTime = (value: unknown): DateTime => {
  const raw = readRawText(value)
  return raw === raw.trim() ? readPostTime(raw) : epoch
}

/** Who wrote a post or a comment. */
export class DynamicAuthorSnapshot extends jsonRecord({
  nickname: text(),
  avatarUrl: text('avatarUrl', 'avatar'),
  avatarFrameUrl: by(
    AvatarFrameSnapshot.readDisplayUrl,
    'avatarFrameUrl',
    'avatarFrame',
    'avatar_frame_url',
    'avatar_frame',
  ),
  avatarFrame: by(
    AvatarFrameSnapshot.fromDynamic,
    'avatarFrame',
    'avatar_frame',
    'avatarFrameUrl',
    'avatar_frame_url',
  ),
}) {}

/** The pictures or the video of a post. */
export class DynamicMedia extends jsonRecord({
  videoUrl: text(),
  coverUrl: text(),
  thumbUrl: text(),
  sourceUrls: texts(),
  /** Width by height. */
  aspectRatio: real().or(1),
  mediaCount: int(),
  hasVideo: flag(),
}) {
  get previewUrls(): readonly string[] {
    // The source pictures win as a whole; thumbnail or cover serve only when there are none, and
    // then as a list of one.
    if (this.sourceUrls.length > 0) return this.sourceUrls
    return this.preferredImageUrl === '' ? [] : [this.preferredImageUrl]
  }

  get primaryPreviewUrl(): string {
    return this.previewUrls[0] ?? ''
  }

  get preferredImageUrl(): string {
    return this.thumbUrl || this.coverUrl
  }

  get displayImageUrl(): string {
    // A video shows its thumbnail or cover even when source pictures were sent.
    return this.hasVideo ? this.preferredImageUrl : this.primaryPreviewUrl
  }

  get hasPreviewImage(): boolean {
    return this.primaryPreviewUrl !== ''
  }

  get hasPlayableVideo(): boolean {
    return this.hasVideo && this.videoUrl !== ''
  }

  /** Limited, so that a post is neither a strip nor a tower. */
  get safeAspectRatio(): number {
    // A ratio of 3 becomes 1.45 and 0.3 becomes 0.65. Zero, negative or infinite values become 1.
    return normalizeAspectRatio(this.aspectRatio, postAspectRatios)
  }
}

/** The skill that a post leads to. */
export class DynamicRelatedSkillSnapshot extends jsonRecord({
  skillName: text(),
  iconUrl: text(),
  priceText: text(),
}) {
  get isDisplayable(): boolean {
    return this.skillName !== '' && this.priceText !== ''
  }

  get selectionText(): string {
    // Without a name the result is '', even if there is a price. Without a price, `trim` removes
    // the blank left behind the name.
    return this.skillName && `${this.skillName} ${this.priceText}`.trim()
  }
}

/**
 * Shared by both kinds of post. The feed item spreads these first and then names some again, so
 * its own readers win; a field added here reaches both.
 */
const postFields = {
  id: text(),
  authorUserId: text(),
  authorSnapshot: from((json) => DynamicAuthorSnapshot.fromJson(json.authorSnapshot)),
  contentType: member(DynamicContentType, 'text'),
  excerpt: text(),
  media: child(DynamicMedia),
  relatedCompanionSkillId: text(),
  relatedCatalogSkillId: text(),
  relatedSkillSnapshot: child(DynamicRelatedSkillSnapshot),
  relatedSkillIds: texts(),
  publishedAt: by(readPostTime),
  likeCount: int(),
  liked: flag(),
  feedVisible: flag().or(true),
}

/**
 * Takes the first place that holds something and doesn't merge them, so id and snapshot come from
 * the same author object unless `authorUserId` is sent separately.
 */
const authorOf = (json: JsonMap) => pick(json, 'authorSnapshot', 'author', 'publisher')

/** A post in a list. */
export class DynamicFeedItem extends jsonRecord({
  ...postFields,
  authorUserId: from((json) =>
    readText(json.authorUserId ?? pick(asMap(authorOf(json)), 'userId', 'targetUserId', 'uid', 'id')),
  ),
  authorSnapshot: from((json) => DynamicAuthorSnapshot.fromJson(authorOf(json))),
  publishedAt: by(readFeedTime),
}) {
  get preferredRelatedSkillId(): string {
    return this.relatedCompanionSkillId || this.relatedCatalogSkillId
  }

  get hasSkill(): boolean {
    // A skill without an id could be shown but not opened, so both are required.
    return this.relatedSkillSnapshot?.isDisplayable === true && this.preferredRelatedSkillId !== ''
  }

  get hasMedia(): boolean {
    // Goes by pictures: a video without source pictures, thumbnail or cover counts as no media
    // here.
    return this.media?.hasPreviewImage === true
  }
}

/** The post that a page of its own shows. */
export class DynamicDetailPost extends jsonRecord(postFields) {
  get preferredRelatedSkillId(): string {
    return this.relatedCompanionSkillId || this.relatedCatalogSkillId
  }
}

/**
 * One bad entry is skipped, but `items` that isn't a list fails the whole page.
 */
export class DynamicFeedResp extends jsonRecord({
  items: from((json) => readRecords(requireList(json.items), (item) => DynamicFeedItem.fromJson(item))),
  nextCursor: by(readOptionalText),
  hasMore: flag(),
}) {}

export class DynamicDetailResp extends jsonRecord({
  post: from((json) => DynamicDetailPost.fromJson(json.post)),
}) {}
