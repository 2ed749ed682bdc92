import { type Clock, systemClock } from '../../clock/clock'

/** How long to wait for a window that gives way. One that hangs doesn't hold up the others. */
const patienceMs = 10_000
/** How long a connection that a window was getting when it began to hang may still come up. */
const latestMs = 60_000

/**
 * Of all windows of a device only one speaks to the service: the one that asked last. When its window is gone, however
 * that came, another has its turn again.
 */
export class ImTurn {
  #turn: Lock | undefined
  /** Held while this window may have a connection. The service would take one that comes up late for the newer. */
  #line: Lock | undefined
  #lineAskedAt = 0
  #isTaken = false
  #givingWay: unknown

  constructor(private readonly clock: Clock = systemClock) {}

  /** The user is at this window: another one that speaks only finishes something. */
  get isUsersOwn(): boolean {
    return document.hasFocus()
  }

  /** No other window can have a connection, nor still get one. */
  get isAlone(): boolean {
    if (!navigator.locks || this.#line?.isHeld) return true
    return this.#line !== undefined && this.clock.elapsed() - this.#lineAskedAt > latestMs
  }

  /**
   * Settles when this window has the turn, and whichever had it has no connection any more. `giveWay` is called when
   * another window takes the turn, and settles when no connection can come up here.
   */
  async take(giveWay: () => unknown): Promise<void> {
    // Over plain http a browser has no locks. Each window then speaks when it has something to say.
    if (!navigator.locks) return
    await this.#ask({ steal: true }, giveWay)
    await this.#givingWay
    // A window that hangs is waited for once, not with each new connection.
    if (!this.#turn?.isHeld || this.#line) return
    this.#line = new Lock('im line')
    this.#lineAskedAt = this.clock.elapsed()
    const { granted, ended } = this.#line
    await new Promise<void>((goOn) => {
      const cancel = this.clock.after(patienceMs, goOn)
      void Promise.race([granted, ended]).then(goOn).then(cancel)
    })
  }

  /** Settles when the window that took it is gone. */
  wait(): Promise<void> {
    return navigator.locks ? this.#ask() : new Promise(() => {})
  }

  /** `goodbye` settles when no connection can come up here any more. */
  end(goodbye: Promise<void>): void {
    this.#turn?.end()
    void goodbye.then(() => this.#leaveLine())
  }

  /** Whether another window has taken it. The browser is asked something first: its news may still be on their way. */
  async isTaken(): Promise<boolean> {
    await navigator.locks?.query()
    return this.#isTaken
  }

  async #ask(options?: LockOptions, giveWay = (): unknown => undefined): Promise<void> {
    this.#turn?.end()
    this.#turn = new Lock('im', options, () => {
      this.#isTaken = true
      this.#givingWay = Promise.resolve(giveWay()).then(() => this.#leaveLine())
    })
    await this.#turn.granted
    this.#isTaken = false
  }

  #leaveLine(): void {
    this.#line?.end()
    this.#line = undefined
  }
}

/** One of the browser's locks, from the request until it is let go of or another window takes it. */
class Lock {
  isHeld = false
  readonly granted: Promise<void>
  readonly ended: Promise<void>
  #isOver = false
  #letGo = () => {}

  constructor(name: string, options: LockOptions = {}, onTaken = () => {}) {
    this.ended = new Promise((done) => {
      this.#letGo = done
    })
    this.granted = new Promise((done) => {
      const hold = () => {
        if (this.#isOver) return undefined
        this.isHeld = true
        done()
        return this.ended
      }
      navigator.locks.request(name, options, hold).catch(() => {
        this.isHeld = false
        if (!this.#isOver) onTaken()
      })
    })
  }

  end(): void {
    this.#isOver = true
    this.isHeld = false
    this.#letGo()
  }
}
