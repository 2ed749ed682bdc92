import { type Clock, systemClock } from '../../clock/clock'
import { noAnswer } from '../engine/im_transport'

/** A frame from the service: an answer, or news that nobody asked for. */
export type ImFrame = Readonly<Record<string, unknown>>
export type ImAnswer = ImFrame & { readonly code: number }

/** How long to wait before each next try to connect. */
const retryDelaysMs = [0, 500, 1000, 2000, 4000, 8000]
/** From the first try of a socket to the end of its greeting. */
const greetingLimitMs = 10_000
const heartbeatMs = 15_000
const heartbeatLimitMs = 5000
const socketIsOpen = 1
/** By this code a socket says that a frame was too large for the service. */
const frameTooLarge = 1009

interface Request {
  readonly frame: ImFrame
  readonly settle: (answer: ImAnswer) => void
}

export type ImAsk = (op: string, fields?: ImFrame) => Promise<ImAnswer>

export interface ImLinkOwner {
  /** Introduces the device on a new socket, over which `ask` speaks while everything else waits. False gives up. */
  greet(ask: ImAsk): Promise<boolean>
  /** The greeting is done; requests pass. */
  onOpen(): void
  /** The socket is gone. What now: try again, or rest until something is asked of it? */
  onLost(closeCode: number): 'retry' | 'rest'
  onNews(frame: ImFrame): void
}

/**
 * A socket that comes back by itself. A request stays open until its answer comes, over however many sockets: those
 * without an answer are sent again in their order, and the service knows which ones it has seen.
 */
export class ImLink {
  #socket: WebSocket | undefined
  #isOpen = false
  #isStopped = false
  #isResting = false
  #lastId = 0
  /** Sockets that were lost since the last answer. A greeting proves nothing: what comes after it may be what fails. */
  #failures = 0
  #cancelTimer = () => {}
  /** In the order in which they were asked. */
  readonly #requests = new Map<number, Request>()
  /** Those that end with the present socket. */
  readonly #bound = new Map<number, Request>()

  constructor(
    private readonly url: string,
    private readonly owner: ImLinkOwner,
    private readonly openSocket: (url: string) => WebSocket = (address) => new WebSocket(address),
    private readonly clock: Clock = systemClock,
  ) {}

  get isOpen(): boolean {
    return this.#isOpen
  }

  /** It gave up, or was told to. */
  get isStopped(): boolean {
    return this.#isStopped
  }

  /** With a limit the request is given up when no answer has come by then. */
  ask(op: string, fields: ImFrame = {}, limitMs?: number): Promise<ImAnswer> {
    if (this.#isResting) this.start()
    return this.#ask(this.#requests, { op, ...fields }, limitMs, this.#isOpen)
  }

  /** Asks over the present socket or not at all. */
  askOnce(op: string, fields?: ImFrame): Promise<ImAnswer> {
    return this.#askOver(this.#isOpen ? this.#socket : undefined, op, fields, heartbeatLimitMs)
  }

  async #askOver(
    socket: WebSocket | undefined,
    op: string,
    fields: ImFrame = {},
    limitMs?: number,
  ): Promise<ImAnswer> {
    if (!socket || socket !== this.#socket) return { code: noAnswer }
    return this.#ask(this.#bound, { op, ...fields }, limitMs, true)
  }

  #ask(list: Map<number, Request>, fields: ImFrame, limitMs: number | undefined, isSent: boolean) {
    return new Promise<ImAnswer>((done) => {
      if (this.#isStopped) {
        done({ code: noAnswer })
        return
      }
      const id = ++this.#lastId
      let cancelLimit = () => {}
      const settle = (answer: ImAnswer) => {
        cancelLimit()
        if (list.delete(id)) done(answer)
      }
      if (limitMs !== undefined) cancelLimit = this.clock.after(limitMs, () => settle({ code: noAnswer }))
      list.set(id, { frame: { id, ...fields }, settle })
      if (isSent) this.tell({ id, ...fields })
    })
  }

  /** Sends a frame that has no answer. It is lost when the socket is. */
  tell(frame: ImFrame): void {
    if (this.#socket?.readyState === socketIsOpen) this.#socket.send(JSON.stringify(frame))
  }

  start(): void {
    if (this.#isStopped) return
    this.#cancelTimer()
    this.#isResting = false
    const socket = this.openSocket(this.url)
    this.#socket = socket
    socket.onopen = () => void this.#greet(socket)
    socket.onmessage = ({ data }) => socket === this.#socket && this.#receive(JSON.parse(String(data)))
    socket.onclose = ({ code }) => socket === this.#socket && this.#lost(code)
    this.#cancelTimer = this.clock.after(greetingLimitMs, () => this.#lost(0))
  }

  async #greet(socket: WebSocket): Promise<void> {
    const isWelcome = await this.owner.greet((op, fields) => this.#askOver(socket, op, fields))
    if (socket !== this.#socket) return
    if (!isWelcome) {
      this.stop()
      return
    }
    this.#isOpen = true
    for (const { frame } of this.#requests.values()) this.tell(frame)
    this.owner.onOpen()
    this.#beat()
  }

  #beat(): void {
    this.#cancelTimer()
    this.#cancelTimer = this.clock.after(heartbeatMs, () => void this.check())
  }

  /** Makes sure now that the socket is alive, or tries at once to get a new one. */
  async check(): Promise<void> {
    if (this.#isStopped) return
    if (!this.#isOpen) {
      // One that is just being opened is left alone.
      if (!this.#socket) this.start()
      return
    }
    this.#cancelTimer()
    const socket = this.#socket
    const { code } = await this.#askOver(socket, 'ping', {}, heartbeatLimitMs)
    if (socket !== this.#socket) return
    if (code === 0) this.#beat()
    else this.#lost(0)
  }

  #receive(frame: ImFrame): void {
    const id = Number(frame.id)
    const request = this.#bound.get(id) ?? this.#requests.get(id)
    if (frame.push) this.owner.onNews(frame)
    if (!request) return
    if (this.#isOpen) this.#failures = 0
    request.settle(frame as ImAnswer)
  }

  #lost(closeCode: number): void {
    this.#drop()
    for (const { settle } of [...this.#bound.values()]) settle({ code: noAnswer })
    // The largest request would be too large each time, and nothing after it would ever get out.
    if (closeCode === frameTooLarge) this.#largestRequest()?.settle({ code: noAnswer })
    const next = this.owner.onLost(closeCode)
    this.#isResting = next === 'rest'
    if (next !== 'retry') return
    const delay = retryDelaysMs[Math.min(this.#failures++, retryDelaysMs.length - 1)] ?? 0
    this.#cancelTimer = this.clock.after(delay, () => this.start())
  }

  #largestRequest(): Request | undefined {
    const size = ({ frame }: Request) => JSON.stringify(frame).length
    return [...this.#requests.values()].sort((a, b) => size(b) - size(a))[0]
  }

  #drop(): void {
    this.#cancelTimer()
    this.#isOpen = false
    const socket = this.#socket
    this.#socket = undefined
    socket?.close()
  }

  /** Ends for good. What still waits is told so. */
  stop(): void {
    if (this.#isStopped) return
    this.#isStopped = true
    this.#drop()
    for (const list of [this.#bound, this.#requests]) {
      for (const { settle } of [...list.values()]) settle({ code: noAnswer })
    }
  }
}
