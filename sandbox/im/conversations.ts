import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { isKept, type Message, peerOf, typeOf } from './message'

/** What a user did with a conversation. */
export interface Marks {
  /** Everything up to here is read. */
  readonly readTime: number
  /** Everything up to here is gone from the list, though not from the history. */
  readonly removedTime: number
  readonly top: boolean
  readonly muted: boolean
}

const pairOf = (a: string, b: string) => [a, b].sort().join(' ')

/** Everything that people wrote each other, and how far each has read. */
export class Conversations {
  readonly #messages: Table<Message>
  readonly #between
  readonly #messagesOf
  /** By the user and the other one. */
  readonly #marks: Table<Marks>

  constructor(sandbox: Sandbox) {
    this.#messages = sandbox.world.table('im_messages')
    this.#between = this.#messages.index(({ from, to }) => pairOf(from, to))
    this.#messagesOf = this.#messages.index(({ from, to }) => [from, to])
    this.#marks = sandbox.world.table('im_marks')
  }

  add(message: Message): void {
    if (isKept(message)) this.#messages.set(message.uid, message)
  }

  /** When the latest message was sent; 0 without one. */
  get lastTime(): number {
    return this.#messages.all().at(-1)?.time ?? 0
  }

  /** The messages before a time (0 for the newest), the newest first. */
  history(userId: string, peer: string, before: number, count: number): readonly Message[] {
    const messages = this.#between(pairOf(userId, peer))
    const end = before > 0 ? messages.findLastIndex((message) => message.time < before) + 1 : messages.length
    return messages.slice(Math.max(0, end - count), end).reverse()
  }

  /** Everything that others have written to a user, the oldest first. */
  received(userId: string): readonly Message[] {
    return this.#messagesOf(userId).filter(({ to }) => to === userId)
  }

  mark(userId: string, peer: string, changes: Partial<Marks>): void {
    this.#marks.set(`${userId} ${peer}`, { ...this.#marksOf(userId, peer), ...changes })
  }

  #marksOf(userId: string, peer: string): Marks {
    return this.#marks.get(`${userId} ${peer}`) ?? { readTime: 0, removedTime: 0, top: false, muted: false }
  }

  /** A user's list of conversations, as it was before the messages that are still to be delivered. */
  list(userId: string, undelivered: ReadonlySet<string>) {
    const peers = new Set(this.#messagesOf(userId).map((message) => peerOf(message, userId)))
    return [...peers].flatMap((peer) => {
      const messages = this.#between(pairOf(userId, peer)).filter(({ uid }) => !undelivered.has(uid))
      const last = messages.at(-1)
      if (!last) return []
      const { readTime, removedTime, top, muted } = this.#marksOf(userId, peer)
      if (last.time <= removedTime) return []
      const unreadCount = messages.filter((each) => each.from !== userId && each.time > readTime).length
      return [
        {
          conversationType: typeOf(peer),
          targetId: peer,
          unreadCount,
          top,
          notificationLevel: muted ? 'blocked' : 'none',
          lastMessage: last,
          operationTime: last.time,
        },
      ]
    })
  }
}
