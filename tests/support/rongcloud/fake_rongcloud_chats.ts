/*
 * Pulls a user's messages, keeps how far that has got, and counts what is unread, in storage under
 * the user's id. A ring or the puller's timer leads to #pull, which asks for what came after two
 * times, one for messages received and one for the user's own. It saves the new times, counts, and
 * only then tells the listener. On a new connection onConnected has to load the stored progress
 * before anything else is saved, because #save writes the whole of it.
 */
import type { Clock } from '../../../src/platform/clock/clock'
import type { Answer, FakeRongcloudConnection } from './fake_rongcloud_connection'
import { FakeRongcloudPuller } from './fake_rongcloud_puller'
import type { RongcloudMessage } from './rongcloud_content'

export type PhoneStorage = Pick<Storage, 'getItem' | 'setItem'>

/** What a phone itself knows of a chat. */
interface Chat {
  readonly unread: number
  /** Everything up to then has been counted, or read. */
  readonly countedTo: number
  readonly isTop: boolean
  readonly isMuted: boolean
}

/** How far a phone has got with a user's messages, for all its pages. */
interface Progress {
  readonly inboxTime: number
  readonly outboxTime: number
  /** When what it has sent itself was sent. */
  readonly sent: Readonly<Record<string, number>>
  readonly chats: Readonly<Record<string, Chat>>
}

/**
 * Spread beneath what is stored, so fields missing there get these values. Changes always build
 * new objects, so this one can be shared.
 */
const none: Progress = { inboxTime: 0, outboxTime: 0, sent: {}, chats: {} }
const newChat: Chat = { unread: 0, countedTo: 0, isTop: false, isMuted: false }
const readNote = 'RC:SRSMsg'

export interface FakeRongcloudChatsListener {
  onMessages(messages: readonly RongcloudMessage[]): void
  /** All that waited for this phone is here. */
  onCaughtUp(): void
}

/** Messages between people, in RongCloud's kit: it pulls them, and counts by itself what is unread. */
export class FakeRongcloudChats {
  #progress = none
  #isCaughtUp = false
  readonly #puller: FakeRongcloudPuller

  constructor(
    private readonly connection: FakeRongcloudConnection,
    private readonly storage: PhoneStorage,
    /** Whether the kind is stored and counted. */
    private readonly isKept: (type: string) => boolean,
    clock: Clock,
    private readonly listener: FakeRongcloudChatsListener,
  ) {
    // The puller's own time is not used here; #pull goes by the two times in the progress.
    this.#puller = new FakeRongcloudPuller(clock, () => this.#pull())
  }

  get #key(): string {
    return `rongcloud ${this.connection.userId}`
  }

  #save(changes: Partial<Progress>): void {
    this.#progress = { ...this.#progress, ...changes }
    this.storage.setItem(this.#key, JSON.stringify(this.#progress))
  }

  chat(targetId: string): Chat {
    return this.#progress.chats[targetId] ?? newChat
  }

  change(targetId: string, changes: Partial<Chat>): void {
    this.#save({
      chats: { ...this.#progress.chats, [targetId]: { ...this.chat(targetId), ...changes } },
    })
  }

  onConnected(isBack: boolean): void {
    // Reset after a mere interruption too, so onCaughtUp is told once more for each connection.
    this.#isCaughtUp = false
    // After an interruption the progress in memory goes on. Without begin, rings only count until
    // the pull that start sets off has succeeded.
    if (!isBack) {
      this.#progress = { ...none, ...JSON.parse(this.storage.getItem(this.#key) ?? '{}') }
      this.#puller.begin()
    }
    void this.#fetchSettings()
    this.#puller.start()
  }

  onLost(): void {
    this.#puller.reset()
  }

  ring(time: number): void {
    this.#puller.ring(time)
  }

  noteSent({ messageUId, sentTime }: Answer): void {
    this.#save({ sent: { ...this.#progress.sent, [messageUId]: sentTime } })
  }

  async #fetchSettings(): Promise<void> {
    const { list = [] } = await this.connection.ask('settings')
    // If the request fails the list is empty, and the stored settings stay.
    for (const { targetId, isTop, isMuted } of list) this.change(targetId, { isTop, isMuted })
  }

  async #pull() {
    const { userId } = this.connection
    const { inboxTime, outboxTime } = this.#progress
    const { code, list = [], time, hasMore } = await this.connection.ask('pull', { inboxTime, outboxTime })
    // Nothing has been saved yet, so the next pull asks from the same times again.
    if (code !== 0) return undefined
    const pulled: readonly RongcloudMessage[] = list
    if (pulled.length > 0) void this.connection.ask('have', { uids: pulled.map(({ uid }) => uid) })
    const sentTo = pulled.findLast(({ from }) => from === userId)?.time ?? outboxTime
    // Read only now, because noteSent may have added to it during the wait.
    const { sent } = this.#progress
    const news = pulled.filter(({ uid, from }) => from !== userId || !(uid in sent))
    // With a sent at 100 and b at 200, a pull that brings a gives sentTo 100: a is no news and is
    // dropped, b stays until it has come as well. So the record doesn't grow without end.
    const stillToCome = Object.entries(sent).filter(([, sentTime]) => sentTime > sentTo)
    this.#save({ inboxTime: time, outboxTime: sentTo, sent: Object.fromEntries(stillToCome) })
    // Counted before the listener is told, so an app that then asks for its chats sees the new
    // numbers.
    for (const message of news) this.#count(message)
    const messages = news.filter(({ type }) => type !== readNote)
    if (messages.length > 0) this.listener.onMessages(messages)
    if (!hasMore && !this.#isCaughtUp) {
      this.#isCaughtUp = true
      this.listener.onCaughtUp()
    }
    // The later of the two, or a ring for the user's own message would look late: with time 500
    // and sentTo 700, a ring of 700 is settled.
    return { time: Math.max(time, sentTo), hasMore }
  }

  #count(message: RongcloudMessage): void {
    const isOwn = message.from === this.connection.userId
    const targetId = isOwn ? message.to : message.from
    // From unread 2 and countedTo 100, a kept message of 150 from the other side gives 3 and 150,
    // an own one of 160 gives 3 and 160, and a read note of 170 gives 0 and 170. Coming again,
    // they change nothing.
    const { unread, countedTo } = this.chat(targetId)
    if (message.time <= countedTo) return
    // Another phone of the user tells what was read there.
    if (message.type === readNote) this.change(targetId, { unread: 0, countedTo: message.time })
    else if (this.isKept(message.type))
      this.change(targetId, { unread: isOwn ? unread : unread + 1, countedTo: message.time })
  }
}
