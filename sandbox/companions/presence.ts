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
    if (this.#residents.isByHabit(userId)) return this.#habit(Number(userId))
    return { state: 'offline', lastActiveAt: this.#im.lastSeen(userId) }
  }

  #habit(number: number): Appearance {
    const state = (['online', 'busy', 'online', 'offline', 'online'] as const)[number % 5] ?? 'online'
    return { state, lastActiveAt: this.#now() - (state === 'offline' ? (number % 50) * 60_000 : 0) }
  }
}
