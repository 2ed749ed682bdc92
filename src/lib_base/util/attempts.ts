/** One run of a flow that a later run supersedes. */
export interface Attempt {
  /** For the log. */
  readonly number: number
  /** True while no newer attempt has begun and the owner is alive. Ask after every wait. */
  readonly isCurrent: boolean
}

/**
 * Tells, after a wait, whether a flow may still go on.
 *
 *   const attempt = this.loads.begin()
 *   const result = await service.load()
 *   if (!attempt.isCurrent) return
 */
export class Attempts {
  #newest = 0
  readonly #owner: { readonly isAlive: boolean }

  constructor(owner: { readonly isAlive: boolean } = { isAlive: true }) {
    this.#owner = owner
  }

  begin(): Attempt {
    const number = ++this.#newest
    const isCurrent = () => number === this.#newest && this.#owner.isAlive
    return {
      number,
      get isCurrent() {
        return isCurrent()
      },
    }
  }

  /** Makes every running attempt stale. */
  cancel(): void {
    this.#newest++
  }
}
