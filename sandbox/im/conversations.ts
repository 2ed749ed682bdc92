import type { Sandbox } from '../core/sandbox'
import type { Slice } from '../core/world'
import { isKept, type Message, peerOf, typeOf } from './message'

/** What a user did with a conversation. */
export interface Marks {
  /** Everything up to here is read. */
  readTime: number
  /** Everything up to here is gone from the list, though not from the history. */
  removedTime: number
  top: boolean
  muted: boolean
}

interface Stored {
  /** By the two users' ids. */
  readonly messages: Record<string, Message[]>
  /** By user, then by the other one. */
  readonly marks: Record<string, Record<string, Marks>>
}

const pairOf = (a: string, b: string) => [a, b].sort().join(' ')

/** Everything that people wrote each other, and how far each has read. */
export class Conversations {
  readonly #slice: Slice<Stored>

  constructor(sandbox: Sandbox) {
    this.#slice = sandbox.world.slice('im_conversations', (): Stored => ({ messages: {}, marks: {} }))
  }

  add(message: Message): void {
    if (!isKept(message)) return
    const { messages } = this.#slice.data
    const pair = pairOf(message.from, message.to)
    messages[pair] ??= []
    messages[pair].push(message)
    this.#slice.save()
  }

  /** The messages before a time (0 for the newest), the newest first. */
  history(userId: string, peer: string, before: number, count: number): readonly Message[] {
    const messages = this.#slice.data.messages[pairOf(userId, peer)] ?? []
    const end = before > 0 ? messages.findLastIndex((message) => message.time < before) + 1 : messages.length
    return messages.slice(Math.max(0, end - count), end).reverse()
  }

  mark(userId: string, peer: string, changes: Partial<Marks>): void {
    const { marks } = this.#slice.data
    marks[userId] ??= {}
    marks[userId][peer] = { ...this.#marks(userId, peer), ...changes }
    this.#slice.save()
  }

  #marks(userId: string, peer: string): Marks {
    const marks = this.#slice.data.marks[userId]?.[peer]
    return marks ?? { readTime: 0, removedTime: 0, top: false, muted: false }
  }

  /** A user's list of conversations, as it was before the messages that are still to be delivered. */
  list(userId: string, undelivered: ReadonlySet<string>) {
    return Object.entries(this.#slice.data.messages).flatMap(([pair, all]) => {
      if (!pair.split(' ').includes(userId)) return []
      const messages = all.filter((message) => !undelivered.has(message.uid))
      const last = messages.at(-1)
      if (!last) return []
      const peer = peerOf(last, userId)
      const { readTime, removedTime, top, muted } = this.#marks(userId, peer)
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
