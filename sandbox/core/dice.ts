import { createHash } from 'node:crypto'

/** Throws that come out the same for the same seed, so that each new world is alike. */
export class Dice {
  #state: number

  constructor(seed: number) {
    this.#state = seed % 2147483647 || 1
  }

  /** Throws that belong to something, such as an order and its buyer. */
  static for(...ids: readonly string[]): Dice {
    const digest = createHash('sha256').update(ids.join(' ')).digest()
    return new Dice(digest.readUInt32BE())
  }

  /** A whole number from `from` up to and with `to`. */
  roll(from: number, to: number): number {
    this.#state = (this.#state * 16807) % 2147483647
    return from + Math.floor(((to - from + 1) * (this.#state - 1)) / 2147483646)
  }

  pick<T>(list: readonly T[]): T {
    return list[this.roll(0, list.length - 1)] as T
  }

  shuffle<T>(list: readonly T[]): T[] {
    return list
      .map((item) => [this.roll(0, 1_000_000), item] as const)
      .sort(([a], [b]) => a - b)
      .map(([, item]) => item)
  }
}
