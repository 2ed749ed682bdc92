import type { Clock } from '../../../src/platform/clock/clock'

/** What the kit finds in its page. Whatever it sets off runs by these. */
export interface FakeRongcloudPage {
  readonly clock: Clock
  /** Gets the address that the app has given for the service, if any. */
  readonly openSocket: (server?: string) => WebSocket
  readonly deviceId: string
}

export interface FakeRongcloudListener {
  onConnected(isBack: boolean): void
  onSuspended(code: number): void
  onDisconnected(code: number): void
  onNews(news: Frame): void
}

/** What comes from the service. */
// biome-ignore lint/suspicious/noExplicitAny: only the tests' own service speaks here
export type Frame = Readonly<Record<string, any>>
export type Answer = Frame & { readonly code: number }

const noLine = 30001
const lineIsGone = 30011
const noPong = 30012
const noServer = 35008
const timeout = -1
const kicked = 31010
const kickedCode = 4001
const ownDisconnect = 2
const answerLimitMs = 30_000
const openLimitMs = 5000
const pingMs = 15_000
const retryMs = 5000

type State = 'disconnected' | 'connecting' | 'connected' | 'suspended'

/** Gets and keeps a connection as RongCloud's kit does, with its states and all that is odd about them. */
export class FakeRongcloudConnection {
  userId = ''
  server: string | undefined
  /** When the service let this phone in, by the service's time. */
  connectedAt = 0
  #token = ''
  #state: State = 'disconnected'
  #wasSuspended = false
  #socket: WebSocket | undefined
  #connecting: Promise<number> | undefined
  #cancelRetry = () => {}
  #cancelPing = () => {}
  /** By how much the phone's clock is behind. */
  #behindMs = 0
  #lastId = 0
  readonly #asked = new Map<number, (answer: Answer) => void>()
  readonly #windowId = crypto.randomUUID()

  constructor(
    private readonly page: FakeRongcloudPage,
    private readonly listener: FakeRongcloudListener,
  ) {}

  get #isConnecting(): boolean {
    return this.#state === 'connecting'
  }

  get serverTime(): number {
    return this.page.clock.now() + this.#behindMs
  }

  async connect(token: string): Promise<number> {
    if (this.#state === 'connected') return 0
    if (this.#connecting) return this.#connecting
    this.#token = token
    this.#change('connecting')
    const code = await this.#tryToConnect()
    this.#change(code === 0 ? 'connected' : 'disconnected', code)
    return code
  }

  /** Told while it connects, it waits for that, and takes itself for connected afterwards, until nobody answers. */
  async disconnect(): Promise<void> {
    this.#cancelRetry()
    if (this.#connecting) await this.#connecting
    this.#change('disconnected', ownDisconnect)
    this.#close()
  }

  ask(op: string, request: Frame = {}, limitMs = answerLimitMs): Promise<Answer> {
    const { clock } = this.page
    const socket = this.#socket
    if (!socket) return Promise.resolve({ code: noLine })
    return new Promise((done) => {
      const id = ++this.#lastId
      const end = (answer: Answer) => {
        cancel()
        this.#asked.delete(id)
        done(answer)
      }
      const cancel = clock.after(limitMs, () => end({ code: timeout }))
      this.#asked.set(id, end)
      socket.send(JSON.stringify({ ...request, id, op }))
    })
  }

  #change(state: State, code = 0): void {
    if (this.#state === state) return
    this.#state = state
    if (state === 'connected') {
      void this.#keepAlive()
      this.listener.onConnected(this.#wasSuspended)
    } else if (state === 'suspended') {
      this.#wasSuspended = true
      this.#cancelPing()
      this.listener.onSuspended(code)
    } else if (state === 'disconnected') {
      this.#wasSuspended = false
      this.#cancelPing()
      this.listener.onDisconnected(code)
    }
  }

  async #tryToConnect(): Promise<number> {
    this.#connecting ??= this.#open()
    const code = await this.#connecting
    this.#connecting = undefined
    return code
  }

  /** Once the socket is open, nothing limits the wait for the service's word. */
  #open(): Promise<number> {
    const { clock, openSocket, deviceId } = this.page
    const socket = openSocket(this.server)
    return new Promise((done) => {
      const cancel = clock.after(openLimitMs, () => {
        done(noServer)
        socket.close()
      })
      socket.onopen = () => {
        cancel()
        const token = this.#token
        socket.send(JSON.stringify({ id: 0, op: 'connect', token, deviceId, windowId: this.#windowId }))
      }
      socket.onclose = ({ code }) => {
        cancel()
        done(noServer)
        if (this.#socket === socket) this.#lose(code)
      }
      socket.onmessage = ({ data }) => {
        const frame: Answer = JSON.parse(data)
        if (frame.push) this.listener.onNews(frame)
        else if (frame.id !== 0) this.#asked.get(frame.id)?.(frame)
        else if (frame.code !== 0) {
          done(frame.code)
          socket.close()
        } else {
          this.#socket = socket
          this.userId = frame.userId
          this.connectedAt = frame.time
          this.#behindMs = frame.time - clock.now()
          done(0)
        }
      }
    })
  }

  #lose(closeCode: number): void {
    this.#close()
    if (closeCode === kickedCode) this.#change('disconnected', kicked)
    else this.#comeBack(lineIsGone)
  }

  #close(): void {
    this.#socket?.close()
    this.#socket = undefined
    for (const end of [...this.#asked.values()]) end({ code: lineIsGone })
  }

  #comeBack(reason: number): void {
    this.#change('suspended', reason)
    this.#cancelRetry()
    void this.#retry()
  }

  async #retry(): Promise<void> {
    if (this.#state !== 'suspended') return
    this.#change('connecting')
    const code = await this.#tryToConnect()
    if (code === 0) this.#change('connected')
    else if (code !== noServer) this.#change('disconnected', code)
    else if (this.#isConnecting) {
      this.#change('suspended', code)
      this.#cancelRetry = this.page.clock.after(retryMs, () => void this.#retry())
    }
  }

  /** Two silences in a row, and the line counts as gone. */
  async #keepAlive(silences = 0): Promise<void> {
    const socket = this.#socket
    const { code } = await this.#ping()
    if (this.#state !== 'connected' || this.#socket !== socket) return
    if (code === 0) this.#cancelPing = this.page.clock.after(pingMs, () => void this.#keepAlive())
    else if (silences === 0) await this.#keepAlive(1)
    else {
      this.#close()
      this.#comeBack(noPong)
    }
  }

  /** Without a socket it takes as long as with one that is dead. */
  #ping(): Promise<Answer> {
    if (this.#socket) return this.ask('ping', {}, pingMs)
    return new Promise((done) => {
      this.#cancelPing = this.page.clock.after(pingMs, () => done({ code: timeout }))
    })
  }
}
