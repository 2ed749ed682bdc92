import type { ImConversationId, ImConversationType } from './im_conversation'

type ImMessageDirection = 'send' | 'receive'

export type ImSentStatus = 'sending' | 'failed' | 'sent' | 'received' | 'read' | 'destroyed' | 'canceled'

/** The sender's card, as the sender filled it in. */
export interface ImUserInfo {
  readonly userId: string
  readonly name: string
  readonly portrait: string
}

/** What every message has. A message is plain data: to change one, spread it into a new one. */
export interface ImMessageFields {
  readonly conversationType: ImConversationType
  readonly targetId: string
  readonly channelId?: string
  /** The message's number on this device, once it is stored here. */
  readonly messageId?: number
  /** The service's id of the message, the same for everyone. */
  readonly messageUId?: string
  readonly senderUserId?: string
  readonly userInfo?: ImUserInfo
  readonly direction?: ImMessageDirection
  readonly sentStatus?: ImSentStatus
  /** Epoch milliseconds, like the received time. */
  readonly sentTime?: number
  readonly receivedTime?: number
  /** Travels with the message. */
  readonly extra?: string
  /** Stays on this device. */
  readonly localExtra?: string
}

export interface ImTextMessage extends ImMessageFields {
  readonly messageType: 'text'
  readonly text: string
}

interface ImMediaFields extends ImMessageFields {
  /** The file on this device. */
  readonly local?: string
  /** The address that others load it from. */
  readonly remote?: string
}

export interface ImImageMessage extends ImMediaFields {
  readonly messageType: 'image'
  readonly thumbnailBase64?: string
  readonly thumbnailWidth?: number
  readonly thumbnailHeight?: number
}

export interface ImGifMessage extends ImMediaFields {
  readonly messageType: 'gif'
  readonly width?: number
  readonly height?: number
}

export interface ImVoiceMessage extends ImMediaFields {
  readonly messageType: 'voice'
  /** In seconds. */
  readonly duration: number
}

/** A field map under an identifier that the app registered. */
export interface ImNativeCustomMessage extends ImMessageFields {
  readonly messageType: 'nativeCustom'
  readonly messageIdentifier: string
  readonly fields?: Readonly<Record<string, unknown>>
}

export interface ImNativeCustomMediaMessage extends ImMediaFields {
  readonly messageType: 'nativeCustomMedia'
  readonly messageIdentifier: string
  readonly fields?: Readonly<Record<string, unknown>>
}

export interface ImCustomMessage extends ImMessageFields {
  readonly messageType: 'custom'
  readonly identifier: string
  readonly fields?: Readonly<Record<string, unknown>>
}

/** Made by a decoder that the app registered, which adds fields of its own. */
export interface ImUserCustomMessage extends ImMessageFields {
  readonly messageType: 'userCustom'
  readonly objectName: string
}

/** A kind that nobody registered. */
export interface ImUnknownMessage extends ImMessageFields {
  readonly messageType: 'unknown'
  readonly objectName: string
  /** The content's JSON text. */
  readonly rawData: string
}

export type ImMediaMessage = ImImageMessage | ImGifMessage | ImVoiceMessage | ImNativeCustomMediaMessage

export type ImMessage =
  | ImTextMessage
  | ImMediaMessage
  | ImNativeCustomMessage
  | ImCustomMessage
  | ImUserCustomMessage
  | ImUnknownMessage

export function isImMediaMessage(message: ImMessage): message is ImMediaMessage {
  return ['image', 'gif', 'voice', 'nativeCustomMedia'].includes(message.messageType)
}

/** What a message has that was just made for a conversation. */
export const newMessage = ({ conversationType, targetId, channelId }: ImConversationId): ImMessageFields => ({
  conversationType,
  targetId,
  channelId,
  direction: 'send',
})
