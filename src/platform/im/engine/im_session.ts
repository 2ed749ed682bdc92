import { logger } from '../../../lib_base/log/x_log'
import { Turns } from '../../../lib_base/util/turns'
import type { Clock } from '../../clock/clock'
import type { Network } from '../../network/network'
import type { ImConnectionStatus, ImEntriesOperation } from '../im_sdk'
import type { ImRooms } from './im_rooms'
import { placeOf } from './im_rows'
import type { ImStore } from './im_store'
import type { ImDelivery, ImMark } from './im_transport'
import {
  type ImEntries,
  type ImGreeting,
  ImRefusal,
  type ImTransport,
  type ImTransportOwner,
  noAnswer,
} from './im_transport'
import type { ImTurn } from './im_turn'

/** The code of a connect for which this device has no place to keep the history. */
const storeFailed = 33002
/** How long the other window may take for what it has to say, such as a picture that was still on its way. */
const patienceMs = 2000
/** A slow line takes this many as fast as one; many more at once a service may refuse. */
const marksAtOnce = 5

const refusals: ReadonlyMap<number, ImConnectionStatus> = new Map([
  [ImRefusal.tokenIncorrect, 'tokenIncorrect'],
  [ImRefusal.userBlocked, 'connUserBlocked'],
  [ImRefusal.kicked, 'kickedOfflineByOtherClient'],
])

export interface ImSessionOptions {
  readonly openTransport: (owner: ImTransportOwner) => ImTransport
  readonly clock: Clock
  readonly network: Network
  readonly turn: Pick<ImTurn, 'take' | 'wait' | 'end' | 'isTaken' | 'isAlone' | 'isUsersOwn'>
  /** The store of the user whom the token turned out to belong to. */
  readonly openStore: (userId: string) => Promise<ImStore>
  readonly roomsOf: (userId: string) => ImRooms
  readonly onStatus: (status: ImConnectionStatus) => void
  readonly onDeliveries: (deliveries: readonly ImDelivery[]) => void
  readonly onEntries: ImTransportOwner['onEntries']
}

/** One user's connection to the service. It goes on trying until it is refused or ended. */
export class ImSession implements ImTransportOwner {
  status: ImConnectionStatus = 'unconnected'
  readonly transport: ImTransport
  /** How it stands while there is a network and no connection. */
  #meanwhile: ImConnectionStatus = 'connecting'
  #store: ImStore | undefined
  readonly #marking = new Turns()
  #userId = ''
  #settleConnect: ((code: number) => void) | undefined
  #stopPatience = () => {}
  readonly #release: () => void

  constructor(
    readonly token: string,
    private readonly options: ImSessionOptions,
  ) {
    this.transport = options.openTransport(this)
    this.#release = options.network.onChange(() => void this.transport.check())
  }

  /** It has a connection, or somebody waits for one. Otherwise whoever wants one connects it again. */
  get isBusy(): boolean {
    return !this.transport.isStopped && !['timeout', 'unconnected'].includes(this.status)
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
      void this.transport.check()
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
    this.#stopPatience()
    this.options.turn.end(this.transport.stop())
    this.#settleConnect?.(noAnswer)
  }

  async greet(greeting: ImGreeting): Promise<boolean> {
    await this.options.turn.take(() => this.transport.makeWay())
    if (this.transport.isStopped) return false
    const { code, userId } = await greeting.connect()
    if (code === noAnswer) return true
    if (code !== 0) {
      this.#end(refusals.get(code) ?? 'unconnected', code)
      return false
    }
    this.#userId = String(userId)
    try {
      this.#store ??= await this.options.openStore(this.#userId)
      await sendMarks(this.#store, greeting)
      const start = await greeting.sync(await this.#store.syncState())
      // On a full device, too, people write and hear. The next connection asks for the same again.
      if (start)
        await this.#store.takeIn(start).catch((error) => logger.warning(`IM 会话列表存储失败: ${error}`))
    } catch (error) {
      if (this.transport.isStopped) return false
      logger.error('IM 本地存储不可用', { error })
      this.#end('unknown', storeFailed)
      return false
    }
    return true
  }

  get rooms(): ImRooms {
    return this.options.roomsOf(this.#userId)
  }

  onOpen(keptRooms: boolean): void {
    if (!keptRooms) this.onRoomsLost()
    this.#meanwhile = 'suspend'
    this.#change('connected')
    this.#settleConnect?.(0)
    // What the user did while the device introduced itself.
    this.sendMarks()
  }

  onRoomsLost(): void {
    this.rooms.enterAgain(this.transport, this.options.onEntries)
  }

  onLost(): void {
    this.#showLoss()
  }

  onReplaced(): void {
    const { turn, clock } = this.options
    this.#change('unconnected')
    this.#settleConnect?.(noAnswer)
    void turn.wait().then(() => this.transport.check())
    this.#stopPatience()
    this.#stopPatience = clock.after(patienceMs, () => {
      if (turn.isUsersOwn) void this.transport.check()
    })
  }

  async onRefused(code: number): Promise<void> {
    const { turn } = this.options
    // To a service, two windows of one browser may be two devices, of which the later throws the first out.
    const isKicked = code === ImRefusal.kicked
    const isReplaced = isKicked && (await turn.isTaken())
    if (this.transport.isStopped) return
    if (isReplaced) this.onReplaced()
    // The window that gave way was the later one after all.
    else if (isKicked && !turn.isAlone) void this.transport.check()
    else this.#end(refusals.get(code) ?? 'unconnected')
  }

  onDeliveries(deliveries: readonly ImDelivery[]): void {
    this.options.onDeliveries(deliveries)
  }

  onEntries(operation: ImEntriesOperation, roomId: string, entries: ImEntries): void {
    this.rooms.note(operation, roomId, entries)
    this.options.onEntries(operation, roomId, entries)
  }

  /** Tells the service what the user did with conversations; what it doesn't hear now, it hears next time. */
  sendMarks(): void {
    const store = this.#store
    if (!store) return
    this.#marking
      .run(() => sendMarks(store, this.transport))
      .catch((error) => logger.warning(`IM 会话标记发送失败: ${error}`))
  }
}

/** What was done last with one chat, and where that is stored. */
interface ChatNews {
  readonly mark: ImMark
  readonly keys: readonly IDBValidKey[]
}

/** Several chats at once: one after another would take long on a slow line. */
async function sendMarks(store: ImStore, service: Pick<ImTransport, 'mark'>): Promise<void> {
  const chats = new Map<string, ChatNews>()
  for (const [key, mark] of await store.marks()) {
    const before = chats.get(placeOf(mark))
    const marks = { ...before?.mark.marks, ...mark.marks }
    chats.set(placeOf(mark), { mark: { ...mark, marks }, keys: [...(before?.keys ?? []), key] })
  }
  const tell = async ({ mark, keys }: ChatNews) => {
    const isHeard = await service.mark(mark)
    if (isHeard) await store.deleteMarks(keys)
    return isHeard
  }
  for (const left = [...chats.values()]; left.length > 0; ) {
    const heard = await Promise.all(left.splice(0, marksAtOnce).map(tell))
    if (heard.includes(false)) return
  }
  await store.unstoredMarks.tell(service)
}
