import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'

/** Whom each user wants to hear nothing from, the latest last. */
export class Blacklist {
  readonly #blocked: Table<readonly string[]>
  readonly #blockersOf

  constructor(sandbox: Sandbox) {
    this.#blocked = sandbox.world.table('blacklist')
    this.#blockersOf = this.#blocked.keyIndex((others) => others)
  }

  of(userId: string): readonly string[] {
    return this.#blocked.get(userId) ?? []
  }

  has(userId: string, other: string): boolean {
    return this.of(userId).includes(other)
  }

  /** Whether one of the two has blocked the other. */
  parts(one: string, other: string): boolean {
    return this.has(one, other) || this.has(other, one)
  }

  /** Whom one isn't shown, and isn't shown to. */
  partedFrom(userId: string): ReadonlySet<string> {
    return new Set([...this.of(userId), ...this.#blockersOf(userId)])
  }

  set(userId: string, other: string, isBlocked: boolean): void {
    const others = this.of(userId).filter((each) => each !== other)
    this.#blocked.set(userId, isBlocked ? [...others, other] : others)
  }
}
