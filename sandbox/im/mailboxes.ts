import { randomUUID } from 'node:crypto'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { isKept, type Message } from './message'

/** A message on its way to one user. The numbers rise by one. */
export interface Delivery {
  readonly seq: number
  readonly message: Message
}

interface Mailbox {
  /** Names the one store, on the one device, that these deliveries continue. */
  readonly store: string
  /** The number of the latest delivery, and of the latest that isn't waiting any more. */
  readonly seq: number
  readonly doneSeq: number
}

/** What became of a message that a user sent. */
interface Sent {
  readonly uid: string
  readonly time: number
}

const QUEUE_LIMIT = 5000
const SENT_LIMIT = 2000
/** How long signals and commands are worth delivering: by then a call has long stopped ringing. */
const SIGNAL_LIMIT_MS = 60_000

/** What waits for each user until the device says that it is stored there. */
export class Mailboxes {
  readonly #boxes: Table<Mailbox>
  /** By the user and the number. */
  readonly #deliveries: Table<Delivery>
  /** By the sender and the sender's own key. */
  readonly #sent: Table<Sent & { readonly id: string; readonly from: string }>
  readonly #sentBy
  readonly #now: () => number

  constructor(sandbox: Sandbox) {
    this.#now = sandbox.now
    this.#boxes = sandbox.world.table('im_mailboxes')
    this.#deliveries = sandbox.world.table('im_deliveries')
    this.#sent = sandbox.world.table('im_sent')
    this.#sentBy = this.#sent.index(({ from }) => from)
  }

  put(userId: string, message: Message): Delivery {
    const { store, seq: lastSeq, doneSeq } = this.#of(userId)
    const seq = lastSeq + 1
    const delivery = { seq, message }
    this.#deliveries.set(`${userId} ${seq}`, delivery)
    const isFull = seq - doneSeq > QUEUE_LIMIT
    if (isFull) this.#deliveries.delete(`${userId} ${doneSeq + 1}`)
    // The message that a full mailbox loses is in the history, from which the device has to start over.
    this.#boxes.set(userId, isFull ? { store: '', seq, doneSeq: doneSeq + 1 } : { store, seq, doneSeq })
    return delivery
  }

  /** Without the signals and commands that have waited for too long. */
  waiting(userId: string): readonly Delivery[] {
    const since = this.#now() - SIGNAL_LIMIT_MS
    return this.#queue(userId).filter(({ message }) => isKept(message) || message.time > since)
  }

  #queue(userId: string): readonly Delivery[] {
    const { seq, doneSeq } = this.#of(userId)
    return Array.from({ length: seq - doneSeq }, (_, at) => doneSeq + 1 + at).flatMap(
      (seq) => this.#deliveries.get(`${userId} ${seq}`) ?? [],
    )
  }

  /** The device has everything up to this number. */
  acknowledge(userId: string, seq: number): void {
    const box = this.#of(userId)
    if (!Number.isSafeInteger(seq) || seq <= box.doneSeq) return
    const waiting = this.#queue(userId)
    for (const delivery of waiting) {
      if (delivery.seq <= seq) this.#deliveries.delete(`${userId} ${delivery.seq}`)
    }
    this.#boxes.set(userId, { ...box, seq: Math.max(box.seq, seq), doneSeq: seq })
    // A device passes over numbers that it had before. One that is ahead gets what waits under later ones.
    if (seq > box.seq) for (const { message } of waiting) this.put(userId, message)
  }

  /** Whether the device's store is the one that the deliveries continue. */
  continues(userId: string, store: string): boolean {
    return store !== '' && this.#of(userId).store === store
  }

  /** Another store takes over: a new device, or one that lost its data. */
  beginStore(userId: string): string {
    const store = randomUUID()
    this.#boxes.set(userId, { ...this.#of(userId), store })
    return store
  }

  hasSent(from: string, key: string): boolean {
    return this.#sent.get(`${from} ${key}`) !== undefined
  }

  /** A message that arrives twice, because its answer was lost, is sent once. */
  once(from: string, key: string, send: () => Message): Sent {
    const id = `${from} ${key}`
    const known = this.#sent.get(id)
    if (known) return known
    const { uid, time } = send()
    this.#sent.set(id, { id, from, uid, time })
    const sent = this.#sentBy(from)
    if (sent.length > SENT_LIMIT) this.#sent.delete(sent[0]?.id ?? '')
    return { uid, time }
  }

  #of(userId: string): Mailbox {
    return this.#boxes.get(userId) ?? { store: '', seq: 0, doneSeq: 0 }
  }
}
