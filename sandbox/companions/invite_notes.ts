import { ApiError } from '../core/api'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { ImService } from '../im/im_service'
import { Companions } from './companions'
import { objectionTo, REVIEW_MS } from './reviewer'

const MAX_LENGTH = 250

interface InviteNote {
  readonly content: string
  readonly autoSendEnabled: boolean
  /** Epoch milliseconds. */
  readonly submittedAt: number
}

/** What companions let the platform say in their name to whoever looks at their space. */
export class InviteNotes {
  readonly #sandbox: Sandbox
  readonly #companions: Companions
  /** By the companion. */
  readonly #notes: Table<InviteNote>
  /** The day on which a visitor got a companion's note for the last time, by both. */
  readonly #sent: Table<string>

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#companions = sandbox.service(Companions)
    this.#notes = sandbox.world.table('invite_notes')
    this.#sent = sandbox.world.table('sent_invite_notes')
  }

  show(userId: string): object {
    this.#companions.approved(userId)
    const note = this.#notes.get(userId)
    return {
      content: note?.content ?? '',
      autoSendEnabled: note?.autoSendEnabled ?? false,
      reviewStatus: note ? this.#reviewStatus(note) : '',
      maxLength: MAX_LENGTH,
    }
  }

  /** Only another text is reviewed again. */
  save(userId: string, content: string, autoSendEnabled: boolean): void {
    this.#companions.approved(userId)
    if (content === '') throw new ApiError(400, '请输入小纸条内容')
    if (content.length > MAX_LENGTH) throw new ApiError(400, `小纸条内容最多${MAX_LENGTH}字`)
    const before = this.#notes.get(userId)
    const submittedAt = before?.content === content ? before.submittedAt : this.#sandbox.now()
    this.#notes.set(userId, { content, autoSendEnabled, submittedAt })
  }

  /** Somebody looks at a companion's space. They get the note once a day. */
  greet(companionId: string, visitorId: string): void {
    const note = this.#notes.get(companionId)
    if (!note?.autoSendEnabled || this.#reviewStatus(note) !== 'MANUAL_PASSED') return
    const [key, today] = [`${companionId} ${visitorId}`, localTime(this.#sandbox.now()).slice(0, 10)]
    if (this.#sent.get(key) === today) return
    const im = this.#sandbox.service(ImService)
    if (!im.canTalk(companionId, visitorId)) return
    this.#sent.set(key, today)
    im.send(companionId, visitorId, { messageType: 'text', text: note.content })
  }

  #reviewStatus({ content, submittedAt }: InviteNote): string {
    if (submittedAt + REVIEW_MS > this.#sandbox.now()) return 'PENDING'
    return objectionTo(content) ? 'MANUAL_REJECTED' : 'MANUAL_PASSED'
  }
}
