import type { ErrorCode } from '@rongcloud/imlib-next'
import { logger } from '../../../lib_base/log/x_log'
import type { Clock } from '../../clock/clock'
import { ImRefusal, noAnswer } from '../engine/im_transport'
import {
  borrowKit,
  disconnect,
  isUnanswered,
  type KitAnswer,
  type RongcloudKit,
  returnKit,
} from './rongcloud_kit'

const retryMs = 5000
/** The pause before an unanswered request is sent again: the kit may notice late that its line is gone. */
const pauseMs = 1000
/** After so many tries without an answer a request is given up, or it would hold up all others for ever. */
const mostSilences = 3
/** The kit was told to disconnect. */
const ownDisconnect: ErrorCode.ACTIVE_DISCONNECT = 2
const tokenExpired: ErrorCode.RC_CONN_TOKEN_EXPIRED = 31020
const blockedMeanwhile: ErrorCode.RC_DISCONN_EXCEPTION = 31011

/** How the kit stands: connected, about to come back by itself, or the code with which it has ended. */
type KitState = 'connected' | 'suspended' | number

export interface RongcloudConnectionOwner {
  /** Tells a new kit what it has to know before a user connects. */
  setUp(kit: RongcloudKit): void
  /** Introduces the device. False gives up. */
  greet(kit: RongcloudKit): Promise<boolean>
  /** A kit that has come back by itself enters its chatrooms again. */
  onOpen(kit: RongcloudKit, keptRooms: boolean): void
  onLost(): void
  onRefused(code: number): void
}

/**
 * Keeps one user connected. The kit comes back by itself only after it has been connected once, and only from some
 * faults; from the others it is brought back here, unless the service has refused the user.
 */
export class RongcloudConnection {
  isOpen = false
  isStopped = false
  kit: RongcloudKit | undefined
  #borrowed: Promise<RongcloudKit> | undefined
  #state: KitState = noAnswer
  #isGreeting = false
  /** It stays disconnected until something is asked of it. */
  #isResting = false
  /** Somebody has asked for a connection while it was about to rest. */
  #isWantedAgain = false
  #keepsRooms = false
  #disconnecting: Promise<void> | undefined
  /** What the last connect answered. */
  #lastCode: number | undefined
  #cancelRetry = () => {}
  /** Requests that wait for the connection. */
  #waiting: ((isOpen: boolean) => void)[] = []

  constructor(
    private readonly owner: RongcloudConnectionOwner,
    private readonly load: () => Promise<RongcloudKit>,
    private readonly clock: Clock,
  ) {}

  /** Tries at once to get a connection, unless there is one or the kit is about to come back by itself. */
  async check(): Promise<void> {
    // It has to give way first, and then takes its turn anew.
    if (this.#isGreeting && this.#isResting) this.#isWantedAgain = true
    if (this.isStopped || this.isOpen || this.#isGreeting || this.#state === 'suspended') return
    this.#isGreeting = true
    this.#isResting = false
    this.#isWantedAgain = false
    this.#cancelRetry()
    let isWelcome = true
    try {
      this.#borrowed ??= borrowKit(() => this.#prepare())
      this.kit = await this.#borrowed
      isWelcome = this.isStopped || (await this.owner.greet(this.kit))
    } catch (error) {
      // The kit's code couldn't be loaded.
      this.#borrowed = undefined
      logger.warning(`IM 服务组件加载失败: ${error}`)
    }
    this.#isGreeting = false
    if (this.isStopped) return
    if (!isWelcome) void this.stop()
    else if (this.#state === 'connected') this.#opened(this.kit as RongcloudKit)
    else if (this.#isWantedAgain) void this.check()
    else this.#lost()
  }

  async #prepare(): Promise<RongcloudKit> {
    const kit = await this.load()
    this.owner.setUp(kit)
    const { CONNECTED, DISCONNECT, SUSPEND } = kit.Events
    kit.addEventListener(CONNECTED, () => this.#change('connected'))
    kit.addEventListener(SUSPEND, () => this.#change('suspended'))
    kit.addEventListener(DISCONNECT, (code) => {
      this.#keepsRooms = false
      if (code !== ownDisconnect) this.#change(code)
    })
    return kit
  }

  /** Gives the code of a refusal, or of no answer: then it will be tried again. */
  async connect(kit: RongcloudKit, token: string): Promise<KitAnswer<{ readonly userId: string }>> {
    await this.#disconnecting
    if (this.#isResting) return { code: noAnswer }
    const { code, data } = await kit.connect(token)
    // Logged only when it changes: without a network the same answer comes for hours.
    if (code !== this.#lastCode) logger.info(`IM 服务连接返回: code=${code}`)
    this.#lastCode = code
    return code === 0 ? { code, data } : { code: refusalOf(code) ?? noAnswer }
  }

  #change(state: KitState): void {
    if (this.#isResting) return
    this.#state = state
    if (this.#isGreeting || this.isStopped) return
    if (state === 'connected') void this.check()
    else this.#lost()
  }

  #opened(kit: RongcloudKit): void {
    this.isOpen = true
    this.owner.onOpen(kit, this.#keepsRooms)
    this.#keepsRooms = true
    for (const go of this.#waiting.splice(0)) go(true)
  }

  #lost(): void {
    this.isOpen = false
    if (this.#isResting) return
    const state = this.#state
    const refusal = typeof state === 'number' ? refusalOf(state) : undefined
    if (refusal !== undefined) {
      this.#isResting = true
      this.owner.onRefused(refusal)
      return
    }
    this.owner.onLost()
    if (state !== 'suspended') this.#cancelRetry = this.clock.after(retryMs, () => void this.check())
  }

  /** Disconnects until something is asked of it. Settles when the kit has no connection, nor gets one. */
  async rest(): Promise<void> {
    this.isOpen = false
    this.#isResting = true
    this.#state = noAnswer
    this.#cancelRetry()
    if (this.kit) this.#disconnecting = disconnect(this.kit)
    await this.#disconnecting
  }

  /** Settles when the kit is free for whoever wants it next. */
  async stop(): Promise<void> {
    if (this.isStopped) return
    this.isStopped = true
    this.isOpen = false
    this.#cancelRetry()
    const isReturned = this.#borrowed && returnKit(this.#borrowed)
    for (const go of this.#waiting.splice(0)) go(false)
    await isReturned
  }

  /** Settles as soon as there is a connection; false when there never will be. */
  reach(): Promise<boolean> {
    if (this.isOpen || this.isStopped) return Promise.resolve(this.isOpen)
    if (this.#isResting) void this.check()
    return new Promise((done) => this.#waiting.push(done))
  }

  /** Asks as soon as there is a connection; and again while no answer comes, unless a late one is worse than none. */
  ask<T>(
    request: (kit: RongcloudKit) => Promise<KitAnswer<T>>,
    { limitMs, isOnce = false }: { readonly limitMs?: number; readonly isOnce?: boolean } = {},
  ): Promise<KitAnswer<T>> {
    return new Promise((done, fail) => {
      let isOver = false
      const end = (answer: KitAnswer<T>) => {
        isOver = true
        cancelLimit()
        done(answer)
      }
      const cancelLimit =
        limitMs === undefined ? () => {} : this.clock.after(limitMs, () => end({ code: noAnswer }))
      const work = async (): Promise<KitAnswer<T>> => {
        let silences = 0
        while ((await this.reach()) && !isOver && this.kit) {
          const answer = await request(this.kit)
          if (!isUnanswered(answer.code)) return answer
          if (this.isOpen) silences++
          if (isOnce || silences === mostSilences) break
          if (this.isOpen) await new Promise<void>((next) => this.clock.after(pauseMs, next))
        }
        return { code: noAnswer }
      }
      work().then(end, fail)
    })
  }
}

/** What the service says to whom it refuses, in the engine's codes. All other codes speak of the way there. */
function refusalOf(code: number): number | undefined {
  if (code === tokenExpired) return ImRefusal.tokenIncorrect
  if (code === blockedMeanwhile) return ImRefusal.userBlocked
  return code > 31000 && code < 32000 ? code : undefined
}
