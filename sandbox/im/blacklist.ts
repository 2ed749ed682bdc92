import type { Sandbox } from '../core/sandbox'
import type { Slice } from '../core/world'

/** Whom each user wants to hear nothing from, the latest last. */
export class Blacklist {
  readonly #slice: Slice<Record<string, string[]>>

  constructor(sandbox: Sandbox) {
    this.#slice = sandbox.world.slice('blacklist', () => ({}))
  }

  of(userId: string): readonly string[] {
    return this.#slice.data[userId] ?? []
  }

  has(userId: string, other: string): boolean {
    return this.of(userId).includes(other)
  }

  set(userId: string, other: string, isBlocked: boolean): void {
    const others = this.of(userId).filter((each) => each !== other)
    this.#slice.data[userId] = isBlocked ? [...others, other] : others
    this.#slice.save()
  }
}
