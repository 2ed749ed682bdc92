import { randomUUID } from 'node:crypto'
import { EventStream } from '../../src/lib_base/util/event_stream'
import { Accounts } from '../accounts/accounts'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { Blacklist } from './blacklist'
import { ChatRooms } from './chat_rooms'
import { Conversations } from './conversations'
import { type Delivery, Mailboxes } from './mailboxes'
import {
  type Content,
  custom,
  endsCall,
  type Message,
  peerOf,
  SYSTEM,
  systemProfile,
  typeOf,
} from './message'

const KEY_LIMIT = 500

/** A user's device that is connected now. */
export interface Device {
  readonly deviceId: string
  push(frame: object): void
  /** Ends the connection for good: another device has taken over, or only a newer connection of this one. */
  end(reason: 'kicked' | 'replaced'): void
}

/** Carries messages between people, from the back end to people, and into chatrooms. */
export class ImService {
  readonly rooms: ChatRooms
  readonly conversations: Conversations
  readonly mailboxes: Mailboxes
  /** Messages from one person to another. */
  readonly written = new EventStream<Message>()
  readonly #accounts: Accounts
  readonly #blacklist: Blacklist
  readonly #now: () => number
  readonly #devices = new Map<string, Device>()
  /** When who is away was last here, in epoch milliseconds. */
  readonly #lastSeen: Table<number>
  #lastTime: number

  constructor(sandbox: Sandbox) {
    this.rooms = sandbox.service(ChatRooms)
    this.conversations = sandbox.service(Conversations)
    this.mailboxes = sandbox.service(Mailboxes)
    this.#accounts = sandbox.service(Accounts)
    this.#blacklist = sandbox.service(Blacklist)
    this.#now = sandbox.now
    this.#lastSeen = sandbox.world.table('last_seen')
    this.#lastTime = this.conversations.lastTime
    this.#accounts.changed.listen(({ userId, endedSession }) => {
      const device = this.#devices.get(userId)
      if (endedSession && device?.deviceId === endedSession.deviceId) device.end('kicked')
    })
  }

  // What other features send

  /** A text from the system account. The app reads from `extra` what it is about, such as the status of an order. */
  sendSystemText(userId: string, text: string, extra?: object): void {
    this.send(SYSTEM, userId, { messageType: 'text', text, extra: extra && JSON.stringify(extra) })
  }

  /** A notice from the system account. The button leads to a route of the app. */
  sendNotice(
    userId: string,
    notice: { content: string; button?: { text: string; path: string }; bizType?: string; extra?: object },
  ): void {
    this.send(SYSTEM, userId, custom('KQ:SysNotify', notice))
  }

  /** A gift that was paid for. Both chats show it. */
  sendGift(giverId: string, receiverId: string, gift: object): void {
    this.send(giverId, receiverId, custom('KQ:Gift', { ...gift, senderId: giverId, receiverId }))
  }

  /** Asks a user's app to upload its logs. */
  sendLogUploadCommand(userId: string, taskId: string): void {
    const command = { version: 1, action: 'REQUEST_UPLOAD', taskId, issuedAtMillis: this.#now() }
    this.send(SYSTEM, userId, custom('KQ:LogUploadCommand', command))
  }

  /** As any user or the system account. The sender's own device gets the message as well. */
  send(from: string, to: string, content: Content): void {
    const message = this.#write(from, to, content)
    for (const userId of [from, to]) if (userId !== SYSTEM) this.#deliver(userId, message)
  }

  /** Tells everyone in a chatroom. Who is away misses it. */
  sendRoomEvent(roomId: string, event: object): void {
    const content = custom('VT:LiveRoomEvent', event)
    const message = { uid: randomUUID(), from: SYSTEM, to: roomId, time: this.#now(), content }
    this.#pushToRoom(roomId, {
      push: 'messages',
      items: [{ message: { ...this.#present(message), conversationType: 'chatroom', targetId: roomId } }],
    })
  }

  /** Changes a chatroom's shared state and tells everyone in it. Null removes an entry. */
  writeRoomEntries(roomId: string, changes: Readonly<Record<string, string | null>>): void {
    this.rooms.write(roomId, changes)
    for (const operation of ['update', 'remove'] as const) {
      const some = Object.entries(changes).filter(
        ([, value]) => (value === null) === (operation === 'remove'),
      )
      if (some.length === 0) continue
      const entries = Object.fromEntries(some.map(([key, value]) => [key, value ?? '']))
      this.#pushToRoom(roomId, { push: 'entries', operation, roomId, entries })
    }
  }

  #pushToRoom(roomId: string, frame: object): void {
    for (const userId of this.rooms.members(roomId)) this.#devices.get(userId)?.push(frame)
  }

  // What users send

  /** Neither of them has blocked the other. */
  canTalk(one: string, other: string): boolean {
    return !this.#blacklist.parts(one, other)
  }

  /** The code says why a message was refused. A key that was seen before sends nothing again. */
  sendFromClient(from: string, to: string, key: string, content: Content | undefined) {
    if (!content || key.length > KEY_LIMIT) return { code: 403 }
    // What comes again because its answer was lost has arrived, whoever has blocked whom since.
    const code = this.mailboxes.hasSent(from, key) ? 0 : this.#refusalOf(from, to, content)
    if (code !== 0) return { code }
    const { uid, time } = this.mailboxes.once(from, key, () => {
      const message = this.#write(from, to, content, key)
      this.#deliver(to, message)
      return message
    })
    return { code, messageUId: uid, sentTime: time }
  }

  #refusalOf(from: string, to: string, content: Content): number {
    if (!this.#accounts.findOpen(to)) return 404
    if (endsCall(content)) return 0
    if (this.#accounts.find(from)?.banInfo?.banSendMsg) return 403
    return this.canTalk(from, to) ? 0 : 405
  }

  /** No message was sent later than this, and every further one will be. */
  get time(): number {
    this.#lastTime = Math.max(this.#now(), this.#lastTime)
    return this.#lastTime
  }

  #write(from: string, to: string, content: Content, key?: string): Message {
    // Times tell messages apart when a client pages through them.
    this.#lastTime = Math.max(this.#now(), this.#lastTime + 1)
    const message = { uid: randomUUID(), from, to, time: this.#lastTime, content, key }
    this.conversations.add(message)
    if (from !== SYSTEM) this.written.emit(message)
    return message
  }

  #deliver(userId: string, message: Message): void {
    const delivery = this.mailboxes.put(userId, message)
    this.#devices.get(userId)?.push(this.deliveries(userId, [delivery], false))
  }

  // Devices

  attach(userId: string, device: Device): void {
    const other = this.#devices.get(userId)
    this.#devices.set(userId, device)
    this.#lastSeen.set(userId, this.#now())
    // After each connection the app enters its chatrooms anew.
    this.rooms.leaveAll(userId)
    other?.end(other.deviceId === device.deviceId ? 'replaced' : 'kicked')
  }

  online(): readonly string[] {
    return [...this.#devices.keys()]
  }

  isOnline(userId: string): boolean {
    return this.#devices.has(userId)
  }

  /** Undefined for who was never here. */
  lastSeen(userId: string): number | undefined {
    return this.#lastSeen.get(userId)
  }

  detach(userId: string, device: Device): void {
    if (this.#devices.get(userId) !== device) return
    this.#devices.delete(userId)
    this.#lastSeen.set(userId, this.#now())
    this.rooms.leaveAll(userId)
  }

  // Messages as a user's app reads them

  deliveries(userId: string, deliveries: readonly Delivery[], offline: boolean): object {
    const items = deliveries.map(({ seq, message }) => ({
      seq,
      offline,
      message: this.view(userId, message),
    }))
    return { push: 'messages', items }
  }

  view(userId: string, message: Message): object {
    const peer = peerOf(message, userId)
    const isOwn = message.from === userId
    return {
      ...this.#present(message),
      conversationType: typeOf(peer),
      targetId: peer,
      direction: isOwn ? 'send' : 'receive',
      sentStatus: isOwn ? 'sent' : 'received',
      key: isOwn ? message.key : undefined,
    }
  }

  #present({ uid, from, time, content }: Message): object {
    const sender = from === SYSTEM ? systemProfile : this.#accounts.find(from)
    const userInfo = { userId: from, name: sender?.nickname || from, portrait: sender?.avatar ?? '' }
    return { ...content, messageUId: uid, senderUserId: from, sentTime: time, userInfo }
  }
}
