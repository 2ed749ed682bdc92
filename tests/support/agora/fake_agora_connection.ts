import type { ClientRole, ConnectionState } from 'agora-rtc-sdk-ng'
import { Turns } from '../../../src/lib_base/util/turns'
import type { Clock } from '../../../src/platform/clock/clock'
import type { AgoraNews, AgoraRequest } from './agora_service'
import { AgoraFault, FakeAgoraLink, isFault, lineLost } from './fake_agora_link'

/** One stay in a channel, from joining to leaving, over every loss of the line. */
export interface Visit {
  readonly channelId: string
  readonly uid: number
  readonly id: string
  token: string
}

export interface FakeAgoraConnectionOwner {
  readonly role: ClientRole
  onState(state: ConnectionState, before: ConnectionState, reason?: string): void
  onNews(news: AgoraNews): void
  /** The stay is over, though the service may not know it yet. */
  onEnd(): void
  onTokenOver(): void
}

/** The kit waits so long for the service to say that somebody has left. */
const leaveLimitMs = 3_000
const [firstPauseMs, longestPauseMs] = [200, 5_000]

/** Keeps a client in its channel. */
export class FakeAgoraConnection {
  state: ConnectionState = 'DISCONNECTED'
  visit: Visit | undefined
  readonly #link: FakeAgoraLink
  readonly #leaves = new Turns()
  /** Requests that wait for the connection. */
  #waiting: ((isConnected: boolean) => void)[] = []
  #endPause = () => {}

  constructor(
    private readonly owner: FakeAgoraConnectionOwner,
    openSocket: () => WebSocket,
    private readonly clock: Clock,
    /** Who of this page is in which channel. The kit lets nobody in again before they have left. */
    private readonly inside: Set<string>,
  ) {
    const onNews = (news: AgoraNews) => {
      if (news.news === 'banned') this.#end('UID_BANNED')
      else if (news.news === 'token expired') this.#expire()
      else owner.onNews(news)
    }
    this.#link = new FakeAgoraLink(openSocket, clock, onNews, () => this.#comeBack())
  }

  /** As the kit counts, from 1 for the best to 5. 0 says nothing. */
  get quality(): number {
    if (this.#link.isBad) return 5
    return this.state === 'CONNECTED' ? 1 : 0
  }

  #change(state: ConnectionState, reason?: string): void {
    const before = this.state
    this.state = state
    if (state !== before) this.owner.onState(state, before, reason)
  }

  assertInside(): void {
    if (!this.visit || !['CONNECTED', 'RECONNECTING'].includes(this.state))
      throw new AgoraFault('INVALID_OPERATION', `not in a channel: ${this.state}`)
  }

  async join(channelId: string, token: string, uid: number, begin: (visit: Visit) => void): Promise<void> {
    await this.#leaves.run(() => {})
    if (this.state !== 'DISCONNECTED') throw new AgoraFault('INVALID_OPERATION', 'already in a channel')
    const member = `${channelId} ${uid}`
    if (this.inside.has(member)) throw new AgoraFault('UID_CONFLICT')
    this.inside.add(member)
    const visit = { channelId, uid, id: crypto.randomUUID(), token }
    this.visit = visit
    begin(visit)
    this.#change('CONNECTING')
    try {
      await this.#enter(visit)
    } catch (cause) {
      if (this.visit === visit) this.#end()
      throw cause
    }
  }

  /** Goes on trying until it is in, refused or told to leave. */
  async #enter(visit: Visit): Promise<void> {
    const { id, ...member } = visit
    const tryOnce = async () => {
      try {
        const { token } = visit
        await this.#link.enter({ op: 'join', ...member, token, visit: id, role: this.owner.role })
        return true
      } catch (cause) {
        if (!isFault(cause, lineLost)) throw cause
        return false
      }
    }
    for (let pauseMs = firstPauseMs; this.visit === visit; pauseMs = Math.min(pauseMs * 2, longestPauseMs)) {
      if (await tryOnce()) break
      if (this.visit === visit) await this.#pause(pauseMs)
    }
    if (this.visit !== visit) throw new AgoraFault('OPERATION_ABORTED')
    // What waits for the connection goes first, then what was published before.
    for (const go of this.#waiting.splice(0)) go(true)
    this.#change('CONNECTED')
  }

  #pause(ms: number): Promise<void> {
    return new Promise((done) => {
      const cancel = this.clock.after(ms, done)
      this.#endPause = () => {
        cancel()
        done()
      }
    })
  }

  #comeBack(): void {
    const { visit } = this
    if (!visit) return
    this.#change('RECONNECTING', 'NETWORK_ERROR')
    this.#enter(visit).catch(() => {
      if (this.visit === visit) this.#expire()
    })
  }

  #expire(): void {
    this.#end('TOKEN_EXPIRE')
    this.owner.onTokenOver()
  }

  #forget(): void {
    this.visit = undefined
    this.#endPause()
    this.owner.onEnd()
  }

  #end(reason?: string, visit = this.visit): void {
    this.#forget()
    this.#link.close()
    if (visit) this.inside.delete(`${visit.channelId} ${visit.uid}`)
    for (const go of this.#waiting.splice(0)) go(false)
    this.#change('DISCONNECTED', reason)
  }

  leave(): Promise<void> {
    return this.#leaves.run(async () => {
      const { visit, state } = this
      if (!visit) return
      this.#forget()
      if (state === 'CONNECTED') {
        this.#change('DISCONNECTING')
        const pause = this.#pause(leaveLimitMs)
        const end = this.#endPause
        this.#link.ask({ op: 'leave' }).then(end, end)
        await pause
      }
      this.#end('LEAVE', visit)
    })
  }

  /** Waits for the connection, and asks again when it is lost, but for what can be asked only once. */
  async ask(request: AgoraRequest, isOnce = false): Promise<void> {
    if (this.state !== 'CONNECTED') {
      const isConnected = await new Promise<boolean>((done) => this.#waiting.push(done))
      if (!isConnected) throw new AgoraFault(lineLost)
    }
    try {
      await this.#link.ask(request)
    } catch (cause) {
      if (isOnce || !isFault(cause, lineLost) || !this.visit) throw cause
      await this.ask(request)
    }
  }

  /** Nobody waits for an answer, and nothing is said again. */
  say(request: AgoraRequest): void {
    this.#link.ask(request).catch(() => {})
  }
}
