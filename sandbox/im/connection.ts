import type { IncomingMessage } from 'node:http'
import type { WebSocket } from 'ws'
import { Accounts } from '../accounts/accounts'
import { withOrigin } from '../core/own_files'
import type { Sandbox, SocketListener } from '../core/sandbox'
import type { World } from '../core/world'
import { readClientContent } from './client_content'
import type { Marks } from './conversations'
import { type Device, ImService } from './im_service'
import { SYSTEM } from './message'

type Frame = Readonly<Record<string, unknown>>
type Answer = { readonly code: number } & Frame

const REPLAY_SIZE = 200
const closeCodes = { kicked: 4001, replaced: 4002 }
const text = (value: unknown) => (typeof value === 'string' ? value : '')
const number = (value: unknown) => (typeof value === 'number' ? value : 0)

/** One socket of one app. The first frame says whose it is. */
export class Connection implements Device, SocketListener {
  readonly #world: World
  readonly #im: ImService
  readonly #accounts: Accounts
  readonly #origin: string
  deviceId = ''
  #userId = ''
  /** Until the device has said how far it is, everything waits in its mailbox. */
  #isSynced = false

  constructor(
    sandbox: Sandbox,
    private readonly socket: WebSocket,
    request: IncomingMessage,
  ) {
    this.#world = sandbox.world
    this.#im = sandbox.service(ImService)
    this.#accounts = sandbox.service(Accounts)
    this.#origin = `http://${request.headers.host}`
  }

  closed(): void {
    this.#im.detach(this.#userId, this)
  }

  push(frame: object): void {
    if (this.#isSynced) this.#send(frame)
  }

  end(reason: 'kicked' | 'replaced'): void {
    this.#world.afterCommit(() => this.socket.close(closeCodes[reason], reason))
  }

  #send(frame: object): void {
    this.#world.afterCommit(() => this.socket.send(withOrigin(JSON.stringify(frame), this.#origin)))
  }

  receive(frame: Frame): void {
    const answer = this.#answer(frame)
    if (answer) this.#send({ id: frame.id, ...answer })
    // What waits comes after the answer, in the order in which it was sent.
    if (frame.op === 'sync' && answer?.code === 0) this.#replay()
  }

  /**
   * Answers: a phone would send the frame again if the socket closed. One that isn't synced connects anew.
   */
  failed({ id }: Frame): void {
    if (this.#isSynced) this.#send({ id, code: 500 })
    else this.socket.terminate()
  }

  #answer(frame: Frame): Answer | undefined {
    if (frame.op === 'connect') return this.#connect(text(frame.token))
    if (this.#userId === '') return { code: 401 }
    const roomId = text(frame.roomId)
    const peer = text(frame.targetId)
    const isPeer = peer === SYSTEM || this.#accounts.find(peer) !== undefined
    const { rooms, conversations, mailboxes } = this.#im
    switch (frame.op) {
      case 'ping':
        return { code: 0 }
      case 'sync':
        return this.#sync(text(frame.store), number(frame.seq))
      case 'ack':
        mailboxes.acknowledge(this.#userId, number(frame.seq))
        return undefined
      case 'send': {
        const content = readClientContent((frame.message ?? {}) as Frame)
        return this.#im.sendFromClient(this.#userId, peer, text(frame.key), content)
      }
      case 'history': {
        if (!isPeer) return { code: 404 }
        const count = Math.min(100, number(frame.count))
        const messages = conversations.history(this.#userId, peer, number(frame.before), count)
        return { code: 0, messages: messages.map((message) => this.#im.view(this.#userId, message)) }
      }
      case 'mark':
        if (!isPeer) return { code: 404 }
        conversations.mark(this.#userId, peer, readMarks((frame.marks ?? {}) as Frame, this.#im.time))
        return { code: 0 }
      case 'join':
        if (!rooms.isOpenTo(roomId, this.#userId)) return { code: 404 }
        rooms.join(roomId, this.#userId)
        return { code: 0 }
      case 'leave':
        rooms.leave(roomId, this.#userId)
        return { code: 0 }
      case 'entries':
        if (!rooms.members(roomId).has(this.#userId)) return { code: 403 }
        return { code: 0, entries: rooms.entries(roomId) }
      default:
        return { code: 400 }
    }
  }

  #connect(token: string): Answer {
    if (this.#userId !== '') return { code: 34001 }
    const session = this.#accounts.findByImToken(token)
    if (!session) return { code: 31004 }
    this.#userId = session.userId
    this.deviceId = session.deviceId
    this.#im.attach(session.userId, this)
    return { code: 0, userId: session.userId }
  }

  #sync(store: string, seq: number): Answer {
    const { mailboxes, conversations } = this.#im
    if (mailboxes.continues(this.#userId, store)) {
      mailboxes.acknowledge(this.#userId, seq)
      return { code: 0 }
    }
    const undelivered = new Set(mailboxes.waiting(this.#userId).map(({ message }) => message.uid))
    const list = conversations.list(this.#userId, undelivered).map((conversation) => ({
      ...conversation,
      lastMessage: this.#im.view(this.#userId, conversation.lastMessage),
    }))
    return { code: 0, store: mailboxes.beginStore(this.#userId), time: this.#im.time, conversations: list }
  }

  #replay(): void {
    this.#isSynced = true
    const waiting = this.#im.mailboxes.waiting(this.#userId)
    for (let at = 0; at < waiting.length; at += REPLAY_SIZE) {
      this.#send(this.#im.deliveries(this.#userId, waiting.slice(at, at + REPLAY_SIZE), true))
    }
  }
}

/** Only the marks that were sent change. A phone's clock may be ahead, but nobody reads the future. */
function readMarks({ readTime, removedTime, top, muted }: Frame, now: number): Partial<Marks> {
  return {
    ...(typeof readTime === 'number' && { readTime: Math.min(readTime, now) }),
    ...(typeof removedTime === 'number' && { removedTime: Math.min(removedTime, now) }),
    ...(typeof top === 'boolean' && { top }),
    ...(typeof muted === 'boolean' && { muted }),
  }
}
