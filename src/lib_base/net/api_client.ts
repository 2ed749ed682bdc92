import { type Clock, systemClock } from '../../platform/clock/clock'
import { fetchEngine, type HttpEngine } from '../../platform/http/http_engine'
import { logger } from '../log/x_log'
import { loggableAddress } from '../util/address'
import { ApiRealNameAuthRequiredHandledException, ApiUnauthorizedHandledException } from './api_errors'
import { ApiRequestTrace, requestTraceId } from './api_request_trace'
import type { ApiResult, Parser } from './api_result'
import { AskedAhead } from './asked_ahead'
import { mapEnvelope, readEnvelope } from './envelope'
import type { HttpMethod } from './http_method'
import { ServerClock } from './server_clock'

export interface ApiRequestOptions {
  /** False for requests that are part of the real-name verification itself. */
  readonly handleRealNameAuthRequired?: boolean
}

export interface ApiRequestContext {
  /** As log lines may show it. */
  readonly path: string
  readonly traceId: string
  /** The token that the request was sent with. */
  readonly token: string
}

export interface ApiHookContext {
  readonly request: ApiRequestContext
  readonly result: ApiResult<unknown>
}

export type ApiUnauthorizedDisposition = 'retry' | 'consume' | 'passthrough'
export type ApiRealNameAuthRequiredDisposition = 'consume' | 'passthrough'

export type HeaderProvider = () => Promise<Record<string, string>> | Record<string, string>

export interface TypedRequest<T> {
  readonly method: HttpMethod
  readonly path: string
  readonly parser: Parser<T>
  /** The JSON body. */
  readonly data?: unknown
  /** What is undefined or null is left out. */
  readonly queryParameters?: Readonly<Record<string, unknown>>
  readonly requestOptions?: ApiRequestOptions
  readonly requestTraceId?: string
}

type SentRequest = Omit<TypedRequest<unknown>, 'queryParameters' | 'parser'> & {
  readonly queryParameters: Readonly<Record<string, string>>
}

const unauthorizedCodes = [401, 1001, 4010]
const realNameCode = 1012

/** The one HTTP client. Replies become results, whatever their status; only a request without a reply throws. */
export class ApiClient {
  static readonly instance = new ApiClient()

  unauthorizedHandler?: (context: ApiHookContext) => Promise<ApiUnauthorizedDisposition>
  realNameAuthRequiredHandler?: (context: ApiHookContext) => Promise<ApiRealNameAuthRequiredDisposition>
  readonly #engine: HttpEngine
  readonly #clock: Clock
  readonly #serverClock: ServerClock
  readonly #ahead: AskedAhead<ApiHookContext>
  #baseUrl = ''
  #headers: HeaderProvider = () => ({})
  #token: () => string = () => ''

  constructor(engine: HttpEngine = fetchEngine, clock: Clock = systemClock) {
    this.#engine = engine
    this.#clock = clock
    this.#serverClock = new ServerClock(clock)
    this.#ahead = new AskedAhead(clock)
  }

  configureBaseUrl(url: string): void {
    this.#baseUrl = url
  }
  configureAppHeaderProvider(provider: HeaderProvider): void {
    this.#headers = provider
  }
  configureAuthTokenProvider(provider: () => string): void {
    this.#token = provider
  }

  /** The server's clock in epoch milliseconds, once a reply has told it. */
  get serverNowUtc(): number | undefined {
    return this.#serverClock.now
  }

  getTyped<T>(
    path: string,
    parser: Parser<T>,
    options: { queryParameters?: Readonly<Record<string, unknown>> } = {},
  ) {
    return this.requestTyped({ method: 'get', path, parser, ...options })
  }
  postTyped<T>(
    path: string,
    parser: Parser<T>,
    options: { data?: unknown; requestOptions?: ApiRequestOptions } = {},
  ) {
    return this.requestTyped({ method: 'post', path, parser, ...options })
  }
  patchTyped<T>(path: string, data: unknown, parser: Parser<T>) {
    return this.requestTyped({ method: 'patch', path, parser, data })
  }
  deleteTyped<T>(path: string, parser: Parser<T>) {
    return this.requestTyped({ method: 'delete', path, parser })
  }

  /** Asks for what a page will ask for as soon as it opens. That page's own request takes this answer. */
  askAhead({ path, queryParameters }: Pick<TypedRequest<unknown>, 'path' | 'queryParameters'>): void {
    const request = { method: 'get', path, queryParameters: withoutAbsent(queryParameters) } as const
    const sent = this.#send(request, requestTraceId(request, this.#clock), false)
    this.#ahead.add(this.#urlOf(request), this.#token().trim(), sent)
  }

  async requestTyped<T>(given: TypedRequest<T>): Promise<ApiResult<T>> {
    const request = { ...given, queryParameters: withoutAbsent(given.queryParameters) }
    const traceId = requestTraceId(request, this.#clock)
    const send = () => this.#send(request, traceId, false)
    const unlessLost = (early: ApiHookContext) => (early.result.isAnswered ? early : send())
    const ahead = request.method === 'get' && this.#ahead.take(this.#urlOf(request), this.#token().trim())
    let sent = await (ahead ? ahead.then(unlessLost, send) : send())
    if ((await this.#askUnauthorizedHook(sent)) === 'retry') sent = await this.#send(request, traceId, true)
    if (request.requestOptions?.handleRealNameAuthRequired !== false) await this.#askRealNameHook(sent)
    return mapEnvelope(sent.result, request.parser)
  }

  async #send(request: SentRequest, traceId: string, isRetry: boolean): Promise<ApiHookContext> {
    const { method, path, data } = request
    const trace = new ApiRequestTrace(traceId, request, isRetry, this.#clock)
    const url = this.#urlOf(request)
    // Read before the wait below: what is asked just before a logout comes from who was signed in.
    const token = this.#token().trim()
    try {
      const headers = await this.#commonHeaders(traceId)
      if (token !== '') headers.Authorization = token
      const body = data === undefined || data === null ? undefined : JSON.stringify(data)
      const reply = await this.#engine.send({ method: method.toUpperCase(), url, headers, body })
      this.#serverClock.sync(reply.headers.get('date'))
      const result = readEnvelope(reply, url)
      trace.ended(result)
      return { request: { path: loggableAddress(path), traceId, token }, result }
    } catch (error) {
      trace.failed(error)
      throw error
    }
  }

  #urlOf({ path, queryParameters }: SentRequest): string {
    const query = String(new URLSearchParams(queryParameters))
    return `${this.#baseUrl}${path}${query && `?${query}`}`
  }

  async #commonHeaders(traceId: string): Promise<Record<string, string>> {
    const own = { 'Content-Type': 'application/json', 'X-Client-Trace-Id': traceId }
    const taken = new Set(Object.keys(own).map((name) => name.toLowerCase()))
    let common: Record<string, string> = {}
    try {
      common = await this.#headers()
    } catch {
      // The request goes out without the common headers.
    }
    const entries = Object.entries(common)
      .map(([name, value]) => [name.trim(), String(value ?? '').trim()] as const)
      .filter(([name, value]) => name !== '' && value !== '' && !taken.has(name.toLowerCase()))
    return { ...own, ...Object.fromEntries(entries) }
  }

  async #askUnauthorizedHook(sent: ApiHookContext): Promise<ApiUnauthorizedDisposition> {
    if (!this.unauthorizedHandler || !unauthorizedCodes.includes(sent.result.code)) return 'passthrough'
    let answer: ApiUnauthorizedDisposition = 'passthrough'
    try {
      answer = await this.unauthorizedHandler(sent)
    } catch (error) {
      logger.error('handle business unauthorized failed', { error })
    }
    if (answer === 'consume') throw new ApiUnauthorizedHandledException()
    return answer
  }

  async #askRealNameHook(sent: ApiHookContext): Promise<void> {
    const { request, result } = sent
    if (!this.realNameAuthRequiredHandler || result.code !== realNameCode) return
    let answer: ApiRealNameAuthRequiredDisposition = 'passthrough'
    try {
      answer = await this.realNameAuthRequiredHandler(sent)
    } catch (error) {
      const line = `traceId=${request.traceId}, path=${request.path}, code=${result.code}`
      logger.error(`统一实名认证引导处理失败: ${line}`, { error })
    }
    if (answer === 'consume') throw new ApiRealNameAuthRequiredHandledException()
  }
}

const withoutAbsent = (query: Readonly<Record<string, unknown>> = {}): Record<string, string> =>
  Object.fromEntries(
    Object.entries(query)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([key, value]) => [key, String(value)]),
  )
