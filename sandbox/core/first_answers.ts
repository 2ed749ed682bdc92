import { createHash } from 'node:crypto'
import type { IncomingMessage } from 'node:http'

/** A browser sends a request again at once; later ones with the same trace id would be the app's own. */
const KEPT_MS = 10_000

interface FirstAnswer {
  readonly since: number
  /** It may still be under way. */
  readonly answer: Promise<unknown>
}

/**
 * When a kept connection closes without an answer, the browser sends the request again by itself, though the back end
 * may have done what it asks for. The second one gets what the first one got, a refusal too.
 */
export class FirstAnswers {
  /** The oldest first. */
  readonly #kept = new Map<string, FirstAnswer>()

  constructor(private readonly now: () => number) {}

  /** Runs `answer` unless this very request has come already. */
  take(request: IncomingMessage, body: object, answer: () => Promise<unknown>): Promise<unknown> {
    const { authorization, 'x-client-trace-id': traceId } = request.headers
    // Who only reads gets what is there now.
    if (!traceId || request.method === 'GET') return answer()
    const now = this.now()
    for (const [key, { since }] of this.#kept) {
      if (now - since <= KEPT_MS) break
      this.#kept.delete(key)
    }
    // The body tells requests apart that only share their trace id.
    const facts = JSON.stringify([authorization, request.method, request.url, traceId, body])
    const key = createHash('sha256').update(facts).digest('base64')
    const first = this.#kept.get(key) ?? { since: now, answer: answer() }
    this.#kept.set(key, first)
    return first.answer
  }
}
