import type { ErrorCode, IAReceivedConversation, IAReceivedMessage, MessageType } from '@rongcloud/imlib-next'
import { Turns } from '../../../lib_base/util/turns'
import { type Clock, systemClock } from '../../clock/clock'
import {
  type ImMark,
  type ImNewStart,
  type ImParcel,
  type ImSyncState,
  type ImTransport,
  type ImTransportOwner,
  noAnswer,
  uploadLimitMs,
} from '../engine/im_transport'
import type { ImPersistence } from '../im_sdk'
import { RongcloudConnection, type RongcloudConnectionOwner } from './rongcloud_connection'
import { isUnanswered, type KitAnswer, KitNews, type RongcloudKit } from './rongcloud_kit'
import { fromKitMessage, fromPlace, toKitMessage, toPlace } from './rongcloud_messages'
import { RongcloudRooms } from './rongcloud_rooms'

/** What the device's store calls itself. One of the earlier name, `rongcloud`, may lack chats, and asks for all of them. */
const storeName = 'rongcloud 1000'
/** The service keeps no more chats than these in a user's list. */
const listSize = 1000
/** How long a new connection waits for what came meanwhile. Until the kit has all of it, it counts wrongly. */
const arrivalsLimitMs = 3000
/** How many of a chat's newest messages are searched for one that may have arrived. */
const lookBack = 100
/** The message was delivered, but for some of its words. */
const wordsReplaced: ErrorCode.SENSITIVE_REPLACE = 21502
/** The service takes five messages a second. */
const sentTooFast: ErrorCode.SEND_FREQUENCY_TOO_FAST = 20604
/** Takes a message back. The kit counts it among those that are stored. */
const recall: typeof MessageType.RECALL = 'RC:RcCmd'
/** The kit's one code for all that happens to a file on its way. */
const uploadFailed: ErrorCode.UPLOAD_FAIL = 34011

export interface RongcloudOptions {
  readonly appKey: string
  readonly naviServer?: string
  readonly fileServer?: string
  readonly loadKit: () => Promise<RongcloudKit>
  readonly clock?: Clock
}

/** The way to RongCloud's service, over its own kit. */
export class RongcloudTransport implements ImTransport, RongcloudConnectionOwner {
  readonly #clock: Clock
  readonly #connection: RongcloudConnection
  readonly #rooms: RongcloudRooms
  readonly #sends = new Turns()
  /** What the kit has brought, until the device has introduced itself. */
  readonly #undelivered: IAReceivedMessage[] = []
  /** The kit has every message that waited for this device. */
  #arrivals: KitNews
  /** The service doesn't number its deliveries. These numbers rise with the time, also from one window to the next. */
  #seq = 0

  constructor(
    private readonly token: string,
    private readonly owner: ImTransportOwner,
    private readonly kinds: ReadonlyMap<string, ImPersistence>,
    private readonly options: RongcloudOptions,
  ) {
    this.#clock = options.clock ?? systemClock
    this.#arrivals = new KitNews(this.#clock, arrivalsLimitMs)
    this.#connection = new RongcloudConnection(this, options.loadKit, this.#clock)
    const onEntries: ImTransportOwner['onEntries'] = (...change) => owner.onEntries(...change)
    this.#rooms = new RongcloudRooms(this.#connection, onEntries, () => owner.onRoomsLost(), this.#clock)
  }

  get isOpen(): boolean {
    return this.#connection.isOpen
  }
  get isStopped(): boolean {
    return this.#connection.isStopped
  }
  check(): Promise<void> {
    return this.#connection.check()
  }
  stop(): Promise<void> {
    return this.#connection.stop()
  }
  reach(): Promise<boolean> {
    return this.#connection.reach()
  }
  /** Disconnects: the service may let both windows speak, and each would get its part of the messages. */
  makeWay(): Promise<void> {
    const isDisconnected = this.#connection.rest()
    this.owner.onReplaced()
    return isDisconnected
  }

  // What the connection tells

  setUp(kit: RongcloudKit): void {
    const { appKey, naviServer, fileServer } = this.options
    const navigators = naviServer ? [addressOf(naviServer)] : []
    // At this level the kit writes only errors to the console.
    kit.init({ appkey: appKey, navigators, uploadDomain: fileServer, logOutputLevel: 1 })
    for (const [name, persistence] of this.kinds) {
      const isKept = persistence === 'counted'
      kit.registerMessageType(name, isKept, isKept)
    }
    kit.addEventListener(kit.Events.MESSAGES, ({ messages }) => {
      this.#undelivered.push(...messages)
      if (this.isOpen) this.#deliver(kit)
    })
    const expectArrivals = () => {
      this.#arrivals = new KitNews(this.#clock, arrivalsLimitMs)
    }
    const { SUSPEND, DISCONNECT, PULL_OFFLINE_MESSAGE_FINISHED } = kit.Events
    kit.addEventListener(SUSPEND, expectArrivals)
    kit.addEventListener(DISCONNECT, expectArrivals)
    kit.addEventListener(PULL_OFFLINE_MESSAGE_FINISHED, () => this.#arrivals.note())
    this.#rooms.listen(kit)
  }

  async greet(kit: RongcloudKit): Promise<boolean> {
    const isWelcome = await this.owner.greet({
      connect: async () => {
        const { code, data } = await this.#connection.connect(kit, this.token)
        return { code, userId: data?.userId }
      },
      mark: (mark) => sendMark(kit, mark),
      sync: (state) => this.#sync(kit, state),
    })
    // Also when another window takes over now: that one doesn't get these messages any more.
    if (isWelcome) this.#deliver(kit)
    return isWelcome
  }

  onOpen(kit: RongcloudKit, keptRooms: boolean): void {
    if (!keptRooms) this.#rooms.forget()
    this.owner.onOpen(keptRooms)
    this.#deliver(kit)
  }
  onLost(): void {
    this.owner.onLost()
  }
  onRefused(code: number): void {
    this.owner.onRefused(code)
  }

  /** Commands and receipts of the service itself are the kit's business. */
  #deliver(kit: RongcloudKit): void {
    const messages = this.#undelivered
      .splice(0)
      .filter(({ isPersited, messageType }) => isPersited || !messageType.startsWith('RC:'))
      .filter(({ messageType }) => messageType !== recall)
    if (messages.length === 0) return
    this.owner.onDeliveries(
      messages.map((received) => {
        const message = fromKitMessage(kit, received)
        const seq = message.conversationType === 'chatroom' ? undefined : this.#nextSeq()
        return { seq, offline: received.isOffLineMessage, message }
      }),
    )
  }

  #nextSeq(): number {
    this.#seq = Math.max(this.#seq + 1, this.#clock.now())
    return this.#seq
  }

  /** The service hands each message to one device. Another one may have been there since the last connection. */
  async #sync(kit: RongcloudKit, state: ImSyncState): Promise<ImNewStart> {
    const { store, seq, completeFrom } = state
    this.#seq = Math.max(this.#seq, seq)
    await this.#arrivals.wait()
    const { PRIVATE, SYSTEM } = kit.ConversationType
    const startTime = store === storeName ? completeFrom : 0
    const { code, data = [] } = await kit.getConversationListByTimestamp({
      startTime,
      // What changed after that time; from 0 on, the newest before now.
      order: startTime > 0 ? 1 : 0,
      count: listSize,
      conversationTypes: [PRIVATE, SYSTEM],
    })
    // Of too many changes these are the first. The last ones matter more.
    if (startTime > 0 && data.length === listSize) return this.#sync(kit, { ...state, store: '' })
    return {
      goesOn: true,
      // Without an answer, as where the service keeps no history, the next connection asks for the whole list again.
      // What was delivered last may still be on its way into the store, so its number stays.
      sync: { store: code === 0 ? storeName : '', seq, completeFrom: kit.getServerTime() },
      conversations: data.map((conversation) => this.#listed(kit, conversation)),
    }
  }

  #listed(kit: RongcloudKit, conversation: IAReceivedConversation): ImNewStart['conversations'][number] {
    const { latestMessage, notificationLevel, isTop, unreadMessageCount = 0 } = conversation
    const isCounted = (message: IAReceivedMessage) =>
      message.isCounted &&
      message.targetId === conversation.targetId &&
      message.messageDirection === kit.MessageDirection.RECEIVE
    return {
      ...fromPlace(kit, conversation),
      lastMessage: latestMessage ? fromKitMessage(kit, latestMessage) : undefined,
      // The kit has counted what is still to be delivered, which the engine counts itself.
      unreadCount: Math.max(0, unreadMessageCount - this.#undelivered.filter(isCounted).length),
      top: isTop,
      notificationLevel:
        notificationLevel === kit.NotificationLevel.NOT_MESSAGE_NOTIFICATION ? 'blocked' : 'none',
      operationTime: conversation.operationTime ?? latestMessage?.sentTime,
    }
  }

  // Requests

  send: ImTransport['send'] = async (parcel, limitMs) => {
    const { isKept } = parcel
    let { isAgain } = parcel
    const request = async (kit: RongcloudKit) => {
      const sent = isAgain ? await findSent(kit, parcel) : undefined
      isAgain = true
      const answer = sent ?? (await kit.sendMessage(toPlace(kit, parcel.message), toKitMessage(parcel)))
      if (answer.code !== wordsReplaced) return answer
      // The answer says nothing else of it.
      const delivered = await findSent(kit, parcel)
      return delivered?.code === 0 ? delivered : { code: 0 }
    }
    const ask = () => this.#connection.ask(request, { limitMs, isOnce: !isKept })
    // One after another: while a message is looked for, those that were written later must not overtake it.
    const { code, data } = await (isKept ? this.#sends.run(ask) : ask())
    if (code !== 0 || !data) return { code }
    return { code, messageUId: data.messageUId, sentTime: data.sentTime }
  }

  async upload(file: Blob): Promise<string | undefined> {
    const [kind, ending] = file.type.split(/[/;]/)
    const named = new File([file], `file.${ending}`, { type: file.type })
    const request = (kit: RongcloudKit) =>
      kit.upload({ file: named, fileType: kind === 'audio' ? kit.FileType.AUDIO : kit.FileType.IMAGE })
    const limitMs = uploadLimitMs(file)
    const { code, data } = await this.#connection.ask(request, { limitMs, isOnce: true })
    if (code === noAnswer || code === uploadFailed) throw new Error(`The file didn't get through: ${code}`)
    return data?.downloadUrl
  }

  /** The kit has told the service itself. */
  acknowledge(): void {}

  history: ImTransport['history'] = async (id, timestamp, count, limitMs) => {
    const request = async (kit: RongcloudKit) => {
      const range = { timestamp, count, order: 0 } as const
      const { code, data } = await kit.getRemoteHistoryMessages(toPlace(kit, id), range)
      const messages = (data?.list ?? []).map((message) => fromKitMessage(kit, message))
      messages.sort((a, b) => (b.sentTime ?? 0) - (a.sentTime ?? 0))
      return { code, data: { messages, isLast: !data?.hasMore } }
    }
    const { code, data } = await this.#connection.ask(request, { limitMs })
    return code === 0 ? data : undefined
  }

  mark: ImTransport['mark'] = async (mark) => {
    const { isOpen, kit } = this.#connection
    return isOpen && kit !== undefined && sendMark(kit, mark)
  }

  join: ImTransport['join'] = (...request) => this.#rooms.join(...request)
  leave: ImTransport['leave'] = (...request) => this.#rooms.leave(...request)
  entries: ImTransport['entries'] = (...request) => this.#rooms.entries(...request)
}

/** The service's kits for phones take a bare name too, which the same back end may give. */
const addressOf = (server: string): string => (/^https?:/.test(server) ? server : `https://${server}`)

/** A message whose answer was lost. Undefined when it isn't there, or when the service keeps no history. */
async function findSent(
  kit: RongcloudKit,
  { key, message }: ImParcel,
): Promise<KitAnswer<IAReceivedMessage> | undefined> {
  const newest = { timestamp: 0, count: lookBack, order: 0 } as const
  const { code, data } = await kit.getRemoteHistoryMessages(toPlace(kit, message), newest)
  if (isUnanswered(code)) return { code }
  const sent = data?.list.find((each) => fromKitMessage(kit, each).key === key)
  return sent && { code, data: sent }
}

async function sendMark(kit: RongcloudKit, { marks, ...id }: ImMark): Promise<boolean> {
  const place = toPlace(kit, id)
  const { readTime, removedTime, top, muted } = marks
  const { NOT_MESSAGE_NOTIFICATION, NOT_SET } = kit.NotificationLevel
  // This is a message to the user's other phones. After many chats were read at once, nothing else waits for it.
  const tellPhones = async (time: number) => {
    const { code } = await kit.sendSyncReadStatusMessage(place, time)
    return { code: code === sentTooFast ? 0 : code }
  }
  const answers = await Promise.all([
    top !== undefined && kit.setConversationToTop(place, top),
    muted !== undefined &&
      kit.setConversationNotificationLevel(place, muted ? NOT_MESSAGE_NOTIFICATION : NOT_SET),
    readTime !== undefined && kit.clearMessagesUnreadStatus(place),
    readTime !== undefined && tellPhones(readTime),
    removedTime !== undefined && kit.removeConversation(place),
  ])
  return !answers.some((answer) => answer && isUnanswered(answer.code))
}
