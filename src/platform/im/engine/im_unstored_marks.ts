import { logger } from '../../../lib_base/log/x_log'
import { type ConversationRow, placeOf, withMark } from './im_rows'
import type { ImMark, ImTransport } from './im_transport'

/**
 * What the user did to conversations and a full device couldn't keep. It holds while the app is open; the next start has
 * it from the service.
 */
export class ImUnstoredMarks {
  readonly #marks = new Map<string, ImMark>()
  /** The places of those that the service has yet to hear. */
  readonly #untold = new Set<string>()

  /** Keeps the mark here if writing it fails. */
  async write(mark: ImMark, write: () => Promise<unknown>): Promise<void> {
    const place = placeOf(mark)
    try {
      await write()
    } catch (error) {
      // Somebody else uses the app by now.
      if ((error as Error | null)?.name === 'InvalidStateError') throw error
      logger.warning(`IM 会话标记存储失败: error=${error}`)
      this.#marks.set(place, { ...mark, marks: { ...this.#marks.get(place)?.marks, ...mark.marks } })
      this.#untold.add(place)
      return
    }
    const known = this.#marks.get(place)
    if (!known) return
    // The user's latest word counts.
    const left = Object.entries(known.marks).filter(([name]) => !(name in mark.marks))
    this.#marks.set(place, { ...known, marks: Object.fromEntries(left) })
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
