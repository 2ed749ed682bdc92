import type { ConversationType } from '@rongcloud/imlib-next'
import { type Content, type Message, SYSTEM } from '../../../sandbox/im/message'

type Fields = Readonly<Record<string, unknown>>

/** A message as RongCloud's service hands it to its kits. */
export interface RongcloudMessage {
  readonly uid: string
  readonly from: string
  readonly to: string
  readonly time: number
  /** One of the kit's `ConversationType`. */
  readonly place: ConversationType
  /** What the service calls the kind, such as `RC:TxtMsg`. */
  readonly type: string
  readonly content: Fields
}

export const places = { private: 1, chatroom: 4, system: 6 } satisfies Record<string, ConversationType>

/** The kinds that both know, and where the sandbox looks for what it checks. */
const kinds: readonly (readonly [messageType: string, type: string, Readonly<Record<string, string>>])[] = [
  ['text', 'RC:TxtMsg', { text: 'content' }],
  ['image', 'RC:ImgMsg', { remote: 'imageUri', thumbnailBase64: 'content' }],
  ['gif', 'RC:GIFMsg', { remote: 'remoteUrl' }],
  ['voice', 'RC:HQVCMsg', { remote: 'remoteUrl', duration: 'duration' }],
]

/** The service carries any content as it is. The sandbox does so with `extra` alone, and with the app's own kinds. */
export function toSandbox(type: string, content: Fields): Content {
  const kind = kinds.find(([, name]) => name === type)
  if (!kind) return { messageType: 'nativeCustom', messageIdentifier: type, fields: content }
  const [messageType, , names] = kind
  const fields = Object.entries(names).map(([ours, theirs]) => [ours, content[theirs]])
  return { messageType, ...Object.fromEntries(fields), extra: JSON.stringify({ content }) }
}

export function toRongcloud(message: Message): RongcloudMessage {
  const { uid, from, to, time, content } = message
  const place = from === SYSTEM || to === SYSTEM ? places.system : places.private
  const around = { uid, from, to, time, place }
  const kind = kinds.find(([messageType]) => messageType === content.messageType)
  if (!kind) return { ...around, type: String(content.messageIdentifier), content: content.fields as Fields }
  return { ...around, type: kind[1], content: carried(content) ?? renamed(content, kind[2]) }
}

/** What a kit has sent. The back end's own messages carry something else in `extra`. */
function carried({ extra }: Content): Fields | undefined {
  return typeof extra === 'string' ? JSON.parse(extra).content : undefined
}

function renamed(content: Content, names: Readonly<Record<string, string>>): Fields {
  const fields = Object.entries(names).map(([ours, theirs]) => [theirs, content[ours]])
  return { ...Object.fromEntries(fields), extra: content.extra }
}
