/*
 * Works out the line, the gift's id and picture, and the sender from a gift event whose details
 * may be in its payload, in a nested gift object or only in the words of its message. The payload
 * is asked first, and the message fills gaps in the names. The id and name found that way then
 * serve to look up a missing picture in the catalogue.
 */
import { oneLine } from '../../../lib_base/util/characters'
import {
  asMap,
  firstText,
  type JsonMap,
  readInt,
  readText,
  readTextList,
} from '../../../lib_base/util/record_reader'
import type { ChatGiftItem } from '../../gift/chat_gift_models'
import type { LiveRoomChatroomEvent } from './live_room_chatroom_event'
import { parseLiveRoomGiftMessage } from './live_room_gift_message_parts'

export interface LiveRoomGiftEvent {
  /** "小北 送给 月亮 玫瑰 ×3"; '' for an event that tells of no gift. */
  readonly text: string
  readonly giftId: string
  readonly icon: string
  readonly senderNickname: string
  readonly senderAvatar: string
}

/** Reads what an event tells of a gift. The catalogue knows the pictures that events leave out. */
export function readLiveRoomGiftEvent(
  { message, payload }: Pick<LiveRoomChatroomEvent, 'message' | 'payload'>,
  catalogue: readonly ChatGiftItem[],
): LiveRoomGiftEvent {
  const parts = parseLiveRoomGiftMessage(message)
  // Merged key by key, the later ones winning: gift over giftInfo over gift_info.
  const gift = { ...asMap(payload.gift_info), ...asMap(payload.giftInfo), ...asMap(payload.gift) }
  const giftId = textOf(payload, 'giftId', 'gift_id', 'id') || textOf(gift, 'id', 'giftId', 'gift_id')
  const toldName = textOf(payload, 'giftName', 'giftTitle', 'gift_name', 'name')
  // Falls back from the payload to the "送给" form of the message, then to its "送出了" form.
  const giftName = toldName || (parts?.giftName ?? sentOutName(message))
  // An item without a picture is no help and is passed over. A match by id goes before one by
  // name, wherever the two stand in the catalogue.
  const known =
    catalogue.find(({ id, icon }) => icon.trim() !== '' && id.trim() === giftId) ??
    catalogue.find(({ name, icon }) => icon.trim() !== '' && giftName !== '' && name.trim() === giftName)

  const senderNickname =
    textOf(payload, 'senderNickname', 'senderName', 'nickname', 'displayName') || giverIn(message)
  const receivers = firstText(...receiverKeys.map((key) => namesIn(payload[key])))
  // A gift id or a quantity alone isn't enough to compose a line from; the message is then kept.
  const isTold = senderNickname !== '' || receivers !== '' || toldName !== ''
  const composed = `${senderNickname || '有人'} 送给 ${receivers || '对方'} ${toldName || '礼物'} ×${quantityIn(payload)}`
  // A message that already has the full form stays word for word. Otherwise a payload of giftName
  // "玫瑰" and count 3 becomes "有人 送给 对方 玫瑰 ×3".
  return {
    text: parts || !isTold ? message : composed,
    giftId,
    icon: textOf(payload, ...iconKeys) || textOf(gift, ...iconKeys) || (known?.icon.trim() ?? ''),
    senderNickname,
    senderAvatar: textOf(payload, 'senderAvatar', 'senderAvatarAsset', 'avatar'),
  }
}

const iconKeys = ['giftIcon', 'gift_icon', 'icon', 'iconUrl', 'giftIconUrl', 'icon_url', 'gift_icon_url']
const receiverKeys = [
  'receiverNicknames',
  'receiverNames',
  'receiverNickname',
  'receiverName',
  'targetNickname',
  'targetName',
]

const textOf = (map: JsonMap, ...keys: readonly string[]) => firstText(...keys.map((key) => map[key]))

const namesIn = (value: unknown): string =>
  Array.isArray(value) ? readTextList(value).join('、') : readText(value)

/**
 * The first count above 0, so a quantity of 0 beside a count of 5 gives 5. Without any, one gift
 * is assumed.
 */
const quantityIn = (payload: JsonMap): number =>
  ['quantity', 'count', 'giftCount'].map((key) => readInt(payload[key])).find((count) => count > 0) ?? 1

/**
 * Without "送给" indexOf gives -1; raised to 0 it yields '', where slice(0, -1) would return nearly
 * the whole message as a name.
 */
const giverIn = (message: string): string => message.slice(0, Math.max(0, message.indexOf('送给'))).trim()

/**
 * "送出了 玫瑰 ×3" gives "玫瑰"; the number at the end is required.
 */
const sentOutName = (message: string): string =>
  /送出了 ?(.+?) ?[×xX*] ?\d+$/.exec(oneLine(message))?.[1] ?? ''
