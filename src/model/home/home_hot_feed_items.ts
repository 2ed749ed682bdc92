/*
 * Turns the raw payload of a home feed item into a typed card: companion, post, voice room,
 * activity or banner. Each fromJson takes the feed item's id, already settled by the caller, and a
 * payload whose fields may go by several names. pick chooses among those names, readText makes a
 * trimmed text of the result, and some texts then serve as fallbacks for others. A missing field
 * leads to a default instead of an error, except that a banner's slides must not be something
 * other than a list.
 */
import { record } from '../../lib_base/util/record'
import {
  asList,
  asMap,
  byText,
  isMap,
  type JsonMap,
  pick,
  readOptionalTruth,
  readRecords,
  readText,
  requireList,
  strictTruth,
} from '../../lib_base/util/record_reader'
import { type LiveRoomType, parseLiveRoomType } from '../live_room/room/live_room_type'
import { HomeHotBannerSlide } from '../system/app_banner'

/** What each kind of the home feed's items holds. All texts are trimmed, so an id or a link is either usable or ''. */

const readFlag = (value: unknown) => readOptionalTruth(value, byText(strictTruth))
/**
 * The author may come under any of three names. Without one this is an empty map, so the readers
 * below can look into it without a check and go on to the payload's own fields.
 */
const readAuthor = (json: JsonMap) => asMap(pick(json, 'author', 'authorSnapshot', 'publisher'))

export class HomeHotCompanionItem extends record<{
  readonly feedItemId: string
  readonly userId: string
  readonly companionSkillId: string
  readonly imageUrl: string
  readonly gameLabel: string
  readonly firstOrderPriceText: string
  readonly priceText: string
  readonly rateText: string
  readonly content: string
  readonly topicLabel: string
  readonly detailLabel: string
  readonly authorName: string
  readonly authorAvatarUrl: string
  readonly trailingLabel: string
  /** For CSS: #rrggbbaa. */
  readonly accentColor: string
}>() {
  /**
   * The order of the names given to pick matters. The first one present wins even when its text is
   * blank, so an imageUrl of '' hides a filled coverUrl.
   */
  static fromJson(feedItemId: string, json: JsonMap): HomeHotCompanionItem {
    const author = readAuthor(json)
    // Read ahead of the object because it also stands in for a blank topicLabel.
    const gameLabel = readText(pick(json, 'gameLabel', 'skillName', 'gameName', 'topicLabel'))
    // Also the fallback for detailLabel: a price of 30 with no detail shows "30" in both places.
    const priceText = readText(pick(json, 'priceText', 'price', 'unitPriceText'))
    // The user's id is sought in the payload before the author, but the name and the avatar are
    // sought in the author first, where the payload's fields are only the second choice.
    return new HomeHotCompanionItem({
      feedItemId,
      userId: readText(
        pick(json, 'userId', 'companionUserId', 'targetUserId') ?? pick(author, 'userId', 'id'),
      ),
      companionSkillId: readText(pick(json, 'companionSkillId', 'targetCompanionSkillId', 'skillInstanceId')),
      imageUrl: readText(pick(json, 'imageUrl', 'coverUrl', 'avatarUrl', 'posterUrl')),
      gameLabel,
      firstOrderPriceText: readText(
        pick(
          json,
          'firstOrderPriceText',
          'firstOrderDiscountText',
          'firstOrderDiscountAmount',
          'firstOrderDiscountAmountDiamond',
          'firstOrderPrice',
        ),
      ),
      priceText,
      rateText: readText(pick(json, 'rateText', 'ratingText', 'scoreText', 'rate')),
      content: readText(pick(json, 'content', 'title', 'summary', 'description')),
      topicLabel: readText(json.topicLabel, gameLabel),
      detailLabel: readText(pick(json, 'detailLabel', 'detailText', 'subtitle', 'serviceLabel'), priceText),
      authorName: readText(pick(author, 'nickname', 'name') ?? pick(json, 'authorName', 'nickname')),
      authorAvatarUrl: readText(
        pick(author, 'avatarUrl', 'avatar') ?? pick(json, 'authorAvatarUrl', 'avatarUrl'),
      ),
      trailingLabel: readText(pick(json, 'trailingLabel', 'trailingText', 'distanceText', 'onlineText')),
      accentColor: readColor(pick(json, 'accentColor', 'accentColorHex', 'borderColor')),
    })
  }
}

/** From "#RRGGBB" or "#AARRGGBB"; green when it is neither. */
function readColor(value: unknown): string {
  // Only one leading # is removed, and the digits may also come without it.
  const digits = readText(value).replace(/^#/, '')
  // This also catches the empty text, since the pattern asks for at least one digit.
  if (!/^[\da-f]+$/i.test(digits)) return '#28c76fff'
  // Six digits carry no opacity, so ff is put in front: "FF8800" becomes "ffff8800". Lower case
  // keeps equal colours equal as texts.
  const argb = (digits.length === 6 ? `ff${digits}` : digits.slice(-8).padStart(8, '0')).toLowerCase()
  // CSS wants the opacity last, so the first two digits move to the end: "80112233" becomes
  // "#11223380".
  return `#${argb.slice(2)}${argb.slice(0, 2)}`
}

export class HomeHotDynamicItem extends record<{
  readonly feedItemId: string
  readonly dynamicId: string
  readonly content: string
  readonly imageUrl: string
  readonly topicLabel: string
  readonly detailLabel: string
  readonly authorUserId: string
  readonly authorName: string
  readonly authorAvatarUrl: string
  readonly trailingLabel: string
  readonly sourceName: string
  readonly timeLabel: string
  readonly likeCountText: string
  readonly hasVideo: boolean
}>() {
  /**
   * Nested objects are read through asMap, so a post without media or a related skill goes through
   * the same steps as a full one.
   */
  static fromJson(feedItemId: string, json: JsonMap): HomeHotDynamicItem {
    const author = readAuthor(json)
    const media = asMap(json.media)
    const skill = asMap(json.relatedSkillSnapshot)
    // The ?? moves on only when a name is absent. A blank topicLabel therefore ends the search and
    // gives "动态", even if the skill has a name.
    const topicLabel = readText(
      pick(json, 'topicLabel', 'skillLabel') ??
        pick(skill, 'skillName') ??
        pick(json, 'relatedSkillName', 'topicName'),
      '动态',
    )
    // Kept apart because it also fills detailLabel when neither a detail nor a skill price has
    // text.
    const timeLabel = readText(pick(json, 'timeLabel', 'publishedAtText', 'publishTimeText'))
    // A plain number is fine here, as readText turns it into text. It is also shown as the
    // trailing label when there is none.
    const likeCountText = readText(pick(json, 'likeCountText', 'likeText', 'likeCount'))
    // Only a missing author name becomes "匿名用户". A nickname of blanks is present, so it ends the
    // search and leaves authorName as ''.
    return new HomeHotDynamicItem({
      feedItemId,
      dynamicId: readText(pick(json, 'dynamicId', 'id')),
      content: readText(pick(json, 'content', 'excerpt', 'text', 'title')),
      imageUrl: readText(
        pick(json, 'imageUrl', 'coverUrl', 'thumbUrl') ??
          pick(media, 'thumbUrl', 'coverUrl') ??
          asList(media.sourceUrls)[0],
      ),
      topicLabel,
      detailLabel: readText(pick(json, 'detailLabel', 'detailText') ?? skill.priceText, timeLabel),
      authorUserId: readText(
        pick(author, 'userId', 'targetUserId', 'uid', 'id') ?? pick(json, 'authorUserId', 'userId'),
      ),
      authorName: readText(pick(author, 'nickname', 'name') ?? json.authorName ?? '匿名用户'),
      authorAvatarUrl: readText(pick(author, 'avatarUrl', 'avatar') ?? json.authorAvatarUrl),
      trailingLabel: readText(pick(json, 'trailingLabel', 'trailingText'), likeCountText),
      sourceName: readText(pick(json, 'sourceName', 'sourceLabel'), topicLabel),
      timeLabel,
      likeCountText,
      hasVideo: readHasVideo(json, media),
    })
  }

  get displayName(): string {
    return this.authorName
  }
  get hasImage(): boolean {
    return this.imageUrl !== ''
  }
}

/**
 * Looked up in the post first and in its media second, in this order.
 */
const videoUrlKeys = ['videoUrl', 'playUrl', 'sourceVideoUrl']
/**
 * Unlike these names, a bare "type" is read from the media alone. The payload can be the whole
 * feed item, whose type tells the kind of card.
 */
const mediaTypeKeys = ['mediaType', 'contentType', 'resourceType', 'assetType', 'kind']

/**
 * Decides in two steps: an outright statement settles it, and otherwise any one sign of a video is
 * enough.
 */
function readHasVideo(json: JsonMap, media: JsonMap): boolean {
  // The order gives the post's own flags precedence over those of its media. Unreadable flags are
  // undefined and are passed over below.
  const said = [json.hasVideo, json.isVideo, media.hasVideo, media.isVideo].map(readFlag)
  // A blank address in the post still hides one in the media, because ?? only passes over what is
  // missing.
  const url = pick(json, ...videoUrlKeys) ?? pick(media, ...videoUrlKeys)
  // Both places are gathered under every key, since a type that says nothing of video must not
  // hide another that does.
  const mediaTypes = [...mediaTypeKeys.flatMap((key) => [json[key], media[key]]), media.type, media.mimeType]
  // find looks for a flag that is defined, not one that is true, so hasVideo: false wins over a
  // videoUrl. The pattern accepts "video", "video/mp4" and "short_video", but not "videos".
  return (
    said.find((flag) => flag !== undefined) ??
    (isMap(json.video) ||
      isMap(media.video) ||
      readText(url) !== '' ||
      mediaTypes.some((type) => /^video(\/|$)|_video|video_/.test(readText(type).toLowerCase())))
  )
}

export class HomeHotVoiceRoomItem extends record<{
  readonly feedItemId: string
  readonly roomId: string
  readonly roomType: LiveRoomType
  readonly coverUrl: string
  readonly title: string
  /** At most four. */
  readonly avatarSources: readonly string[]
}>() {
  /**
   * Without a room id of its own the card uses the feed item's id. Blank avatars are removed
   * before the cut to four, so they don't take the place of usable ones.
   */
  static fromJson(feedItemId: string, json: JsonMap): HomeHotVoiceRoomItem {
    return new HomeHotVoiceRoomItem({
      feedItemId,
      roomId: readText(pick(json, 'roomId', 'voiceRoomId', 'id'), feedItemId),
      roomType: parseLiveRoomType(pick(json, 'roomType', 'liveRoomType', 'roomTypeCode', 'roomKind')),
      coverUrl: readText(pick(json, 'imageUrl', 'coverUrl', 'cover', 'posterUrl', 'roomCoverUrl')),
      title: readText(pick(json, 'title', 'roomName', 'name'), '语音厅'),
      avatarSources: asList(pick(json, ...avatarListKeys))
        .map(readAvatarSource)
        .filter((source) => source !== '')
        .slice(0, 4),
    })
  }
}

/**
 * The first list present is the only one read; avatars aren't gathered from several. The constant
 * stands below its use, which works as long as fromJson isn't called while this module is still
 * loading.
 */
const avatarListKeys = [
  'speakerAvatars',
  'speakerAvatarUrls',
  'memberAvatarUrls',
  'memberAvatars',
  'avatars',
  'speakers',
  'members',
  'userList',
  'memberList',
]
const avatarKeys = ['avatarUrl', 'avatar', 'imageUrl', 'headUrl', 'headImg', 'headPic', 'portraitUrl']

/**
 * An entry is either the address itself or a person holding it. Anything else, such as a number,
 * gives '' and is filtered out by the caller.
 */
function readAvatarSource(value: unknown): string {
  if (typeof value === 'string') return value.trim()
  return isMap(value) ? readText(pick(value, ...avatarKeys)) : ''
}

/**
 * Shared by activities and banners, so that both accept the same names for a link.
 */
const readLink = (json: JsonMap) => readText(pick(json, 'actionUrl', 'url', 'linkUrl', 'jumpUrl'))

export class HomeHotActivityItem extends record<{
  readonly feedItemId: string
  readonly imageUrl: string
  readonly actionUrl: string
  readonly title: string
  readonly entryType: string
  /**
   * False unless the payload has a readable flag that says yes.
   */
  readonly injectAppTokenCookie: boolean
}>() {
  static fromJson(feedItemId: string, json: JsonMap): HomeHotActivityItem {
    return new HomeHotActivityItem({
      feedItemId,
      imageUrl: readText(pick(json, 'imageUrl', 'coverUrl', 'posterUrl', 'image')),
      actionUrl: readLink(json),
      title: readText(pick(json, 'title', 'name', 'semanticLabel')),
      entryType: readText(pick(json, 'entryType', 'activityType'), 'activity'),
      injectAppTokenCookie: readFlag(json.injectAppTokenCookie) ?? false,
    })
  }
}

export class HomeHotBannerItem extends record<{
  readonly feedItemId: string
  /** Each has a picture. */
  readonly slides: readonly HomeHotBannerSlide[]
  /**
   * The banner's own link, read apart from the linkUrl that a slide carries.
   */
  readonly actionUrl: string
  readonly title: string
  readonly injectAppTokenCookie: boolean
}>() {
  /**
   * An absent list gives no slides, but a value that is no list throws. Slides without a picture
   * are dropped, so a banner can end up with none, and users of slides must allow for that.
   */
  static fromJson(feedItemId: string, json: JsonMap): HomeHotBannerItem {
    return new HomeHotBannerItem({
      feedItemId,
      slides: readRecords(requireList(pick(json, 'slides', 'banners')), HomeHotBannerSlide.fromJson).filter(
        (slide) => slide.imageUrl !== '',
      ),
      actionUrl: readLink(json),
      title: readText(pick(json, 'title', 'name')),
      injectAppTokenCookie: readFlag(json.injectAppTokenCookie) ?? false,
    })
  }
}

/** Whom a card comes from. */
export interface HomeAuthorInfo {
  readonly name: string
  readonly avatarUrl: string
}
