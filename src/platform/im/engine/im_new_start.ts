import { resultOf } from '../../indexed_db/database'
import type { ImConversation } from '../im_conversation'
import { addMessage, keyOf, unsentIn } from './im_arrivals'
import { type ConversationRow, newConversation, placeOf, toRow, withMark, withMessage } from './im_rows'
import type { ImMark, ImServedMessage } from './im_transport'

/** Starts over from the service's list. What only this device knows stays: drafts and what wasn't sent. */
export async function startOver(
  messages: IDBObjectStore,
  rows: IDBObjectStore,
  conversations: readonly ImConversation[],
  deviceId: string,
): Promise<void> {
  const kept = await unsentIn(messages)
  messages.clear()
  for (const message of kept) messages.put(message)

  const old = await resultOf<ConversationRow[]>(rows.getAll())
  rows.clear()
  // All at once: one after another, thousands take many seconds.
  await Promise.all(
    conversations.map(async (conversation) => {
      const { lastMessage } = conversation
      const last = lastMessage && (await addMessage(messages, deviceId, lastMessage))
      rows.put(toRow({ ...conversation, lastMessage: last }))
    }),
  )
  const unsent = new Set((await unsentIn(messages)).map(({ messageId }) => messageId))
  for (const before of old) {
    const { place, draft, lastMessage, top, notificationLevel, operationTime } = before
    const own = unsent.has(lastMessage?.messageId) ? lastMessage : undefined
    if (!draft && !own) continue
    const known = await resultOf<ConversationRow | undefined>(rows.get(place))
    const row = { ...newConversation(before), top, notificationLevel, operationTime, ...known, draft }
    rows.put(own ? withMessage(row, own) : row)
  }
}

/**
 * Another device may have taken what came meanwhile. The list follows the service's, which tells what has changed, and
 * the history counts as complete only from now on.
 */
export async function catchUp(
  messages: IDBObjectStore,
  rows: IDBObjectStore,
  changed: readonly ImConversation[],
  deviceId: string,
): Promise<void> {
  for (const { completeFrom, ...row } of await resultOf<ConversationRow[]>(rows.getAll()))
    if (completeFrom !== undefined) rows.put(row)
  const unsent = new Set((await unsentIn(messages)).map((row) => keyOf(deviceId, row)))
  await Promise.all(
    changed.map(async (conversation) => {
      const last: ImServedMessage | undefined = conversation.lastMessage
      const known = await resultOf<ConversationRow | undefined>(rows.get(placeOf(conversation)))
      // Who sends a message again must still find it unsent, so that it arrives once.
      const isNews =
        last && !unsent.has(last.key ?? '') && (last.sentTime ?? 0) > (known?.lastMessage?.sentTime ?? 0)
      if (isNews) {
        const lastMessage = await addMessage(messages, deviceId, last)
        const { draft, readTime } = known ?? {}
        rows.put({ ...toRow({ ...conversation, draft, lastMessage }), readTime })
      } else if (known) {
        // Every message is here, and was counted here.
        const { top, notificationLevel } = conversation
        rows.put({ ...known, top, notificationLevel })
      }
    }),
  )
}

/** The list may be older than what the user did last. */
export async function applyMarks(rows: IDBObjectStore, marks: readonly ImMark[]): Promise<void> {
  for (const mark of marks) {
    const row = await resultOf<ConversationRow | undefined>(rows.get(placeOf(mark)))
    if (row) rows.put(withMark(row, mark))
  }
}
