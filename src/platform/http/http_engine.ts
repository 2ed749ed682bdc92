export interface HttpRequest {
  readonly method: string
  readonly url: string
  readonly headers: Readonly<Record<string, string>>
  readonly body?: string | Blob
  readonly signal?: AbortSignal
  readonly timeoutMs?: number
  readonly onProgress?: (received: number, total: number) => void
}

export interface HttpReply {
  readonly status: number
  readonly headers: Headers
  readonly body: string
}

export type HttpErrorKind =
  | 'connectionTimeout'
  | 'sendTimeout'
  | 'receiveTimeout'
  | 'badCertificate'
  | 'badResponse'
  | 'cancel'
  | 'connectionError'
  | 'unknown'

/** A request that got no reply. The kind says why; a reply of any status is no error. */
export class HttpError extends Error {
  override readonly name = 'HttpError'
  constructor(
    readonly kind: HttpErrorKind,
    readonly inner?: unknown,
  ) {
    super(kind)
  }
}

export interface HttpEngine {
  send(request: HttpRequest): Promise<HttpReply>
}

export const fetchEngine: HttpEngine = {
  async send({ method, url, headers, body, signal, timeoutMs = 60_000 }) {
    const timeout = AbortSignal.timeout(timeoutMs)
    try {
      const reply = await fetch(url, {
        method,
        headers,
        body,
        signal: signal ? AbortSignal.any([signal, timeout]) : timeout,
      })
      return { status: reply.status, headers: reply.headers, body: await reply.text() }
    } catch (error) {
      if (signal?.aborted) throw new HttpError('cancel', error)
      throw new HttpError(timeout.aborted ? 'receiveTimeout' : 'connectionError', error)
    }
  },
}
