import { type Clock, systemClock } from '../../clock/clock'
import { type FromRtcService, RtcClose, type ToRtcService } from './rtc_signals'

const PING_EVERY_MS = 4_000
const UNANSWERED_LIMIT = 2
/** One ping more than it takes to try a new connection. */
const SILENCE_LIMIT = 4
const LONGEST_PAUSE_MS = 3_000
const socketState = { connecting: 0, open: 1 }

export interface RtcLinkEvents {
  /** What to say first, on every connection. */
  hello(): ToRtcService
  onMessage(message: FromRtcService): void
  /** Nothing has come for some time, over whatever connection. It goes on trying. */
  onSilence(): void
  /** The service has ended the stay, with one of the codes of `RtcClose`. */
  onEnd(code: number): void
}

/** The connection to the RTC service. When it drops it comes back by itself. */
export class RtcLink {
  #socket: WebSocket | undefined
  #isClosed = false
  #unanswered = 0
  /** The pings since anything was heard, counted, since a hidden window's timers are slow. */
  #silence = 0
  #pauseMs = 0
  #stopRetry = () => {}
  readonly #stopPings
  readonly #whenOnline = () => this.#connect()

  constructor(
    private readonly url: string,
    private readonly events: RtcLinkEvents,
    private readonly clock: Clock = systemClock,
    private readonly openSocket: (url: string) => WebSocket = (address) => new WebSocket(address),
  ) {
    this.#stopPings = clock.every(PING_EVERY_MS, () => this.#ping())
    globalThis.addEventListener?.('online', this.#whenOnline)
    this.#connect()
  }

  get isOpen(): boolean {
    return this.#socket?.readyState === socketState.open
  }

  /** What can't be sent now is dropped: the next hello says how things are. */
  send(message: ToRtcService): void {
    if (this.isOpen) this.#socket?.send(JSON.stringify(message))
  }

  close(): void {
    this.#isClosed = true
    this.#stopPings()
    globalThis.removeEventListener?.('online', this.#whenOnline)
    this.#drop()
  }

  #connect(): void {
    this.#drop()
    const socket = this.openSocket(this.url)
    this.#socket = socket
    this.#unanswered = 0
    socket.onopen = () => this.send(this.events.hello())
    socket.onmessage = ({ data }) => {
      this.#unanswered = 0
      this.#silence = 0
      this.#pauseMs = 0
      this.events.onMessage(JSON.parse(data))
    }
    socket.onclose = ({ code }) => {
      if (code === RtcClose.tokenRefused || code === RtcClose.removed) {
        this.close()
        this.events.onEnd(code)
      } else this.#retry()
    }
  }

  #retry(): void {
    this.#drop()
    this.#pauseMs = Math.min(LONGEST_PAUSE_MS, this.#pauseMs * 2 || 250)
    this.#stopRetry = this.clock.after(this.#pauseMs, () => this.#connect())
  }

  /** A network that is gone closes no socket; only the silence tells. */
  #ping(): void {
    if (++this.#silence === SILENCE_LIMIT) this.events.onSilence()
    if (this.#socket && ++this.#unanswered > UNANSWERED_LIMIT) this.#retry()
    else this.send({ type: 'ping' })
  }

  #drop(): void {
    this.#stopRetry()
    const socket = this.#socket
    this.#socket = undefined
    if (!socket) return
    socket.onmessage = socket.onclose = null
    const close = () => socket.close(this.#isClosed ? RtcClose.left : RtcClose.replaced)
    // A browser reports it as an error when a socket closes before it has opened.
    if (socket.readyState === socketState.connecting) socket.onopen = close
    else close()
  }
}
