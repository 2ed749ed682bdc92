/*
 * Reads a page of the home feed into items that carry an id, a known type and a raw payload. The
 * page hands its list to tryFromJson, which drops unknown types, finds the payload and settles the
 * id. Payloads stay unparsed here; the card readers take the id and payload later. A counter
 * shared by the whole module supplies missing ids.
 */
import { record } from '../../lib_base/util/record'
import {
  byText,
  firstText,
  isMap,
  type JsonMap,
  pick,
  readMember,
  readOptionalText,
  readOptionalTruth,
  readRecords,
  requireList,
  strictTruth,
} from '../../lib_base/util/record_reader'

/**
 * The keys are the app's own names, and the values are the server's codes, which also begin the
 * ids made up below.
 */
export const HomeHotFeedItemType = {
  banner: 'BANNER',
  companion: 'COMPANION',
  dynamic: 'DYNAMIC',
  activity: 'ACTIVITY',
  voiceRoom: 'VOICE_ROOM',
} as const
export type HomeHotFeedItemType = keyof typeof HomeHotFeedItemType

/**
 * With byName the keys are accepted as well as the codes, so "voiceRoom" and "VOICE_ROOM" mean the
 * same.
 */
const readFeedItemType = (value: unknown): HomeHotFeedItemType | undefined =>
  readMember(value, HomeHotFeedItemType, undefined, { byName: true })

export class HomeHotFeedResp extends record<{
  readonly items: readonly HomeHotFeedItem[]
  readonly nextCursor?: string
  readonly hasMore?: boolean
}>() {
  /**
   * Items of unknown type vanish without an error, so a page may hold fewer items than were sent,
   * or none, while more pages follow.
   */
  static fromJson(json: JsonMap): HomeHotFeedResp {
    return new HomeHotFeedResp({
      items: readRecords(requireList(json.items), HomeHotFeedItem.tryFromJson),
      nextCursor: readOptionalText(pick(json, 'nextCursor', 'cursor', 'nextPageCursor')),
      hasMore: readOptionalTruth(json.hasMore, byText(strictTruth)),
    })
  }

  get resolvedHasMore(): boolean {
    // An explicit false ends the feed even if a cursor came with it.
    return this.hasMore ?? this.nextCursor !== undefined
  }
}

/** Numbers the items that come without an id. */
let lastNumber = 0

export class HomeHotFeedItem extends record<{
  readonly id: string
  readonly type: HomeHotFeedItemType
  readonly payload: JsonMap
}>() {
  /** Undefined for a type that this app doesn't know. */
  static tryFromJson(json: JsonMap): HomeHotFeedItem | undefined {
    const type = readFeedItemType(json.type)
    if (!type) return undefined
    const payload = extractPayload(json, type)
    // The id beside the type comes before the payload's. A made-up one looks like "DYNAMIC_1", and
    // since the counter never restarts, it differs between pages too. Reading the same item again
    // gives it a new id.
    const id = firstText(json.id, payload.id) || `${HomeHotFeedItemType[type]}_${++lastNumber}`
    return new HomeHotFeedItem({ id, type, payload })
  }

  /**
   * For callers that need an item: an unknown type throws here instead of giving undefined.
   */
  static fromJson(json: JsonMap): HomeHotFeedItem {
    const item = HomeHotFeedItem.tryFromJson(json)
    if (!item) throw new TypeError(`不支持的首页热流类型: ${json.type}`)
    return item
  }
}

/** The payload lies under the type's name, under a general one, or beside the type. */
function extractPayload(json: JsonMap, type: HomeHotFeedItemType): JsonMap {
  const own = type === 'voiceRoom' ? ['voiceRoom', 'voice_room', 'room'] : [type]
  // Only an object counts as a payload. A post with a plain text under "content" is thus not cut
  // down to that text, and the whole item serves as its payload.
  return [...own, 'data', 'payload', 'item', 'content'].map((key) => json[key]).find(isMap) ?? json
}
