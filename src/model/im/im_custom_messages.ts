import { asMap, type JsonMap, pick, readText } from '../../lib_base/util/record_reader'
import { isBackEndAddress } from '../../platform/host/back_end_origin'
import type { ImMessage } from '../../platform/im/im_message'
import { CallSignalContent } from '../call/call_signal_content'
import { ImCallMessageContent } from './im_call_message_content'
import type { ImGiftCustomMessage } from './im_gift_custom_message'
import { ImGiftMessageContent } from './im_gift_message_content'
import { ImMessageIdentifier, imSystemUserId, liveRoomInviteBizType } from './im_identifiers'
import { ImLogUploadCommand } from './im_log_upload_command'
import { decodePayload } from './im_message_payload'
import { ImSysNotifyMessageContent } from './im_sys_notify_message_content'

/** Whatever kind of custom message it is: the name it travels under, or ''. */
export const messageIdentifierForMessage = (message: ImMessage): string =>
  readText(pick(asMap(message), 'messageIdentifier', 'identifier', 'objectName'))

const hiddenIdentifiers: readonly string[] = [
  ImMessageIdentifier.callSignal,
  ImMessageIdentifier.logUploadCommand,
  ImMessageIdentifier.liveRoomEvent,
]

/** Chats and conversation lists skip such messages. */
export const isHiddenImMessage = (message: ImMessage | undefined): boolean =>
  message !== undefined && hiddenIdentifiers.includes(messageIdentifierForMessage(message))

export const isLogUploadCommandMessage = (message: ImMessage): boolean =>
  messageIdentifierForMessage(message) === ImMessageIdentifier.logUploadCommand

export const imLocalMessagePrefix = 'veltrano_im_local_key:'

/** The local extra of a message that was made on this device; it stays the message's identity. */
export const buildImLocalMessageExtra = (localKey: string): string => `${imLocalMessagePrefix}${localKey}`

export function giftMessageContentForMessage(message: ImMessage): ImGiftMessageContent | undefined {
  if (
    message.messageType === 'userCustom' &&
    messageIdentifierForMessage(message) === ImMessageIdentifier.gift
  ) {
    return (message as ImGiftCustomMessage).giftContent
  }
  const payload = payloadForMessage(message, ImMessageIdentifier.gift)
  return payload && ImGiftMessageContent.fromJson(payload)
}

export function callMessageContentForMessage(message: ImMessage): ImCallMessageContent | undefined {
  const payload = payloadForMessage(message, ImMessageIdentifier.callSummary)
  return payload && ImCallMessageContent.fromJson(payload)
}

export function callSignalForMessage(message: ImMessage): CallSignalContent | undefined {
  const payload = payloadForMessage(message, ImMessageIdentifier.callSignal)
  return payload && CallSignalContent.fromJson(payload)
}

export function logUploadCommandForMessage(message: ImMessage): ImLogUploadCommand | undefined {
  const payload = payloadForMessage(message, ImMessageIdentifier.logUploadCommand)
  return payload && ImLogUploadCommand.fromJson(payload)
}

/**
 * Anyone can send a notice, so only the system account's are taken at their word. Of other people's only an
 * invitation into a voice room keeps its meaning and its button; any other is plain text.
 */
export function sysNotifyMessageContentForMessage(message: ImMessage): ImSysNotifyMessageContent | undefined {
  const payload = payloadForMessage(
    message,
    ImMessageIdentifier.sysNotify,
    (map) => 'bizType' in map || 'button' in map,
  )
  if (!payload) return undefined
  const notice = ImSysNotifyMessageContent.fromJson(payload)
  if (message.senderUserId?.trim() === imSystemUserId) return notice
  const { content, extra } = notice
  if (notice.bizType !== liveRoomInviteBizType) {
    return new ImSysNotifyMessageContent({ content, bizType: '', extra })
  }
  const [page, query] = notice.button?.path.split(/\?(.*)/s) ?? []
  const texts = new URLSearchParams(query)
  for (const [key, value] of [...texts]) if (!isSafeToShow(key, value)) texts.delete(key)
  return new ImSysNotifyMessageContent({
    content,
    button: page === '/live-room' ? notice.button?.copyWith({ path: `${page}?${texts}` }) : undefined,
    bizType: liveRoomInviteBizType,
    extra: Object.fromEntries(Object.entries(extra).filter(([key, value]) => isSafeToShow(key, value))),
  })
}

/**
 * Whoever opens an invitation loads its pictures. From a stranger's server, that would tell the stranger their IP
 * address, and a picture written out as "data:" may be of any size.
 */
const isSafeToShow = (key: string, value: unknown): boolean =>
  !/cover|image|avatar/i.test(key) ||
  String(value)
    .split(',')
    .every((address) => !/^\s*(https?|data):/i.test(address) || isBackEndAddress(address))

/** The engine hands a custom message over in different shapes; the first place that holds a map counts. */
function payloadForMessage(
  message: ImMessage,
  identifier: string,
  isPayload?: (map: JsonMap) => boolean,
): JsonMap | undefined {
  if (messageIdentifierForMessage(message) !== identifier) return undefined
  const map = asMap(message)
  const places = [map.fields, map.rawData, map.content, map.data, map.payload]
  if (!['nativeCustom', 'nativeCustomMedia', 'custom', 'unknown'].includes(message.messageType))
    places.push(map)
  for (const place of places) {
    const payload = decodePayload(place, isPayload)
    if (payload) return payload
  }
  return undefined
}
