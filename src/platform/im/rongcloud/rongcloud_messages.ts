import type {
  IAReceivedMessage,
  IGIFMessageBody,
  IHQVoiceMessageBody,
  IImageMessageBody,
  ITextMessageBody,
} from '@rongcloud/imlib-next'
import { asMap, readOptionalInt, readRawText, readText } from '../../../lib_base/util/record_reader'
import type { ImParcel, ImServedMessage } from '../engine/im_transport'
import type { ImConversationId } from '../im_conversation'
import type { RongcloudKit } from './rongcloud_kit'

type KitMessage = Parameters<RongcloudKit['sendMessage']>[1]
type Fields<Body> = Readonly<Record<string, readonly [keyof Body, read: (value: unknown) => unknown]>>

/** Where a message's key travels. The service itself takes none, and delivers twice what is sent twice. */
const keyField = 'sendKey'

const textFields: Fields<ITextMessageBody> = { text: ['content', readRawText] }
const imageFields: Fields<IImageMessageBody> = {
  remote: ['imageUri', readText],
  thumbnailBase64: ['content', readText],
  thumbnailWidth: ['thumWidth', readOptionalInt],
  thumbnailHeight: ['thumHeight', readOptionalInt],
}
const gifFields: Fields<IGIFMessageBody> = {
  remote: ['remoteUrl', readText],
  width: ['width', readOptionalInt],
  height: ['height', readOptionalInt],
}
const voiceFields: Fields<IHQVoiceMessageBody> = {
  remote: ['remoteUrl', readText],
  duration: ['duration', Number],
}

/** The kinds that the service has of its own: what they and their fields are called there. */
const kinds: readonly (readonly [
  messageType: string,
  objectName: string,
  Fields<Record<string, unknown>>,
])[] = [
  ['text', 'RC:TxtMsg', textFields],
  ['image', 'RC:ImgMsg', imageFields],
  ['gif', 'RC:GIFMsg', gifFields],
  ['voice', 'RC:HQVCMsg', voiceFields],
]

const conversationTypes = [
  ['private', 'PRIVATE'],
  ['group', 'GROUP'],
  ['chatroom', 'CHATROOM'],
  ['system', 'SYSTEM'],
] as const

export function toPlace(
  { ConversationType }: RongcloudKit,
  { conversationType, targetId }: ImConversationId,
) {
  const name = conversationTypes.find(([type]) => type === conversationType)?.[1] ?? 'NONE'
  return { conversationType: ConversationType[name], targetId }
}

type KitPlace = Pick<ReturnType<typeof toPlace>, 'conversationType' | 'targetId'>

export const fromPlace = (
  { ConversationType }: RongcloudKit,
  { conversationType, targetId }: KitPlace,
): ImConversationId => ({
  conversationType:
    conversationTypes.find(([, name]) => ConversationType[name] === conversationType)?.[0] ?? 'invalid',
  targetId,
})

/** A message as the kit sends it, with the sender's card, which phones show before they know more. */
export function toKitMessage({ key, message, content, isKept }: ImParcel): KitMessage {
  const { userInfo } = message
  const around = {
    ...(userInfo && { user: { id: userInfo.userId, name: userInfo.name, portrait: userInfo.portrait } }),
    ...(isKept && { [keyField]: key }),
  }
  const kind = kinds.find(([messageType]) => messageType === message.messageType)
  const own = kind
    ? { extra: content.extra, ...renamed(kind[2], (name, theirs) => [theirs, content[name]]) }
    : asMap(content.fields)
  return {
    messageType: kind?.[1] ?? readText(content.messageIdentifier),
    content: { ...around, ...own },
    isPersited: isKept,
    isCounted: isKept,
  }
}

/** A message as the engine takes it. What isn't the service's own kind arrives with its name and fields. */
export function fromKitMessage(kit: RongcloudKit, received: IAReceivedMessage): ImServedMessage {
  const { messageType: objectName, messageUId, senderUserId, sentTime } = received
  const { [keyField]: key, ...content } = asMap(received.content)
  const isOwn = received.messageDirection === kit.MessageDirection.SEND
  const { id, name, portrait } = asMap(content.user)
  const around = {
    ...fromPlace(kit, received),
    messageUId,
    senderUserId,
    sentTime,
    direction: isOwn ? 'send' : 'receive',
    sentStatus: isOwn ? 'sent' : 'received',
    ...(content.user !== undefined && {
      userInfo: { userId: readText(id, senderUserId), name: readText(name), portrait: readText(portrait) },
    }),
    ...(isOwn && typeof key === 'string' && { key }),
  } as const
  const kind = kinds.find(([, theirs]) => theirs === objectName)
  if (!kind) return { ...around, messageType: 'nativeCustom', messageIdentifier: objectName, fields: content }
  const [messageType, , fields] = kind
  return {
    ...around,
    messageType,
    ...(content.extra !== undefined && { extra: readRawText(content.extra) }),
    ...renamed(fields, (name, theirs, read) => [name, read(content[theirs])]),
  } as ImServedMessage
}

const renamed = (
  fields: Fields<Record<string, unknown>>,
  rename: (
    name: string,
    theirs: string,
    read: (value: unknown) => unknown,
  ) => readonly [name: string, value: unknown],
) => Object.fromEntries(Object.entries(fields).map(([name, [theirs, read]]) => rename(name, theirs, read)))
