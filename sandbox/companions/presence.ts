import { Residents } from '../accounts/residents'
import type { Sandbox } from '../core/sandbox'
import { ImService } from '../im/im_service'

export interface Appearance {
  readonly state: 'online' | 'busy' | 'offline'
  /** Epoch milliseconds; undefined for who was never here. */
  readonly lastActiveAt?: number
}

/** Who is here, and who was here lately. */
export class Presence {
  readonly #residents: Residents
  readonly #im: ImService
  readonly #now: () => number

  constructor(sandbox: Sandbox) {
    this.#residents = sandbox.service(Residents)
    this.#im = sandbox.service(ImService)
    this.#now = sandbox.now
  }

  of(userId: string): Appearance {
    if (this.#im.isOnline(userId)) return { state: 'online', lastActiveAt: this.#now() }
    if (this.#residents.isByHabit(userId)) return this.#habit(userId)
    return { state: 'offline', lastActiveAt: this.#im.lastSeen(userId) }
  }

  /** All who are online or busy, and a few who are away. */
  whoMayBeHere(): ReadonlySet<string> {
    return new Set([...this.#im.online(), ...this.#residents.byHabit()])
  }

  #habit(userId: string): Appearance {
    const state = habitOf(userId)
    const awayMs = state === 'offline' ? (Number(userId) % 50) * 60_000 : 0
    return { state, lastActiveAt: this.#now() - awayMs }
  }
}

/** How residents appear whom nobody plays. */
export const habitOf = (userId: string): Appearance['state'] =>
  (['online', 'busy', 'online', 'offline', 'online'] as const)[Number(userId) % 5] ?? 'online'
