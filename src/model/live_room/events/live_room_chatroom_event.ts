/*
 * Turns the loose JSON of a room event into one record with fixed fields. Most values may stand at
 * the top or in a nested payload, under several names; tryParse first decides whether the JSON is
 * an event at all, and fromJson then settles the fields. What only some events have, such as gift
 * ids or the sender of a public message, stays in the payload and is read by getters on demand.
 * What the room does with an event is looked up by its type in the liveRoomEvents table.
 */
import { parseJson } from '../../../lib_base/util/json'
import { record } from '../../../lib_base/util/record'
import {
  type JsonMap,
  pick,
  readEncodedMap,
  readInt,
  readText,
  readTextList,
  readTruth,
  yesNoTruth,
} from '../../../lib_base/util/record_reader'
import { AvatarFrameSnapshot } from '../../decoration/avatar_frame_snapshot'
import { ChatBubbleSnapshot } from '../../decoration/chat_bubble_snapshot'
import { LiveRoomEffectBundle } from '../../media/live_room_effect'
import { type Gender, readGender } from '../../user/user_enums'
import {
  type LiveRoomChatroomEventType,
  liveRoomEvents,
  readLiveRoomEventType,
} from './live_room_chatroom_event_type'

interface LiveRoomChatroomEventFields {
  readonly eventId: string
  readonly type: LiveRoomChatroomEventType
  /** The line that tells of it. */
  readonly message: string
  readonly actorUserId: string
  readonly targetUserId: string
  readonly applyId: string
  readonly sessionId: string
  /** At least 1. */
  readonly sessionRevision?: number
  readonly chatroomId: string
  /** Epoch milliseconds; 0 when it isn't known. */
  readonly createdAtMillis: number
  /**
   * An empty map when the event brings none, so the getters can read from it without a check.
   */
  readonly payload: JsonMap
  readonly effectBundle: LiveRoomEffectBundle
}

/** Something that happened in a voice room, as the back end tells everybody there. */
export class LiveRoomChatroomEvent extends record<LiveRoomChatroomEventFields>() {
  /** Nothing for what has neither an id nor a type nor a message. */
  static tryParse(value: unknown): LiveRoomChatroomEvent | undefined {
    const json = readEncodedMap(value)
    if (!json) return undefined
    // Looks at the top level only. These are the same key lists that fromJson reads from, so a
    // name added to one of them counts in both places.
    const isEvent = [idKeys, typeKeys, messageKeys].some((keys) => readText(pick(json, ...keys)) !== '')
    return isEvent ? LiveRoomChatroomEvent.fromJson(json) : undefined
  }

  static fromJson(json: JsonMap): LiveRoomChatroomEvent {
    const payload = readEncodedMap(pick(json, 'payload', 'data')) ?? {}
    // The top wins over the payload. The two key lists differ because a bare userId means the
    // actor at the top but the target inside the payload.
    const either = (keys: readonly string[], payloadKeys: readonly string[]) =>
      pick(json, ...keys) ?? pick(payload, ...payloadKeys)
    // A revision below 1 is dropped rather than kept, so a reader sees either a usable number or
    // undefined: "3" gives 3, while 0 and -1 give undefined.
    const revision = readInt(either(['sessionRevision', 'revision'], ['sessionRevision', 'revision']))
    return new LiveRoomChatroomEvent({
      eventId: readText(pick(json, ...idKeys)),
      type: readLiveRoomEventType(pick(json, ...typeKeys)),
      message: readText(pick(json, ...messageKeys)),
      actorUserId: readText(either(['actorUserId', 'senderUserId', 'userId'], ['actorUserId'])),
      targetUserId: readText(
        either(['targetUserId', 'receiverUserId', 'targetId'], ['targetUserId', 'applicantUserId', 'userId']),
      ),
      applyId: readText(either(applyKeys, applyKeys)),
      sessionId: readText(either(['sessionId'], ['sessionId'])),
      sessionRevision: revision >= 1 ? revision : undefined,
      chatroomId: readText(either(['chatroomId', 'chatRoomId', 'targetId'], ['chatroomId'])),
      createdAtMillis: readInt(
        either(['createdAtMillis', 'createdAt', 'sentAt'], ['createdAtMillis', 'createdAt']),
      ),
      payload,
      effectBundle: readEffects(json, payload),
    })
  }

  get highlightText(): string {
    return readText(this.payload.highlightText)
  }

  /** The user whom the event is about may speak from now on. */
  get rtcGrantRequired(): boolean {
    return readTruth(pick(this.payload, 'rtcGrantRequired', 'rtc_grant_required'), false, yesNoTruth)
  }

  get giftClientRequestId(): string {
    return readText(this.payload.clientRequestId)
  }

  get giftRecordIds(): readonly string[] {
    const { recordIds } = this.payload
    if (Array.isArray(recordIds)) return readTextList(recordIds)
    const text = readText(recordIds)
    // Text with an opening bracket is tried as JSON first. If that fails or yields no list, it is
    // split at commas, so "a, ,b" gives a and b. An empty JSON list counts as read and stays
    // empty.
    return readTextList((text.startsWith('[') && readJsonList(text)) || text.split(','))
  }

  // A public message

  get publicMessageSenderNickname(): string {
    // Names in the payload come first; only without them is the message taken apart.
    return readText(pick(this.payload, 'senderNickname', 'nickname')) || (this.#spoken?.name ?? '')
  }

  get publicMessageContent(): string {
    const content = readText(pick(this.payload, 'content', 'message', 'text'))
    // A message without a colon has no speaker, so all of it is the content.
    return content || (this.#spoken?.words ?? this.message)
  }

  get publicMessageSenderAvatar(): string {
    return readText(pick(this.payload, 'senderAvatar', 'avatar'))
  }

  get publicMessageSenderGender(): Gender {
    return readGender(pick(this.payload, 'senderGender', 'gender', 'sex'))
  }

  /**
   * Reads the same keys as the snapshot getter below, so that both tell of the same frame.
   */
  get publicMessageSenderAvatarFrameUrl(): string {
    return AvatarFrameSnapshot.readDisplayUrl(pick(this.payload, ...frameKeys))
  }

  get publicMessageSenderAvatarFrameSnapshot(): AvatarFrameSnapshot | undefined {
    return AvatarFrameSnapshot.fromDynamic(pick(this.payload, ...frameKeys))
  }

  get publicMessageSenderChatBubbleSnapshot(): ChatBubbleSnapshot | undefined {
    return ChatBubbleSnapshot.fromDynamic(pick(this.payload, ...bubbleKeys))
  }

  /** The line as "name: words". */
  get #spoken() {
    // Finds the first colon, ASCII or full-width. Later ones belong to the words: "小北：你好: 大家"
    // splits at index 2 into "小北" and "你好: 大家".
    const colon = this.message.search(/[:：]/)
    if (colon < 0) return undefined
    return { name: this.message.slice(0, colon).trim(), words: this.message.slice(colon + 1).trim() }
  }

  // What the room does with it

  get shouldAppendSystemMessage(): boolean {
    // Both are needed: a type that has a line, and a message to fill it.
    return this.message !== '' && liveRoomEvents[this.type].hasLine
  }

  get shouldRefreshSnapshot(): boolean {
    return liveRoomEvents[this.type].refreshesSnapshot
  }
}

const idKeys = ['eventId', 'id']
const typeKeys = ['type', 'opType', 'eventType']
const messageKeys = ['message', 'text', 'content']
const applyKeys = ['applyId', 'applicationId', 'requestId']
const frameKeys = [
  'senderAvatarFrame',
  'senderAvatarFrameSnapshot',
  'senderAvatarFrameUrl',
  'avatarFrame',
  'avatarFrameSnapshot',
]
const bubbleKeys = ['senderChatBubble', 'senderChatBubbleSnapshot', 'chatBubble', 'chatBubbleSnapshot']
/**
 * The names under which an effect beside the payload is carried over into it. An effect under a
 * name that isn't listed here is ignored unless it is in the payload.
 */
const effectKeys = [
  'animationUrl',
  'animation_url',
  'animationResource',
  'animation_resource',
  'effectResource',
  'effect_resource',
  'effectBundle',
  'effect_bundle',
  'entryBannerResource',
  'entry_banner_resource',
  'mountResource',
  'mount_resource',
]

/** Effects stand beside the payload or in it; those beside it count. */
function readEffects(json: JsonMap, payload: JsonMap): LiveRoomEffectBundle {
  // Tests for the key, not for its value, so even a null beside the payload replaces what the
  // payload holds under that key.
  const beside = effectKeys.filter((key) => Object.hasOwn(json, key)).map((key) => [key, json[key]])
  const url = pick(json, 'animationUrl', 'animation_url') ?? pick(payload, 'animationUrl', 'animation_url')
  // The later spread wins: with "new.svga" beside the payload and "old.svga" in it, the bundle
  // gets "new.svga".
  return LiveRoomEffectBundle.fromJson({ ...payload, ...Object.fromEntries(beside) }, readText(url))
}

/**
 * Undefined both for broken JSON and for JSON that is no list, which sends giftRecordIds on to its
 * split at commas.
 */
function readJsonList(text: string): readonly unknown[] | undefined {
  try {
    const list = parseJson(text)
    return Array.isArray(list) ? list : undefined
  } catch {
    return undefined
  }
}
