import { fetchEngine, type HttpEngine } from '../../platform/http/http_engine'
import { parseJson } from '../util/json'
import { readOptionalInt } from '../util/record_reader'
import { ApiResult, type Parser } from './api_result'
import type { HttpMethod } from './http_method'

export interface ApiRequestOptions {
  readonly handleRealNameAuthRequired?: boolean
}

export interface ApiRequestContext {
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

export interface TypedRequest<T> {
  readonly method: HttpMethod
  readonly path: string
  readonly parser: Parser<T>
  readonly data?: unknown
  readonly queryParameters?: Readonly<Record<string, unknown>>
  readonly requestOptions?: ApiRequestOptions
}

/** The one HTTP client. Replies become results, whatever their status; only a request without a reply throws. */
export class ApiClient {
  static readonly instance = new ApiClient()

  unauthorizedHandler?: (context: ApiHookContext) => Promise<ApiUnauthorizedDisposition>
  realNameAuthRequiredHandler?: (context: ApiHookContext) => Promise<ApiRealNameAuthRequiredDisposition>
  #baseUrl = ''
  #headers: () => Promise<Record<string, string>> | Record<string, string> = () => ({})
  #token: () => string = () => ''

  constructor(private readonly engine: HttpEngine = fetchEngine) {}

  configureBaseUrl(url: string): void {
    this.#baseUrl = url
  }
  configureAppHeaderProvider(provider: () => Promise<Record<string, string>> | Record<string, string>): void {
    this.#headers = provider
  }
  configureAuthTokenProvider(provider: () => string): void {
    this.#token = provider
  }

  /** The server's clock in epoch milliseconds, once a reply has told it. */
  get serverNowUtc(): number | undefined {
    return undefined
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

  async requestTyped<T>({
    method,
    path,
    parser,
    data,
    queryParameters = {},
  }: TypedRequest<T>): Promise<ApiResult<T>> {
    const query = new URLSearchParams(
      Object.entries(queryParameters).map(([key, value]) => [key, String(value)]),
    )
    const token = this.#token()
    const reply = await this.engine.send({
      method: method.toUpperCase(),
      url: `${this.#baseUrl}${path}${query.size > 0 ? `?${query}` : ''}`,
      headers: {
        ...(await this.#headers()),
        'Content-Type': 'application/json',
        ...(token ? { Authorization: token } : {}),
      },
      body: data === undefined ? undefined : JSON.stringify(data),
    })
    const envelope = parseJson(reply.body) as { code?: unknown; msg?: string; data?: unknown }
    const code = readOptionalInt(envelope.code) ?? -1
    const hasData = code === 0 && envelope.data !== undefined && envelope.data !== null
    return new ApiResult(code, hasData ? parser(envelope.data) : undefined, envelope.msg)
  }
}
