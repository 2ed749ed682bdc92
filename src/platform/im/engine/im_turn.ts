const lockName = 'im'

/**
 * Of all windows of a device only one speaks to the service: the one that asked last. When its window is gone, however
 * that came, another has its turn again.
 */
export class ImTurn {
  #end = () => {}
  #isTaken = false

  /** The user is at this window: another one that speaks only finishes something. */
  get isUsersOwn(): boolean {
    return document.hasFocus()
  }

  /** Settles when this window has the turn, taken from whichever had it. `onTaken` tells when another one takes it. */
  take(onTaken: () => void): Promise<void> {
    return this.#request({ steal: true }, onTaken)
  }

  /** Settles when the window that took it is gone. */
  wait(): Promise<void> {
    this.end()
    return this.#request({})
  }

  end(): void {
    this.#end()
  }

  /** Whether another window has taken it. The browser is asked something first: its news may still be on their way. */
  async isTaken(): Promise<boolean> {
    await navigator.locks?.query()
    return this.#isTaken
  }

  /** Whether another window waits until this one has gone. */
  async isAwaited(): Promise<boolean> {
    const { pending = [] } = (await navigator.locks?.query()) ?? {}
    return pending.some(({ name }) => name === lockName)
  }

  #request(options: LockOptions, onTaken = () => {}): Promise<void> {
    // Over plain http a browser has no locks. Each window then speaks when it has something to say.
    if (!navigator.locks) return options.steal ? Promise.resolve() : new Promise(() => {})
    let end = () => {}
    const ended = new Promise<void>((done) => {
      end = done
    })
    this.#end = end
    return new Promise((granted) => {
      const hold = () => {
        // A later request has taken its place.
        if (this.#end !== end) return undefined
        this.#isTaken = false
        granted()
        return ended
      }
      // It fails when another window takes the turn, or this one asks for it again.
      navigator.locks.request(lockName, options, hold).catch(() => {
        if (this.#end !== end) return
        this.#isTaken = true
        onTaken()
      })
    })
  }
}
