import type { Dice } from '../../sandbox/core/dice'
import { type Clock, systemClock } from '../../src/platform/clock/clock'
import { type HttpEngine, HttpError } from '../../src/platform/http/http_engine'

/** The services as a phone reaches them, by whatever line. */
export interface Services {
  readonly http: HttpEngine
  readonly openSocket: (url: string) => WebSocket
}

export interface LineFaults {
  /** The longest that anything takes, one way. */
  readonly delayMs: number
  /** One request in so many gets no answer. Half of those are done all the same. */
  readonly losesOneIn: number
  /** One message to the phone in so many comes twice. */
  readonly doublesOneIn: number
}

const never = Number.POSITIVE_INFINITY
export const goodLine: LineFaults = { delayMs: 5, losesOneIn: never, doublesOneIn: never }

/**
 * A phone's line to real services, or to those of a test: as slow and as forgetful as the test says. It works with any
 * clock, and the same dice make it do the same again.
 *
 *   const line = new BadLine({ http: fetchEngine, openSocket: (url) => new WebSocket(url) }, dice)
 *   const api = new ApiClient(line.http)
 *   line.faults = { delayMs: 400, losesOneIn: 10, doublesOneIn: 20 }
 *   line.set('cut')
 */
export class BadLine implements Services {
  faults = goodLine
  #state: 'open' | 'cut' | 'dead' = 'open'
  readonly #sockets = new Set<LineSocket>()
  /** What goes on when the dead line is back. */
  #stuck: (() => void)[] = []

  constructor(
    private readonly services: Services,
    private readonly dice: Dice,
    private readonly clock: Clock = systemClock,
  ) {}

  /** Cut: whatever is tried fails at once. Dead: it hangs, and nobody notices until they lose patience. */
  set(state: 'open' | 'cut' | 'dead'): void {
    this.#state = state
    if (state === 'cut') for (const socket of [...this.#sockets]) socket.break()
    if (state !== 'dead') for (const goOn of this.#stuck.splice(0)) goOn()
  }

  get isOpen(): boolean {
    return this.#state === 'open'
  }

  get isCut(): boolean {
    return this.#state === 'cut'
  }

  happensOneIn(count: number): boolean {
    return count !== never && this.dice.roll(1, count) === 1
  }

  /** Calls `arrive` when something has got to the other end of the line. */
  carry(arrive: () => void, delayMs = this.dice.roll(0, this.faults.delayMs)): void {
    this.clock.after(delayMs, () => {
      if (this.#state === 'dead') this.#stuck.push(arrive)
      else arrive()
    })
  }

  readonly http: HttpEngine = {
    send: (request) => this.#ask(() => this.services.http.send(request), request.timeoutMs),
    download: (request) => this.#ask(() => this.services.http.download(request), request.timeoutMs),
  }

  async #ask<T>(send: () => Promise<T>, timeoutMs = 60_000): Promise<T> {
    const isLost = this.happensOneIn(this.faults.losesOneIn)
    const isDone = !isLost || this.dice.roll(0, 1) === 0
    let giveUp = () => {}
    const late = new Promise<never>((_, fail) => {
      if (timeoutMs > 0) giveUp = this.clock.after(timeoutMs, () => fail(new HttpError('receiveTimeout')))
    })
    const answer = async () => {
      await this.#travel()
      const answer = isDone ? await send() : undefined
      await this.#travel()
      if (isLost) throw new HttpError('connectionError')
      return answer as T
    }
    return Promise.race([answer(), late]).finally(giveUp)
  }

  async #travel(): Promise<void> {
    if (!this.isCut) await new Promise<void>((arrive) => this.carry(arrive))
    if (this.isCut) throw new HttpError('connectionError')
  }

  readonly openSocket = (url: string): WebSocket => {
    const socket = new LineSocket(this, () => this.services.openSocket(url))
    this.#sockets.add(socket)
    socket.ended = () => this.#sockets.delete(socket)
    return socket as unknown as WebSocket
  }
}

/** Keeps the order, like every socket. */
class LineSocket {
  readyState = 0
  onopen: (() => void) | null = null
  onmessage: ((event: { readonly data: string }) => void) | null = null
  onclose: ((event: { readonly code: number }) => void) | null = null
  ended = () => {}
  #far: WebSocket | undefined
  /** What is on its way, the first first, to and from the service. */
  readonly #up: (() => void)[] = []
  readonly #down: (() => void)[] = []

  constructor(
    private readonly line: BadLine,
    open: () => WebSocket,
  ) {
    if (line.isCut) line.carry(() => this.break(), 1)
    else this.#pass(this.#up, () => this.#connect(open()))
  }

  #pass(queue: (() => void)[], arrive: () => void): void {
    queue.push(arrive)
    this.line.carry(() => queue.shift()?.())
  }

  #connect(far: WebSocket): void {
    if (this.readyState > 1) {
      far.close()
      return
    }
    this.#far = far
    far.onopen = () =>
      this.#pass(this.#down, () => {
        if (this.readyState > 1) return
        this.readyState = 1
        this.onopen?.()
      })
    far.onmessage = ({ data }) => {
      for (let time = this.line.happensOneIn(this.line.faults.doublesOneIn) ? 2 : 1; time > 0; time--)
        this.#pass(this.#down, () => this.readyState === 1 && this.onmessage?.({ data: String(data) }))
    }
    far.onclose = ({ code }) => this.#pass(this.#down, () => this.#end(code))
  }

  send(text: string): void {
    this.#pass(this.#up, () => this.#far?.readyState === 1 && this.#far.send(text))
  }

  /** The phone has done with it. */
  close(code?: number): void {
    if (this.readyState > 1) return
    this.readyState = 2
    this.#pass(this.#up, () => this.#far?.close(code))
  }

  /** Both ends notice that the other one is gone. */
  break(): void {
    const far = this.#far as (WebSocket & { terminate?(): void }) | undefined
    if (far) far.onclose = null
    if (far?.terminate) far.terminate()
    else far?.close()
    this.#end(1006)
  }

  #end(code: number): void {
    if (this.readyState === 3) return
    this.readyState = 3
    this.ended()
    this.onclose?.({ code })
  }
}
