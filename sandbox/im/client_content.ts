import { isLongerThan } from '../../src/lib_base/util/characters'
import { isDrawable } from '../core/picture_size'
import type { Content } from './message'

type Fields = Readonly<Record<string, unknown>>

const isText = (value: unknown): value is string => typeof value === 'string'
const TEXT_LENGTH = 500
/** The longest message as JSON. Has room for 500 emoji that take 19 places each, such as a family. */
const CONTENT_LIMIT = 10_000
const THUMBNAIL_LIMIT = 100_000
/** As Base64, with or without the beginning of a data address. */
const isThumbnail = (value: unknown) =>
  value === undefined ||
  (isText(value) &&
    value.length <= THUMBNAIL_LIMIT &&
    isDrawable(Buffer.from(value.slice(value.indexOf(',') + 1), 'base64')))
const isFile = (value: unknown) => isText(value) && value.startsWith('/media/im/')

/** What people may send each other: which fields travel, and when the message is sound. */
const kinds: Readonly<Record<string, { fields: readonly string[]; isSound: (fields: Fields) => boolean }>> = {
  text: {
    fields: ['text'],
    isSound: ({ text }) => isText(text) && text.trim() !== '' && !isLongerThan(text, TEXT_LENGTH),
  },
  image: {
    fields: ['remote', 'thumbnailBase64', 'thumbnailWidth', 'thumbnailHeight'],
    isSound: ({ remote, thumbnailBase64 }) => isFile(remote) && isThumbnail(thumbnailBase64),
  },
  gif: { fields: ['remote', 'width', 'height'], isSound: ({ remote }) => isFile(remote) },
  voice: {
    fields: ['remote', 'duration'],
    isSound: ({ remote, duration }) => isFile(remote) && Number(duration) > 0,
  },
  nativeCustom: { fields: ['messageIdentifier', 'fields'], isSound: isOwnCustom },
}

/** Gifts, commands, room events and notices come from the back end alone, but for an invitation into a room. */
function isOwnCustom({ messageIdentifier, fields }: Fields): boolean {
  if (messageIdentifier === 'KQ:CallSummary' || messageIdentifier === 'VT:CallSignal') return true
  return (
    messageIdentifier === 'KQ:SysNotify' && (fields as Fields | undefined)?.bizType === 'LIVE_ROOM_INVITE'
  )
}

/** A client's message without what only the service may say; undefined for one that clients may not send. */
export function readClientContent(message: Fields): Content | undefined {
  const messageType = String(message.messageType)
  const kind = Object.hasOwn(kinds, messageType) ? kinds[messageType] : undefined
  if (!kind?.isSound(message)) return undefined
  const fields = [...kind.fields, 'extra'].map((name) => [name, message[name]])
  const content = Object.fromEntries(fields.filter(([, value]) => value !== undefined))
  if (JSON.stringify({ ...content, thumbnailBase64: undefined }).length > CONTENT_LIMIT) return undefined
  return { messageType, ...content }
}
