import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'

/** What somebody is looking for, for companions to bid on. */
export interface InviteOrder {
  readonly id: string
  readonly userId: string
  /** In the catalogue. */
  readonly skillId: string
  /** What kind of game, and how good one must be at it; either may be empty. */
  readonly levelOneName: string
  readonly levelTwoName: string
  /** Diamonds for each unit. */
  readonly price: number
  readonly quantity: number
  readonly genderRequirement: 'UNLIMITED' | 'MALE' | 'FEMALE'
  readonly remark: string
  readonly status: 'PUBLISHED' | 'SELECTED' | 'CANCELED' | 'COMPLETED'
  /** Epoch milliseconds. */
  readonly publishedAt: number
  /** Until then a companion must be chosen. */
  readonly expireAt: number
}

/** How long the publisher has to choose. */
const CHOICE_MS = 15 * 60_000

export class InviteOrders {
  readonly #orders: Table<InviteOrder>
  readonly #of
  readonly #now: () => number

  constructor(sandbox: Sandbox) {
    this.#now = sandbox.now
    this.#orders = sandbox.world.table('invite_orders')
    this.#of = this.#orders.index(({ userId }) => userId)
  }

  publish(wish: Omit<InviteOrder, 'id' | 'status' | 'publishedAt' | 'expireAt'>): InviteOrder {
    const id = `invite-${this.#orders.nextNumber()}`
    const publishedAt = this.#now()
    const order = {
      ...wish,
      id,
      status: 'PUBLISHED',
      publishedAt,
      expireAt: publishedAt + CHOICE_MS,
    } as const
    this.#orders.set(id, order)
    return order
  }

  update(id: string, changes: Partial<InviteOrder>): void {
    this.#orders.update(id, changes)
  }

  /** The newest first. */
  of(userId: string): readonly InviteOrder[] {
    return this.#of(userId).toReversed()
  }

  statusOf({ status, expireAt }: InviteOrder): InviteOrder['status'] | 'EXPIRED' {
    return status === 'PUBLISHED' && expireAt <= this.#now() ? 'EXPIRED' : status
  }
}
