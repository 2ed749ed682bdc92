import type { ImMessage, ImMessageFields, ImUserCustomMessage } from '../im_message'
import type { ImMessageCodec, ImPersistence } from '../im_sdk'

/** What a message has around its content. */
const around: Readonly<Record<Exclude<keyof ImMessageFields, 'extra'> | 'local', true>> = {
  conversationType: true,
  targetId: true,
  channelId: true,
  messageId: true,
  messageUId: true,
  senderUserId: true,
  userInfo: true,
  direction: true,
  sentStatus: true,
  sentTime: true,
  receivedTime: true,
  localExtra: true,
  local: true,
}

/** The app's own kinds of messages: which there are, how they are handed over, and which are kept. */
export class ImKinds {
  readonly native = new Map<string, ImPersistence>()
  readonly #codecs = new Map<string, ImMessageCodec>()

  addCodec(objectName: string, codec: ImMessageCodec): void {
    this.#codecs.set(objectName, codec)
  }

  isKept(message: ImMessage): boolean {
    return message.messageType !== 'nativeCustom' || this.native.get(message.messageIdentifier) !== 'none'
  }

  /** A message of the service as the app knows its kind. */
  present(message: ImMessage): ImMessage {
    if (message.messageType !== 'nativeCustom' || this.native.has(message.messageIdentifier)) return message
    const { messageIdentifier: objectName, fields, messageType: _, ...common } = message
    const raw = { ...common, objectName, rawData: JSON.stringify(fields ?? {}) }
    return this.#codecs.get(objectName)?.decodeFromMap(raw) ?? { ...raw, messageType: 'unknown' }
  }

  /** What travels of a message: its content. The rest is this device's own, or the service's to say. */
  encode(message: ImMessage): Readonly<Record<string, unknown>> {
    const codec = message.messageType === 'userCustom' && this.#codecs.get(message.objectName)
    if (codec) return codec.toJson(message as ImUserCustomMessage)
    return Object.fromEntries(Object.entries(message).filter(([name]) => !(name in around)))
  }
}
