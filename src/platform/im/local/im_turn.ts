/**
 * Of all windows of a device only one speaks to the service: the one that asked last. When its window is gone, however
 * that came, another has its turn again.
 */
export class ImTurn {
  #end = () => {}

  /** Settles when this window has the turn, taken from whichever had it. */
  take(): Promise<void> {
    return this.#request({ steal: true })
  }

  /** Settles when the window that took it is gone. */
  wait(): Promise<void> {
    this.end()
    return this.#request({})
  }

  end(): void {
    this.#end()
  }

  #request(options: LockOptions): Promise<void> {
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
        granted()
        return ended
      }
      // It fails when another window takes the turn.
      navigator.locks.request('im', options, hold).catch(() => {})
    })
  }
}
