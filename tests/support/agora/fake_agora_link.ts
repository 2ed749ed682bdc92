import type { Clock } from '../../../src/platform/clock/clock'
import type { AgoraNews, AgoraRequest } from './agora_service'

/** The connection was lost, or never came about. */
export const lineLost = 'WS_ABORT'

export class AgoraFault extends Error {
  constructor(
    readonly code: string,
    words = '',
  ) {
    super(`AgoraRTCError ${code}: ${words}`)
  }
}
export const isFault = (error: unknown, code: string): boolean =>
  error instanceof AgoraFault && error.code === code

const openLimitMs = 10_000
const pingEveryMs = 3_000
/** So many pings without an answer are taken for a bad line, and for one that is gone. */
const [mostBad, mostSilence] = [3, 10]

interface Asked {
  readonly done: () => void
  readonly fail: (error: Error) => void
}

/** A kit's connection to its service. It doesn't come back by itself. */
export class FakeAgoraLink {
  #socket: WebSocket | undefined
  #isIn = false
  #stopPings = () => {}
  #unanswered = 0
  #count = 0
  readonly #asked = new Map<number, Asked>()

  constructor(
    private readonly openSocket: () => WebSocket,
    private readonly clock: Clock,
    private readonly onNews: (news: AgoraNews) => void,
    private readonly onLost: () => void,
  ) {}

  /** One try to get in. */
  async enter(hello: AgoraRequest & { readonly op: 'join' }): Promise<void> {
    this.close()
    const socket = this.openSocket()
    this.#socket = socket
    const cancelLimit = this.clock.after(openLimitMs, () => this.#lose(socket))
    socket.onclose = () => this.#lose(socket)
    socket.onmessage = ({ data }) => this.#receive(JSON.parse(data))
    try {
      await new Promise<void>((done, fail) => {
        const id = ++this.#count
        this.#asked.set(id, { done, fail })
        socket.onopen = () => this.#answered(id)
      })
      await this.ask(hello)
    } finally {
      cancelLimit()
    }
    this.#isIn = true
    this.#unanswered = 0
    this.#stopPings = this.clock.every(pingEveryMs, () => {
      // A network that is gone closes no socket.
      if (++this.#unanswered > mostSilence) this.#lose(socket)
      else this.ask({ op: 'ping' }).catch(() => {})
    })
  }

  get isBad(): boolean {
    return this.#unanswered > mostBad
  }

  /** Fails with the service's refusal, or when the connection is lost. */
  ask(request: AgoraRequest): Promise<void> {
    return new Promise((done, fail) => {
      if (!this.#socket) return fail(new AgoraFault(lineLost, request.op))
      const id = ++this.#count
      this.#asked.set(id, { done, fail })
      this.#socket.send(JSON.stringify({ id, ...request }))
    })
  }

  close(): void {
    const socket = this.#socket
    this.#socket = undefined
    this.#isIn = false
    this.#stopPings()
    const waiting = [...this.#asked.values()]
    this.#asked.clear()
    for (const { fail } of waiting) fail(new AgoraFault(lineLost))
    if (!socket) return
    socket.onclose = socket.onmessage = null
    socket.close()
  }

  #receive(message: AgoraNews | { readonly id: number; readonly code?: string }): void {
    if ('news' in message) this.onNews(message)
    else this.#answered(message.id, message.code)
  }

  #answered(id: number, code?: string): void {
    const asked = this.#asked.get(id)
    this.#asked.delete(id)
    this.#unanswered = 0
    if (code === undefined) asked?.done()
    else asked?.fail(new AgoraFault(code))
  }

  #lose(socket: WebSocket): void {
    if (socket !== this.#socket) return
    const wasIn = this.#isIn
    this.close()
    if (wasIn) this.onLost()
  }
}
