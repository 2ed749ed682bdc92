import { randomUUID } from 'node:crypto'
import type { Sandbox } from '../core/sandbox'
import type { Slice } from '../core/world'
import type { Message } from './message'

/** A message on its way to one user. The numbers rise by one. */
export interface Delivery {
  readonly seq: number
  readonly message: Message
}

interface Mailbox {
  /** Names the one store, on the one device, that these deliveries continue. */
  store: string
  seq: number
  queue: Delivery[]
  /** What became of the messages that the user sent, by the sender's own key. */
  readonly sent: Record<string, { readonly uid: string; readonly time: number }>
}

const QUEUE_LIMIT = 5000
const SENT_LIMIT = 2000

/** What waits for each user until the device says that it is stored there. */
export class Mailboxes {
  readonly #slice: Slice<Record<string, Mailbox>>

  constructor(sandbox: Sandbox) {
    this.#slice = sandbox.world.slice('im_mailboxes', () => ({}))
  }

  #of(userId: string): Mailbox {
    const boxes = this.#slice.data
    boxes[userId] ??= { store: '', seq: 0, queue: [], sent: {} }
    return boxes[userId]
  }

  put(userId: string, message: Message): Delivery {
    const box = this.#of(userId)
    const delivery = { seq: ++box.seq, message }
    box.queue.push(delivery)
    if (box.queue.length > QUEUE_LIMIT) {
      // What falls out is in the history, from which the device has to start over.
      box.queue.shift()
      box.store = ''
    }
    this.#slice.save()
    return delivery
  }

  waiting(userId: string): readonly Delivery[] {
    return this.#of(userId).queue
  }

  /** The device has everything up to this number. */
  acknowledge(userId: string, seq: number): void {
    const box = this.#of(userId)
    const waiting = box.queue.findIndex((delivery) => delivery.seq > seq)
    box.queue.splice(0, waiting < 0 ? box.queue.length : waiting)
    this.#slice.save()
  }

  /** Whether the device's store is the one that the deliveries continue. */
  continues(userId: string, store: string): boolean {
    return store !== '' && this.#of(userId).store === store
  }

  /** Another store takes over: a new device, or one that lost its data. */
  beginStore(userId: string): string {
    this.#of(userId).store = randomUUID()
    this.#slice.save()
    return this.#of(userId).store
  }

  /** A message that arrives twice, because its answer was lost, is sent once. */
  once(userId: string, key: string, send: () => Message): { readonly uid: string; readonly time: number } {
    const { sent } = this.#of(userId)
    if (sent[key]) return sent[key]
    const { uid, time } = send()
    sent[key] = { uid, time }
    const [oldest = ''] = Object.keys(sent)
    if (Object.keys(sent).length > SENT_LIMIT) delete sent[oldest]
    this.#slice.save()
    return sent[key]
  }
}
