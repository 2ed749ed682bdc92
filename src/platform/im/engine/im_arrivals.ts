import { resultOf } from '../../indexed_db/database'
import type { ImMessage } from '../im_message'
import {
  type ConversationRow,
  type MessageRow,
  newConversation,
  placeOf,
  toMessage,
  withMessage,
} from './im_rows'
import type { ImServedMessage } from './im_transport'

/**
 * The key of a message that this device sends. It stays when the message is sent again, also by someone who has lost its
 * number, so that the service sends it once.
 */
export const keyOf = (deviceId: string, { localExtra, messageId }: ImMessage): string =>
  `${deviceId}-${localExtra || messageId}`

export const unsentIn = (messages: IDBObjectStore): Promise<readonly MessageRow[]> =>
  resultOf(messages.index('unsent').getAll())

/** The messages of a place that were sent after the one time and before the other. */
export const between = (place: string, after: number, before: number) =>
  IDBKeyRange.bound([place, after], [place, before], true, true)

export async function newestIn(messages: IDBObjectStore, place: string): Promise<ImMessage | undefined> {
  const range = between(place, Number.NEGATIVE_INFINITY, Number.POSITIVE_INFINITY)
  const cursor = await resultOf(messages.index('place').openCursor(range, 'prev'))
  return cursor ? toMessage(cursor.value) : undefined
}

const findByUid = (
  messages: IDBObjectStore,
  { messageUId = '' }: ImMessage,
): Promise<MessageRow | undefined> => resultOf(messages.index('uid').get(messageUId))

/** It was delivered before. What only the history has brought has no time of arrival. */
export const wasReceived = async (messages: IDBObjectStore, message: ImMessage): Promise<boolean> =>
  (await findByUid(messages, message))?.receivedTime !== undefined

/** Stores a message of the service. One that is here already keeps its number and what only this device knows of it. */
export async function addMessage(
  messages: IDBObjectStore,
  deviceId: string,
  { key, ...message }: ImServedMessage,
): Promise<ImMessage> {
  const known = await findByUid(messages, message)
  // The answer to a message of our own may have been lost.
  const unsent = !known && key?.startsWith(deviceId) ? await unsentIn(messages) : []
  const own = known ?? unsent.find((row) => keyOf(deviceId, row) === key)
  const row = { ...(own && toMessage(own)), ...message, place: placeOf(message) }
  return toMessage({ ...row, messageId: Number(await resultOf(messages.put(row))) })
}

/** Brings the list up to date with messages that were sent or received. */
export async function noteMessages(rows: IDBObjectStore, messages: readonly ImMessage[]): Promise<void> {
  const changed = new Map<string, ConversationRow>()
  for (const message of messages) {
    const place = placeOf(message)
    const row = changed.get(place) ?? (await resultOf<ConversationRow | undefined>(rows.get(place)))
    changed.set(place, withMessage(row ?? newConversation(message), message))
  }
  for (const row of changed.values()) rows.put(row)
}
