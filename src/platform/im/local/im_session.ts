import { logger } from '../../../lib_base/log/x_log'
import type { Clock } from '../../clock/clock'
import type { Network } from '../../network/network'
import type { ImConversation } from '../im_conversation'
import { ImCode, type ImConnectionStatus, type ImEntriesOperation } from '../im_sdk'
import { type ImAsk, type ImFrame, ImLink, type ImLinkOwner, noAnswer } from './im_link'
import type { ImEntries, ImRooms, ReportEntries } from './im_rooms'
import type { ImDelivery, ImStore } from './im_store'
import type { ImTurn } from './im_turn'

/** How the service says why it ended a connection. */
const closeCodes = { kicked: 4001, replaced: 4002 }

/** The code of a connect for which this device has no place to keep the history. */
const storeFailed = 33002

export interface ImSessionOptions {
  readonly url: string
  readonly openSocket?: (url: string) => WebSocket
  readonly clock: Clock
  readonly network: Network
  readonly turn: Pick<ImTurn, 'take' | 'wait' | 'end'>
  /** The store of the user whom the token turned out to belong to. */
  readonly openStore: (userId: string) => Promise<ImStore>
  readonly roomsOf: (userId: string) => ImRooms
  readonly onStatus: (status: ImConnectionStatus) => void
  readonly onDeliveries: (deliveries: readonly ImDelivery[]) => void
  readonly onEntries: ReportEntries
}

/** One user's connection to the service. It goes on trying until it is refused or ended. */
export class ImSession implements ImLinkOwner {
  status: ImConnectionStatus = 'unconnected'
  readonly link: ImLink
  /** How it stands while there is a network and no connection. */
  #meanwhile: ImConnectionStatus = 'connecting'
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

  /** It has a connection, or somebody waits for one. Otherwise whoever wants one connects it again. */
  get isBusy(): boolean {
    return !this.link.isStopped && !['timeout', 'unconnected'].includes(this.status)
  }

  /** Done with the first success, a refusal, or the time limit. */
  connect(limitMs: number): Promise<{ readonly code: number; readonly userId: string }> {
    return new Promise((done) => {
      const cancelLimit = this.options.clock.after(limitMs, () => {
        this.#meanwhile = 'timeout'
        this.#showLoss()
        this.#settleConnect?.(noAnswer)
      })
      this.#settleConnect = (code) => {
        this.#settleConnect = undefined
        cancelLimit()
        done({ code, userId: this.#userId })
      }
      this.#meanwhile = 'connecting'
      this.#change('connecting')
      void this.link.check()
    })
  }

  #showLoss(): void {
    this.#change(this.options.network.isOnline ? this.#meanwhile : 'networkUnavailable')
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
    this.options.turn.end()
    this.link.stop()
    this.#settleConnect?.(noAnswer)
  }

  async greet(ask: ImAsk): Promise<boolean> {
    await this.options.turn.take()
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

  get rooms(): ImRooms {
    return this.options.roomsOf(this.#userId)
  }

  onOpen(): void {
    this.rooms.enterAgain(this.link, this.options.onEntries)
    this.#meanwhile = 'suspend'
    this.#change('connected')
    this.#settleConnect?.(0)
  }

  onLost(closeCode: number): 'retry' | 'rest' | 'stop' {
    if (closeCode === closeCodes.kicked) {
      this.#end('kickedOfflineByOtherClient')
      return 'stop'
    }
    if (closeCode === closeCodes.replaced) {
      this.#rest()
      return 'rest'
    }
    this.#showLoss()
    return 'retry'
  }

  /** Another window of this device has taken over. */
  #rest(): void {
    this.#change('unconnected')
    this.#settleConnect?.(noAnswer)
    void this.options.turn.wait().then(() => this.link.check())
  }

  onNews(frame: ImFrame): void {
    if (frame.push === 'messages') this.options.onDeliveries(frame.items as readonly ImDelivery[])
    if (frame.push === 'entries') {
      const change = [
        frame.operation as ImEntriesOperation,
        String(frame.roomId),
        frame.entries as ImEntries,
      ] as const
      this.rooms.note(...change)
      this.options.onEntries(...change)
    }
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
