import type { HttpEngine, HttpReply, HttpRequest } from '../../platform/http/http_engine'
import { ApiResult } from '../net/api_result'
import { asMap, type JsonMap } from '../util/record_reader'

export interface FakeCall {
  readonly query: Readonly<Record<string, string>>
  /** The JSON body; an empty map when there is none. */
  readonly body: JsonMap
  readonly request: HttpRequest
}

/** A reply as it comes over the wire, for whoever needs more than an envelope. */
export class RawReply {
  constructor(
    readonly body: string,
    readonly status = 200,
    readonly headers: Readonly<Record<string, string>> = {},
  ) {}
}

/**
 * A back end for tests. An answer is the data of a success, an `ApiResult` for another code, or a `RawReply`; it may
 * come late, and it may throw an `HttpError`.
 *
 *   const http = new FakeHttp().on('GET /api/v1/wallet', () => ({ balance: 5 }))
 *   const client = new ApiClient(http)
 */
export class FakeHttp implements HttpEngine {
  readonly requests: HttpRequest[] = []
  readonly #answers = new Map<string, (call: FakeCall) => unknown>()

  on(route: string, answer: (call: FakeCall) => unknown): this {
    this.#answers.set(route, answer)
    return this
  }

  /** An answer that comes when the test calls the result. */
  late(route: string, answer: (call: FakeCall) => unknown): () => void {
    let isAwaited = false
    let arrive = () => {}
    const arrived = new Promise<void>((done) => {
      arrive = done
    })
    const lateAnswer = async (call: FakeCall) => {
      isAwaited = true
      await arrived
      return answer(call)
    }
    this.on(route, lateAnswer)
    return () => {
      // A request is on its way only once the test has let the client go on: `await settle()`.
      if (!isAwaited && this.#answers.get(route) !== lateAnswer)
        throw new Error(`another answer for ${route} took this one's place before anybody asked`)
      arrive()
    }
  }

  async send(request: HttpRequest): Promise<HttpReply> {
    this.requests.push(request)
    const url = new URL(request.url, 'http://fake')
    const answer = this.#answers.get(`${request.method} ${url.pathname}`)
    if (!answer) throw new Error(`no answer for ${request.method} ${url.pathname}`)
    const body = typeof request.body === 'string' ? asMap(JSON.parse(request.body)) : {}
    const given = await answer({ query: Object.fromEntries(url.searchParams), body, request })
    const { status, headers, body: text } = given instanceof RawReply ? given : envelope(given)
    return { status, headers: new Headers(headers), body: text }
  }

  async download(request: HttpRequest): Promise<HttpReply<Blob>> {
    const reply = await this.send(request)
    const body = new Blob([reply.body])
    request.onProgress?.(body.size, body.size)
    return { ...reply, body }
  }
}

function envelope(answer: unknown): RawReply {
  const { code, data, msg } = answer instanceof ApiResult ? answer : new ApiResult(0, answer, '')
  return new RawReply(JSON.stringify({ code, msg: msg ?? null, data: data ?? null }))
}
