import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { ImService } from '../im/im_service'
import { Companions } from './companions'
import { Reviewer } from './reviewer'

const MAX_LENGTH = 250

interface InviteNote {
  readonly content: string
  readonly autoSendEnabled: boolean
  /** Epoch milliseconds. */
  readonly submittedAt: number
  readonly reviewStatus: 'PENDING' | 'MANUAL_PASSED' | 'MANUAL_REJECTED'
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
    this.#notes = sandbox.world.table('invite_notes', { reviewStatus: 'PENDING' })
    this.#sent = sandbox.world.table('sent_invite_notes')
  }

  show(userId: string): object {
    this.#companions.approved(userId)
    const note = this.#reviewed(userId)
    return {
      content: note?.content ?? '',
      autoSendEnabled: note?.autoSendEnabled ?? false,
      reviewStatus: note?.reviewStatus ?? '',
      maxLength: MAX_LENGTH,
    }
  }

  /** The note is reviewed again only when its text is another one. */
  save(userId: string, content: string, autoSendEnabled: boolean): void {
    this.#companions.approved(userId)
    if (content === '') throw new ApiError(400, '请输入小纸条内容')
    if (content.length > MAX_LENGTH) throw new ApiError(400, `小纸条内容最多${MAX_LENGTH}字`)
    const before = this.#notes.get(userId)
    const review =
      before?.content === content
        ? before
        : { submittedAt: this.#sandbox.now(), reviewStatus: 'PENDING' as const }
    this.#notes.set(userId, { ...review, content, autoSendEnabled })
  }

  /** Whose notes wait for a reviewer, and what they say. */
  pending(): readonly { readonly userId: string; readonly content: string }[] {
    return this.#sandbox
      .service(Accounts)
      .all()
      .flatMap(({ userId }) => {
        const note = this.#reviewed(userId)
        return note?.reviewStatus === 'PENDING' ? [{ userId, content: note.content }] : []
      })
  }

  decide(userId: string, isAccepted: boolean): void {
    if (this.#notes.get(userId)?.reviewStatus !== 'PENDING') throw new ApiError(404, '没有等待审核的小纸条')
    this.#notes.update(userId, { reviewStatus: isAccepted ? 'MANUAL_PASSED' : 'MANUAL_REJECTED' })
  }

  /** Somebody looks at a companion's space. They get the note once a day. */
  greet(companionId: string, visitorId: string): void {
    const note = this.#reviewed(companionId)
    if (!note?.autoSendEnabled || note.reviewStatus !== 'MANUAL_PASSED') return
    const [key, today] = [`${companionId} ${visitorId}`, localTime(this.#sandbox.now()).slice(0, 10)]
    if (this.#sent.get(key) === today) return
    const im = this.#sandbox.service(ImService)
    if (!im.canTalk(companionId, visitorId)) return
    this.#sent.set(key, today)
    im.send(companionId, visitorId, { messageType: 'text', text: note.content })
  }

  #reviewed(userId: string): InviteNote | undefined {
    const note = this.#notes.get(userId)
    if (note?.reviewStatus !== 'PENDING') return note
    const objection = this.#sandbox.service(Reviewer).verdictOn(note.content, note.submittedAt)
    if (objection !== undefined) this.decide(userId, objection === '')
    return this.#notes.get(userId)
  }
}
