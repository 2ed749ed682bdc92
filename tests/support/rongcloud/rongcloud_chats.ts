import { randomUUID } from 'node:crypto'
import type { Sandbox } from '../../../sandbox/core/sandbox'
import { readClientContent } from '../../../sandbox/im/client_content'
import { ImService } from '../../../sandbox/im/im_service'
import { type Message, SYSTEM } from '../../../sandbox/im/message'
import { places, type RongcloudMessage, toRongcloud, toSandbox } from './rongcloud_content'

/** What a kit asks, as it came over the socket. */
// biome-ignore lint/suspicious/noExplicitAny: only the fake kit speaks to this service
export type RongcloudRequest = Readonly<Record<string, any>>

/** A word that the service replaces, as it does with what is forbidden. */
export const badWord = '坏'
const pullSize = 100

/** Tells a user's phones that there is something to pull, but for the one that it comes from. */
export type Ring = (userId: string, frame: object, except?: object) => void

/** Messages between people, as RongCloud's service carries them. */
export class RongcloudChats {
  readonly #im: ImService
  /** What was sent to each user, signals as well, however old they are. */
  readonly #waiting = new Map<string, readonly RongcloudMessage[]>()
  /** The phone that is sending. */
  #sender: object | undefined

  constructor(
    private readonly sandbox: Sandbox,
    /** Each of a user's phones gets everything. Else what one has, the others don't get any more. */
    private readonly syncs: boolean,
    private readonly ring: Ring,
  ) {
    this.#im = sandbox.service(ImService)
    const { mailboxes, written } = this.#im
    const put = mailboxes.put.bind(mailboxes)
    mailboxes.put = (userId, message) => {
      this.#put(userId, toRongcloud(message))
      return put(userId, message)
    }
    // The sandbox tells a sender only of what the back end has sent for them.
    written.listen((message) => {
      if (syncs && message.key) this.#put(message.from, toRongcloud(message), this.#sender)
    })
  }

  #put(userId: string, message: RongcloudMessage, except?: object): void {
    this.sandbox.world.afterCommit(() => {
      this.#waiting.set(userId, [...this.#waitingFor(userId), message])
      this.ring(userId, { push: 'message', time: message.time }, except)
    })
  }

  #waitingFor = (userId: string): readonly RongcloudMessage[] => this.#waiting.get(userId) ?? []

  answer(phone: object, userId: string, request: RongcloudRequest): object | undefined {
    const { op, targetId } = request
    const { conversations, time } = this.#im
    const mark = (marks: Parameters<typeof conversations.mark>[2]) => {
      conversations.mark(userId, targetId, marks)
      return {}
    }
    switch (op) {
      case 'pull':
        return this.#pull(userId, request)
      case 'have':
        return this.#forget(userId, request.uids)
      case 'send':
        return this.#send(phone, userId, request)
      case 'history': {
        const { before, count } = request
        const found = conversations.history(userId, targetId, before, count + 1)
        return { list: found.slice(0, count).map(toRongcloud).reverse(), hasMore: found.length > count }
      }
      case 'chats':
        return { list: this.#chats(userId, request) }
      case 'settings':
        return { list: this.#chats(userId, { startTime: 0, order: 0, count: Number.POSITIVE_INFINITY }) }
      case 'mark':
        return mark(request.marks)
      case 'remove':
        return mark({ removedTime: time })
      case 'read':
        mark({ readTime: Math.min(request.readTime, time) })
        // A message to oneself, which the user's other phones get.
        if (this.syncs) this.#put(userId, this.#readNote(userId, targetId), phone)
        return {}
    }
    return undefined
  }

  #pull(userId: string, { inboxTime, outboxTime }: RongcloudRequest): object {
    const isNew = ({ from, time }: RongcloudMessage) => time > (from === userId ? outboxTime : inboxTime)
    const all = this.#waitingFor(userId).filter(isNew)
    const list = all.slice(0, pullSize)
    const received = list.filter(({ from }) => from !== userId)
    return { list, hasMore: all.length > pullSize, time: received.at(-1)?.time ?? inboxTime }
  }

  #forget(userId: string, uids: readonly string[]): object {
    if (!this.syncs) {
      const waiting = this.#waitingFor(userId).filter(({ uid }) => !uids.includes(uid))
      this.#waiting.set(userId, waiting)
    }
    return {}
  }

  /** What comes twice is sent twice. Of a message in which a word was replaced the answer says nothing else. */
  #send(phone: object, userId: string, { targetId, type, content }: RongcloudRequest): object {
    const isReplaced = type === 'RC:TxtMsg' && String(content.content).includes(badWord)
    const passed = isReplaced ? { ...content, content: content.content.replaceAll(badWord, '*') } : content
    this.#sender = phone
    const sent = this.#im.sendFromClient(
      userId,
      targetId,
      randomUUID(),
      readClientContent(toSandbox(type, passed)),
    )
    this.#sender = undefined
    return isReplaced && sent.code === 0 ? { code: 21502 } : sent
  }

  /** The chats that have changed since a time, the first first; or those before it, the last first. */
  #chats(userId: string, { startTime, order, count }: RongcloudRequest): readonly object[] {
    const all = this.#im.conversations.list(userId, new Set())
    const some = all.filter(({ operationTime: time }) =>
      order === 1 ? time > startTime : startTime === 0 || time < startTime,
    )
    const [one, other] = order === 1 ? [1, -1] : [-1, 1]
    some.sort((a, b) => (a.operationTime > b.operationTime ? one : other))
    return some.slice(0, count).map(({ targetId, top, notificationLevel, lastMessage, operationTime }) => ({
      targetId,
      isTop: top,
      isMuted: notificationLevel === 'blocked',
      last: toRongcloud(lastMessage as Message),
      time: operationTime,
    }))
  }

  #readNote(userId: string, targetId: string): RongcloudMessage {
    const { time } = this.#im
    const place = targetId === SYSTEM ? places.system : places.private
    return { uid: randomUUID(), from: userId, to: targetId, time, place, type: 'RC:SRSMsg', content: {} }
  }
}
