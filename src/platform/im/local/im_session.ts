import { logger } from '../../../lib_base/log/x_log'
import type { Clock } from '../../clock/clock'
import type { Network } from '../../network/network'
import type { ImConversation } from '../im_conversation'
import { ImCode, type ImConnectionStatus, type ImEntriesOperation } from '../im_sdk'
import { type ImAnswer, type ImAsk, type ImFrame, ImLink, type ImLinkOwner, noAnswer } from './im_link'
import type { ImDelivery, ImStore } from './im_store'

/** How the service says why it ended a connection. */
const closeCodes = { kicked: 4001, replaced: 4002 }

/** Whoever asked has given up by then. */
const roomLimitMs = 30_000
/** The code of a connect for which this device has no place to keep the history. */
const storeFailed = 33002

type Entries = Readonly<Record<string, unknown>>

export interface ImSessionOptions {
  readonly url: string
  readonly openSocket?: (url: string) => WebSocket
  readonly clock: Clock
  readonly network: Network
  /** The store of the user whom the token turned out to belong to. */
  readonly openStore: (userId: string) => Promise<ImStore>
  /** The chatrooms that a user is in, to be entered again after an interruption. */
  readonly roomsOf: (userId: string) => Set<string>
  readonly onStatus: (status: ImConnectionStatus) => void
  readonly onDeliveries: (deliveries: readonly ImDelivery[]) => void
  readonly onEntries: (operation: ImEntriesOperation, roomId: string, entries: Entries) => void
}

/** One user's connection to the service, from the first success until it is ended. */
export class ImSession implements ImLinkOwner {
  status: ImConnectionStatus = 'unconnected'
  readonly link: ImLink
  #store: ImStore | undefined
  #userId = ''
  #settleConnect: ((code: number) => void) | undefined
  readonly #release: () => void

  constructor(
    readonly token: string,
    private readonly options: ImSessionOptions,
  ) {
    this.link = new ImLink(options.url, this, options.openSocket, options.clock)
    this.#release = options.network.onChange(() => void this.link.check())
  }

  /** Done with the first success, a refusal, or the time limit. */
  connect(limitMs: number): Promise<{ readonly code: number; readonly userId: string }> {
    return new Promise((done) => {
      const cancelLimit = this.options.clock.after(limitMs, () => this.#end('timeout'))
      this.#settleConnect = (code) => {
        this.#settleConnect = undefined
        cancelLimit()
        done({ code, userId: this.#userId })
      }
      this.#change('connecting')
      this.link.start()
    })
  }

  #change(status: ImConnectionStatus): void {
    if (this.status === status) return
    this.status = status
    this.options.onStatus(status)
  }

  /** Gives up, and says why. */
  #end(status: ImConnectionStatus, code: number = noAnswer): void {
    const settle = this.#settleConnect
    this.#settleConnect = undefined
    this.close()
    this.#change(status)
    settle?.(code)
  }

  close(): void {
    this.#release()
    this.link.stop()
    this.#settleConnect?.(noAnswer)
  }

  async greet(ask: ImAsk): Promise<boolean> {
    const { code, userId } = await ask('connect', { token: this.token })
    if (code === noAnswer) return true
    if (code !== 0) {
      this.#end(code === ImCode.tokenIncorrect ? 'tokenIncorrect' : 'unconnected', code)
      return false
    }
    this.#userId = String(userId)
    try {
      this.#store ??= await this.options.openStore(this.#userId)
      await sendMarks(this.#store, ask)
      await this.#sync(this.#store, ask)
    } catch (error) {
      if (this.link.isStopped) return false
      logger.error('IM 本地存储不可用', { error })
      this.#end('unknown', storeFailed)
      return false
    }
    return true
  }

  async #sync(store: ImStore, ask: ImAsk): Promise<void> {
    const { store: name, seq } = await store.syncState()
    const answer = await ask('sync', { store: name, seq })
    // The service doesn't know this store, or has served another one since.
    if (answer.store) {
      const sync = { store: String(answer.store), seq: 0, completeFrom: Number(answer.time) }
      await store.reset(sync, answer.conversations as readonly ImConversation[])
    }
  }

  get #rooms(): Set<string> {
    return this.options.roomsOf(this.#userId)
  }

  onOpen(): void {
    for (const roomId of this.#rooms) void this.#enterAgain(roomId)
    this.#change('connected')
    this.#settleConnect?.(0)
  }

  onLost(closeCode: number): boolean {
    if (closeCode === closeCodes.kicked) this.#end('kickedOfflineByOtherClient')
    // Another window of this device has taken over.
    else if (closeCode === closeCodes.replaced) this.#end('unconnected')
    else if (!this.options.network.isOnline) this.#change('networkUnavailable')
    else if (!this.#settleConnect) this.#change('suspend')
    return !this.link.isStopped
  }

  onNews(frame: ImFrame): void {
    if (frame.push === 'messages') this.options.onDeliveries(frame.items as readonly ImDelivery[])
    if (frame.push === 'entries') {
      const { operation, roomId, entries } = frame
      this.options.onEntries(operation as ImEntriesOperation, String(roomId), entries as Entries)
    }
  }

  async joinRoom(roomId: string, create: boolean): Promise<number> {
    const { code } = await this.link.ask('join', { roomId, create }, roomLimitMs)
    if (code === 0) this.#rooms.add(roomId)
    return code
  }

  async leaveRoom(roomId: string): Promise<number> {
    this.#rooms.delete(roomId)
    return (await this.link.ask('leave', { roomId }, roomLimitMs)).code
  }

  entriesOf(roomId: string): Promise<ImAnswer> {
    return this.link.ask('entries', { roomId }, roomLimitMs)
  }

  /** The room may have changed meanwhile, so its whole state is reported again. */
  async #enterAgain(roomId: string): Promise<void> {
    const { code } = await this.link.ask('join', { roomId }, roomLimitMs)
    // It was closed meanwhile.
    if (code !== 0 && code !== noAnswer) this.#rooms.delete(roomId)
    if (code !== 0) return
    const { entries = {} } = await this.entriesOf(roomId)
    if (this.#rooms.has(roomId)) this.options.onEntries('update', roomId, entries as Entries)
  }

  /** Tells the service what the user did with conversations; what it doesn't hear now, it hears next time. */
  async sendMarks(): Promise<void> {
    if (this.#store) await sendMarks(this.#store, (op, fields) => this.link.askOnce(op, fields))
  }
}

async function sendMarks(store: ImStore, ask: ImAsk): Promise<void> {
  for (const [key, mark] of await store.marks()) {
    const { code } = await ask('mark', { ...mark })
    if (code === noAnswer) return
    await store.deleteMark(key)
  }
}
