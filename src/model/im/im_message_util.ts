/*
 * Works out what chats and lists need to know of a message: its kind, preview line, direction,
 * send state, identity and file addresses. Plain messages are told by messageType alone. For
 * custom ones the decoders of im_custom_messages are tried in turn, and the first that gives
 * content decides.
 */
import { type ImMessage, isImMediaMessage } from '../../platform/im/im_message'
import {
  callMessageContentForMessage,
  giftMessageContentForMessage,
  imLocalMessagePrefix,
  sysNotifyMessageContentForMessage,
} from './im_custom_messages'
import type { ImConversationMessageType, ImMessageSendState } from './im_view_models'

const plainTypes = ['text', 'image', 'gif', 'voice'] as const

export function messageTypeForMessage(message: ImMessage): ImConversationMessageType {
  const plain = plainTypes.find((type) => type === message.messageType)
  if (plain) return plain
  if (callMessageContentForMessage(message)) return 'call'
  if (giftMessageContentForMessage(message)) return 'gift'
  return sysNotifyMessageContentForMessage(message) ? 'sysNotify' : 'unknown'
}

/** One line that stands for the message in lists and notices. */
export function previewTextForMessage(message: ImMessage | undefined): string {
  if (!message) return ''
  switch (message.messageType) {
    case 'text':
      return message.text.trim() || '[暂不支持的消息]'
    case 'image':
      return '[图片]'
    case 'gif':
      return '[表情]'
    case 'voice':
      return '[语音]'
  }
  // Each decoder checks the message's identifier first, so at most one of them gives content.
  const content =
    callMessageContentForMessage(message) ??
    giftMessageContentForMessage(message) ??
    sysNotifyMessageContentForMessage(message)
  return content?.previewText ?? '[暂不支持的消息]'
}

/**
 * Either sign is enough: the direction, or a sender id that equals the user's once both are
 * trimmed.
 */
export const isOutgoingMessage = (message: ImMessage, currentUserId: string): boolean =>
  message.direction === 'send' || (message.senderUserId ?? '').trim() === currentUserId.trim()

/**
 * A missing status is settled by the direction. A status not named here, such as 'read', gives
 * 'received' even for an outgoing message.
 */
export function messageSendStateForMessage(message: ImMessage): ImMessageSendState {
  switch (message.sentStatus) {
    case 'sending':
    case 'sent':
      return message.sentStatus
    case 'failed':
    case 'canceled':
      return 'failed'
    case undefined:
      return message.direction === 'send' ? 'sent' : 'received'
    default:
      return 'received'
  }
}

/** Tells a message from all others, and stays the same from its making on this device to the service's copy. */
export function messageStableId(message: ImMessage | undefined): string {
  if (!message) return 'message:null'
  // A call summary is known by its call, not by its message, so this comes before the message's
  // own ids.
  const call = callMessageContentForMessage(message)
  if (call) {
    const { callId, initiatorUserId, peerUserId, sentAtMillis } = call
    return `call_summary:${callId.trim() || `${initiatorUserId.trim()}:${peerUserId.trim()}:${sentAtMillis}`}`
  }
  // Must stay ahead of messageUId: a message made here can gain a uid later, and its id would then
  // change.
  const localKey = message.localExtra?.trim() ?? ''
  if (localKey.startsWith(imLocalMessagePrefix)) return localKey
  const uid = message.messageUId?.trim()
  if (uid) return `message_uid:${uid}`
  if (message.messageId !== undefined) return `message_id:${message.messageId}`
  const { direction, targetId, senderUserId = '', sentTime, receivedTime } = message
  // 0 for 'send', 1 for 'receive', -1 without a direction. The preview is part of this last
  // resort, so the id changes when the text does, and messages that agree in these parts share one
  // id.
  const position = direction ? ['send', 'receive'].indexOf(direction) : -1
  const parts = [
    position,
    targetId,
    senderUserId,
    sentTime ?? receivedTime ?? 0,
    previewTextForMessage(message),
  ]
  return `message_fallback:${parts.join(':')}`
}

/** The address of a message's file; '' when it has none. */
export const mediaUrlForMessage = (message: ImMessage): string =>
  isImMediaMessage(message) ? (message.remote?.trim() ?? '') : ''

/** The path of a message's file on this device; '' when it isn't here. */
export const localPathForMessage = (message: ImMessage): string =>
  isImMediaMessage(message) ? (message.local?.trim() ?? '') : ''

export const thumbnailBase64ForMessage = (message: ImMessage): string =>
  message.messageType === 'image' ? (message.thumbnailBase64?.trim() ?? '') : ''
