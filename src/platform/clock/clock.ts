/** Time and timers. Controllers and managers take one through their constructor; tests pass a fake. */
export interface Clock {
  /** Milliseconds since the epoch. */
  now(): number
  /** Milliseconds that never go back, for measuring. */
  elapsed(): number
  /** Runs once after the delay. The result cancels it. */
  after(ms: number, run: () => void): () => void
  every(ms: number, run: () => void): () => void
  /** Runs at the end of the next frame, also in a hidden window. */
  afterFrame(run: () => void): () => void
}

export const systemClock: Clock = {
  now: () => Date.now(),
  elapsed: () => performance.now(),
  after(ms, run) {
    const timer = setTimeout(run, ms)
    return () => clearTimeout(timer)
  },
  every(ms, run) {
    const timer = setInterval(run, ms)
    return () => clearInterval(timer)
  },
  afterFrame(run) {
    const timer = setTimeout(run, 16)
    return () => clearTimeout(timer)
  },
}

let lastMicros = 0

/** Microseconds since the epoch, larger at every call, so that ids built from them never collide. */
export function nextMicros(clock: Pick<Clock, 'now'> = systemClock): number {
  lastMicros = Math.max(lastMicros + 1, Math.floor(clock.now() * 1000))
  return lastMicros
}
