import { randomUuid } from '../../../lib_base/util/digest'
import { committed, openDatabase, resultOf } from '../../indexed_db/database'
import type { ImConversation, ImConversationId } from '../im_conversation'
import type { ImMessage } from '../im_message'
import { addMessage, between, newestIn, noteMessages, unsentIn, wasReceived } from './im_arrivals'
import { applyMarks, catchUp, startOver } from './im_new_start'
import {
  bareRow,
  type ConversationRow,
  isBare,
  type MessageRow,
  markOf,
  newConversation,
  placeOf,
  removalAt,
  toConversation,
  toMessage,
} from './im_rows'
import type { ImDelivery, ImMark, ImNewStart, ImServedMessage, ImSyncState } from './im_transport'
import { ImUnstoredMarks } from './im_unstored_marks'

type StoreName = 'messages' | 'conversations' | 'marks' | 'state'
type IsKept = (message: ImMessage) => boolean

const notSynced: ImSyncState = { store: '', seq: 0, completeFrom: Number.POSITIVE_INFINITY }

const syncIn = async (state: IDBObjectStore): Promise<ImSyncState> =>
  (await resultOf<ImSyncState | undefined>(state.get('sync'))) ?? notSynced

/** One user's history, conversations and drafts on this device. Each operation is one transaction. */
export class ImStore {
  readonly unstoredMarks = new ImUnstoredMarks()
  /** The list as it was when somebody began to read it by pages: thousands, read for each of them, take long. */
  #listed: readonly ImConversation[] | undefined

  private constructor(
    private readonly database: IDBDatabase,
    /** Tells this device's messages from those of the user's others. */
    readonly deviceId: string,
  ) {}

  static async open(name: string): Promise<ImStore> {
    const database = await openDatabase(name, 1, (created) => {
      const messages = created.createObjectStore('messages', { keyPath: 'messageId', autoIncrement: true })
      messages.createIndex('place', ['place', 'sentTime'])
      messages.createIndex('uid', 'messageUId', { unique: true })
      messages.createIndex('unsent', 'unsent')
      created.createObjectStore('conversations', { keyPath: 'place' })
      created.createObjectStore('marks', { autoIncrement: true })
      created.createObjectStore('state')
    })
    const state = database.transaction('state', 'readwrite').objectStore('state')
    const deviceId = (await resultOf<string | undefined>(state.get('device'))) ?? randomUuid()
    state.put(deviceId, 'device')
    return new ImStore(database, deviceId)
  }

  close(): void {
    this.database.close()
  }

  async #run<T>(
    mode: IDBTransactionMode,
    names: readonly StoreName[],
    work: (...stores: IDBObjectStore[]) => Promise<T>,
  ): Promise<T> {
    const transaction = this.database.transaction([...names], mode)
    const stores = names.map((name) => transaction.objectStore(name))
    try {
      const [result] = await Promise.all([work(...stores), committed(transaction)])
      return result
    } catch (error) {
      if (mode === 'readwrite') await this.noteLack().catch(() => {})
      throw error
    }
  }

  /**
   * Something found no room here. Until the next connection has brought the service's whole list, the service is asked for
   * what a chat shows. This only deletes, which a full device does, too.
   */
  async noteLack(): Promise<void> {
    this.database.transaction('state', 'readwrite').objectStore('state').delete('sync')
  }

  // How far it has followed the service

  syncState(): Promise<ImSyncState> {
    return this.#run('readonly', ['state'], syncIn)
  }

  /** Takes in the list of conversations that the service greets this device with. */
  takeIn({ goesOn, sync, conversations }: ImNewStart): Promise<void> {
    const names = ['messages', 'conversations', 'marks', 'state'] as const
    // All are taken in at once, so none may be there twice.
    const each = new Map(conversations.map((conversation) => [placeOf(conversation), conversation]))
    return this.#run('readwrite', names, async (messages, rows, marks, state) => {
      await (goesOn ? catchUp : startOver)(messages, rows, [...each.values()], this.deviceId)
      await applyMarks(rows, await resultOf<ImMark[]>(marks.getAll()))
      state.put(sync, 'sync')
    })
  }

  // Messages

  /**
   * Takes deliveries in and gives back those that are new, with their numbers on this device. `isKept` says which
   * messages are stored; the others are only passed on.
   */
  receive(deliveries: readonly ImDelivery[], isKept: IsKept): Promise<readonly ImDelivery[]> {
    return this.#run('readwrite', ['messages', 'conversations', 'state'], async (messages, rows, state) => {
      const sync = await syncIn(state)
      let { seq: last } = sync
      const fresh = deliveries.filter(({ seq }) => {
        // What still waited here when a new connection came has come once more.
        if (seq !== undefined && seq <= last) return false
        last = seq ?? last
        return true
      })
      const taken = await Promise.all(
        fresh.map(async (delivery) => {
          const { seq, message } = delivery
          if (seq === undefined || !isKept(message)) return [delivery]
          // A service that has lost count delivers again what was here before.
          if (await wasReceived(messages, message)) return []
          return [{ ...delivery, message: await addMessage(messages, this.deviceId, message) }]
        }),
      ).then((each) => each.flat())
      const stored = taken.map(({ message }) => message).filter((message) => message.messageId !== undefined)
      await noteMessages(rows, stored)
      state.put({ ...sync, seq: last }, 'sync')
      return taken
    })
  }

  /** Stores a message that is to be sent, or sent again, and gives it its number. */
  saveUnsent(message: ImMessage): Promise<{ readonly message: ImMessage; readonly isAgain: boolean }> {
    return this.#run('readwrite', ['messages', 'conversations'], async (messages, rows) => {
      const { messageId, localExtra } = message
      const known = messageId
        ? await resultOf<MessageRow | undefined>(messages.get(messageId))
        : localExtra && (await unsentIn(messages)).find((row) => row.localExtra === localExtra)
      const own = { ...message, ...(known && { messageId: known.messageId, localExtra: known.localExtra }) }
      const row = { ...own, place: placeOf(message), unsent: 1 }
      const saved = { ...own, messageId: Number(await resultOf(messages.put(row))) }
      await noteMessages(rows, [saved])
      return { message: saved, isAgain: Boolean(known) }
    })
  }

  /** Replaces a stored message with what has become of it. */
  update(message: ImMessage): Promise<void> {
    return this.#run('readwrite', ['messages', 'conversations'], async (messages, rows) => {
      const { messageUId } = message
      const place = placeOf(message)
      if (messageUId) {
        // The history may have brought the same message already.
        const known = await resultOf(messages.index('uid').getKey(messageUId))
        if (known !== undefined && known !== message.messageId) messages.delete(known)
      }
      messages.put({ ...message, place, ...(messageUId ? {} : { unsent: 1 }) })
      const row = await resultOf<ConversationRow | undefined>(rows.get(place))
      const newest = await newestIn(messages, place)
      // The service's time may set it before or after what came while it was on its way.
      const concerned = [row?.lastMessage?.messageId, newest?.messageId]
      if (row?.lastMessage && newest && concerned.includes(message.messageId)) {
        rows.put({ ...row, lastMessage: newest, operationTime: newest.sentTime })
      }
    })
  }

  /** Whatever was on its way when the app was closed has failed. Gives all that the service doesn't have. */
  async failUnsent(): Promise<readonly ImMessage[]> {
    const unsent = await this.#run('readonly', ['messages'], unsentIn)
    const broken = unsent.filter(({ sentStatus }) => sentStatus === 'sending')
    // On a full device they stay as they are until the next start.
    await Promise.allSettled(broken.map((row) => this.update({ ...toMessage(row), sentStatus: 'failed' })))
    return unsent
  }

  /** The messages before a time (0 for the newest), the newest first. Reads no more than it gives. */
  page(id: ImConversationId, before: number, count: number): Promise<readonly ImMessage[]> {
    return this.#run('readonly', ['messages'], (messages) => {
      const range = between(placeOf(id), Number.NEGATIVE_INFINITY, before || Number.POSITIVE_INFINITY)
      const cursor = messages.index('place').openCursor(range, 'prev')
      const page: ImMessage[] = []
      return new Promise((done) => {
        cursor.onsuccess = () => {
          if (cursor.result) page.push(toMessage(cursor.result.value))
          if (cursor.result && page.length < count) cursor.result.continue()
          else done(page)
        }
      })
    })
  }

  /** Since when every message of a conversation is on this device. */
  completeFrom(id: ImConversationId): Promise<number> {
    return this.#run('readonly', ['conversations', 'state'], async (rows, state) => {
      const row = await resultOf<ConversationRow | undefined>(rows.get(placeOf(id)))
      const { completeFrom } = await syncIn(state)
      return completeFrom === notSynced.completeFrom ? completeFrom : (row?.completeFrom ?? completeFrom)
    })
  }

  /** Takes in a part of the service's history that reaches back to the given time. */
  addHistory(id: ImConversationId, history: readonly ImServedMessage[], completeFrom: number): Promise<void> {
    return this.#run('readwrite', ['messages', 'conversations'], async (messages, rows) => {
      await Promise.all(history.map((message) => addMessage(messages, this.deviceId, message)))
      const place = placeOf(id)
      const row = await resultOf<ConversationRow | undefined>(rows.get(place))
      if (!row) return
      // It may turn out that a message to which no answer came was sent, and is the last one.
      const lastMessage = row.lastMessage && (await newestIn(messages, place))
      rows.put({ ...row, completeFrom, lastMessage })
    })
  }

  // Conversations

  conversations(): Promise<ImConversation[]> {
    return this.#run('readonly', ['conversations'], async (rows) =>
      (await resultOf<ConversationRow[]>(rows.getAll()))
        .map((row) => this.unstoredMarks.applyTo(row))
        .filter((row) => !isBare(row))
        .map(toConversation),
    )
  }

  /** For who reads the list by pages. The first one reads it anew: other windows write here, too. */
  async listed(isFirstPage: boolean): Promise<readonly ImConversation[]> {
    if (isFirstPage || !this.#listed) this.#listed = await this.conversations()
    return this.#listed
  }

  async conversation(id: ImConversationId): Promise<ImConversation | undefined> {
    return this.#run('readonly', ['conversations'], (rows) => resultOf(rows.get(placeOf(id))))
  }

  /**
   * Changes a conversation of the list. It is there only while it has something to show. `news` is what the service has yet
   * to hear of the change.
   */
  changeConversation(
    id: ImConversationId,
    changes: Partial<ImConversation>,
    now: number,
    news?: ImMark['marks'],
  ): Promise<void> {
    return this.#run('readwrite', ['conversations', 'marks'], async (rows, marks) => {
      const known = await resultOf<ConversationRow | undefined>(rows.get(placeOf(id)))
      const row = { operationTime: now, ...(known ?? newConversation(id)), ...changes }
      rows.put(isBare(row) ? bareRow(row) : row)
      if (news) marks.add(markOf(id, news))
    })
  }

  /** What came after the time stays unread. A phone's clock may be ahead: only what is here counts as read. */
  clearUnread(id: ImConversationId, timestamp: number, isKept: IsKept): Promise<void> {
    return this.#run('readwrite', ['messages', 'conversations'], async (messages, rows) => {
      const known = await resultOf<ConversationRow | undefined>(rows.get(placeOf(id)))
      const row = known ?? newConversation(id)
      const { readTime = 0 } = row
      const later = between(row.place, readTime, Number.POSITIVE_INFINITY)
      const heard = (await resultOf<MessageRow[]>(messages.index('place').getAll(later))).filter(
        (message) => message.direction === 'receive' && isKept(message),
      )
      const read = heard.filter(({ sentTime = 0 }) => sentTime <= timestamp)
      rows.put({
        ...row,
        readTime: read.at(-1)?.sentTime ?? readTime,
        unreadCount: heard.length - read.length,
      })
    })
  }

  /** Its messages stay, and the next one brings it back. */
  async removeConversation(id: ImConversationId, now: number): Promise<void> {
    const names = ['messages', 'conversations', 'marks'] as const
    const place = placeOf(id)
    try {
      await this.#run('readwrite', names, async (messages, rows, marks) => {
        const row = await resultOf<ConversationRow | undefined>(rows.get(place))
        if (row) rows.put(bareRow(row))
        const time = (await newestIn(messages, place))?.sentTime ?? now
        marks.add(markOf(id, removalAt(time)))
      })
    } catch (error) {
      // A full device has no room even for what is left of it, but deletes. Else it would be back at the next start.
      await this.#run('readwrite', ['conversations'], async (rows) => void rows.delete(place))
      throw error
    }
  }

  // What the service has yet to hear

  addMark(id: ImConversationId, news: ImMark['marks']): Promise<void> {
    return this.#run('readwrite', ['marks'], async (marks) => void marks.add(markOf(id, news)))
  }

  marks(): Promise<readonly (readonly [key: IDBValidKey, mark: ImMark])[]> {
    return this.#run('readonly', ['marks'], async (marks) => {
      const [keys, values] = await Promise.all([
        resultOf(marks.getAllKeys()),
        resultOf<ImMark[]>(marks.getAll()),
      ])
      return keys.flatMap((key, at) => (values[at] ? [[key, values[at]] as const] : []))
    })
  }

  deleteMarks(keys: readonly IDBValidKey[]): Promise<void> {
    return this.#run('readwrite', ['marks'], async (marks) => {
      for (const key of keys) marks.delete(key)
    })
  }
}
