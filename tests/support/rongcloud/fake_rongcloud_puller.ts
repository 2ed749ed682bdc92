import type { Clock } from '../../../src/platform/clock/clock'

/** How far a pull got; undefined when it failed. */
type Pulled = { readonly time: number; readonly hasMore?: boolean } | undefined

const unknown = -1
const everyMs = 180_000

/**
 * Follows one kind of news, as RongCloud's kit does: the service only rings, and what there is since the last pull is
 * pulled. Where a pull fails, the next ring or the next three minutes make up for it.
 */
export class FakeRongcloudPuller {
  #rings: readonly number[] = []
  #time = unknown
  #isPulling = false
  #stopTimer: (() => void) | undefined

  constructor(
    private readonly clock: Clock,
    private readonly pull: (since: number) => Promise<Pulled>,
  ) {}

  /** Begins with what there is. Until then, and after a reset until a pull has succeeded, rings only count. */
  begin(): void {
    if (this.#time === unknown) this.#time = 0
  }

  ring(time: number): void {
    this.#rings = [...this.#rings, time]
    if (this.#time !== unknown) void this.#run()
  }

  start(): void {
    if (this.#stopTimer) return
    void this.#run()
    this.#stopTimer = this.clock.every(everyMs, () => void this.#run())
  }

  stop(): void {
    this.#stopTimer?.()
    this.#stopTimer = undefined
  }

  reset(): void {
    this.stop()
    this.#rings = []
    this.#time = unknown
  }

  async #run(): Promise<void> {
    if (this.#isPulling) return
    this.#isPulling = true
    const pulled = await this.pull(this.#time)
    this.#isPulling = false
    if (!pulled) return
    const { time, hasMore } = pulled
    this.#time = time
    const isLate = this.#rings.some((ring) => ring > time)
    if (!hasMore) this.#rings = []
    if (hasMore || isLate) await this.#run()
  }
}
