import { askBeforeLeaving } from '../host/app_host'

export interface HttpRequest {
  readonly method: string
  readonly url: string
  readonly headers: Readonly<Record<string, string>>
  readonly body?: string | Blob
  readonly signal?: AbortSignal
  /** The longest wait for the reply's head and for each further piece of its body. 0 means no limit. */
  readonly timeoutMs?: number
  /** How much of the reply has come; the total is 0 when unknown. */
  readonly onProgress?: (received: number, total: number) => void
}

export interface HttpReply<Body = string> {
  readonly status: number
  readonly headers: Headers
  readonly body: Body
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
  /** The reply's body is read as text. */
  send(request: HttpRequest): Promise<HttpReply>
  /** The reply's body is kept as it came. */
  download(request: HttpRequest): Promise<HttpReply<Blob>>
}

export const fetchEngine: HttpEngine = {
  async send(request) {
    // Where answers are kept, Chromium lets a question wait 20 seconds for the same one that got lost on a dead line.
    // Not with a file: browsers add `Cache-Control: no-cache`, which its store keeps and tells all who load the file.
    const reply = await load(request, request.body instanceof Blob ? 'default' : 'no-store')
    return { ...reply, body: await reply.body.text() }
  },
  download: (request) => load(request, 'default'),
}

async function load(
  { method, url, headers, body, signal, timeoutMs = 60_000, onProgress }: HttpRequest,
  cache: RequestCache,
): Promise<HttpReply<Blob>> {
  const timeout = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const restartTimer = () => {
    clearTimeout(timer)
    if (timeoutMs > 0) timer = setTimeout(() => timeout.abort(), timeoutMs)
  }
  restartTimer()
  const endUpload = body instanceof Blob ? askBeforeLeaving() : undefined
  try {
    const reply = await fetch(url, {
      method,
      headers,
      body,
      cache,
      signal: signal ? AbortSignal.any([signal, timeout.signal]) : timeout.signal,
    })
    const total = Number(reply.headers.get('content-length') ?? 0)
    const pieces: Uint8Array<ArrayBuffer>[] = []
    let received = 0
    const reader = reply.body?.getReader()
    for (let next = await reader?.read(); next && !next.done; next = await reader?.read()) {
      restartTimer()
      pieces.push(next.value)
      received += next.value.length
      onProgress?.(received, total)
    }
    const type = reply.headers.get('content-type') ?? ''
    return { status: reply.status, headers: reply.headers, body: new Blob(pieces, { type }) }
  } catch (error) {
    if (signal?.aborted) throw new HttpError('cancel', error)
    throw new HttpError(timeout.signal.aborted ? 'receiveTimeout' : 'connectionError', error)
  } finally {
    clearTimeout(timer)
    endUpload?.()
  }
}
