import { logger } from '../../../lib_base/log/x_log'
import type { Clock } from '../../clock/clock'
import type { ImMessage } from '../im_message'
import type { ImStore } from './im_store'
import type { ImDelivery } from './im_transport'

const batchSize = 100

export interface ImInboxOwner {
  readonly store: ImStore | undefined
  isKept(message: ImMessage): boolean
  /** They are safe on this device; the service may forget them. */
  acknowledge(seq: number): void
  onMessage(message: ImMessage, offline: boolean): void
}

/** Takes messages in: first they are stored, then the owner hears of them, one by one and in order. */
export class ImInbox {
  readonly #waiting: ImDelivery[] = []
  #isBusy = false
  #isClosed = false

  constructor(
    private readonly owner: ImInboxOwner,
    private readonly clock: Pick<Clock, 'now'>,
  ) {}

  add(deliveries: readonly ImDelivery[]): void {
    this.#waiting.push(...deliveries)
    if (!this.#isBusy) void this.#work()
  }

  close(): void {
    this.#isClosed = true
  }

  async #work(): Promise<void> {
    this.#isBusy = true
    try {
      while (this.#waiting.length > 0 && !this.#isClosed)
        await this.#deliver(this.#waiting.splice(0, batchSize))
    } finally {
      this.#isBusy = false
    }
  }

  async #deliver(batch: readonly ImDelivery[]): Promise<void> {
    const { owner } = this
    const receivedTime = this.clock.now()
    const stamped = batch.map((each) => ({ ...each, message: { ...each.message, receivedTime } }))
    for (const { message, offline = false } of await this.#store(stamped)) {
      if (this.#isClosed) return
      owner.onMessage(message, offline)
    }
  }

  async #store(batch: readonly ImDelivery[]): Promise<readonly ImDelivery[]> {
    const { owner } = this
    // What is never delivered again isn't kept either, such as the many events of a voice room.
    if (batch.every(({ seq }) => seq === undefined)) return batch
    try {
      const fresh = (await owner.store?.receive(batch, (message) => owner.isKept(message))) ?? []
      const last = batch.findLast(({ seq }) => seq !== undefined)?.seq
      if (last !== undefined) owner.acknowledge(last)
      return fresh
    } catch (error) {
      // The device may be full. The user still sees what was written.
      logger.error(`IM 消息存储失败: count=${batch.length}`, { error })
      return batch
    }
  }
}
