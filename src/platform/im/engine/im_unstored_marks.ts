import { logger } from '../../../lib_base/log/x_log'
import type { ImConversationId } from '../im_conversation'
import { type ConversationRow, markOf, placeOf, withMark } from './im_rows'
import type { ImMark, ImTransport } from './im_transport'

/** What the service has to hear, once that is known. */
export type ImNews = ImMark['marks'] | Promise<ImMark['marks']>

/** What the user did to conversations and a full device couldn't keep. It holds while the app is open; the service hears it. */
export class ImUnstoredMarks {
  readonly #marks = new Map<string, ImMark>()
  /** The places of those that the service has yet to hear. */
  readonly #untold = new Set<string>()

  /** Keeps the news here if writing them fails. */
  async write(id: ImConversationId, news: ImNews, write: () => Promise<void>): Promise<void> {
    const [written, told] = await Promise.allSettled([write(), news])
    if (told.status === 'rejected') throw told.reason
    const place = placeOf(id)
    const known = this.#marks.get(place)?.marks
    if (written.status === 'rejected') {
      // Somebody else uses the app by now.
      if (written.reason?.name === 'InvalidStateError') throw written.reason
      logger.warning(`IM 会话标记存储失败: error=${written.reason}`)
      this.#marks.set(place, markOf(id, { ...known, ...told.value }))
      this.#untold.add(place)
    } else if (known) {
      // The user's latest word counts.
      const left = Object.entries(known).filter(([name]) => !(name in told.value))
      this.#marks.set(place, markOf(id, Object.fromEntries(left)))
    }
  }

  applyTo(row: ConversationRow): ConversationRow {
    const mark = this.#marks.get(row.place)
    return mark ? withMark(row, mark) : row
  }

  async tell(service: Pick<ImTransport, 'mark'>): Promise<void> {
    for (const place of this.#untold) {
      const mark = this.#marks.get(place)
      if (mark && !(await service.mark(mark))) return
      // The user may have gone on meanwhile.
      if (this.#marks.get(place) === mark) this.#untold.delete(place)
    }
  }
}
