import { type Clock, systemClock } from '../../platform/clock/clock'
import { HttpError } from '../../platform/http/http_engine'
import { logger } from '../log/x_log'
import { loggableAddress } from '../util/address'
import type { ApiResult } from './api_result'
import type { HttpMethod } from './http_method'
import { fingerprint, timeToken, toToken } from './request_id'

export interface TracedRequest {
  readonly method: HttpMethod
  readonly path: string
  readonly queryParameters?: Readonly<Record<string, unknown>>
  readonly data?: unknown
  readonly requestTraceId?: string
}

const slowMs = 800

/** Query values never reach a log line or a trace id, only the keys. */
const queryKeys = (query: Readonly<Record<string, unknown>> = {}): readonly string[] =>
  Object.keys(query)
    .map((key) => key.trim())
    .filter((key) => key !== '')
    .sort()

/** The id that a request's log lines share with the back end. */
export function requestTraceId(request: TracedRequest, clock: Pick<Clock, 'now'> = systemClock): string {
  const given = toToken(request.requestTraceId ?? '', /[^A-Za-z0-9_.:-]+/g, 96)
  if (given !== '') return given
  const path = toToken(loggableAddress(request.path).toLowerCase(), /[^a-z0-9]+/g, 24) || 'request'
  const query = fingerprint(queryKeys(request.queryParameters).join('|'))
  return `api_${request.method}_${path}_${query}_${timeToken(clock)}`.slice(0, 96)
}

/** The log lines of one request that is sent. */
export class ApiRequestTrace {
  readonly #startedAt: number
  readonly #name: string
  readonly #rest: string

  constructor(
    traceId: string,
    request: TracedRequest,
    isRetry: boolean,
    private readonly clock: Pick<Clock, 'elapsed'>,
  ) {
    this.#startedAt = clock.elapsed()
    this.#name = `traceId=${traceId} method=${request.method.toUpperCase()} path=${loggableAddress(request.path)}`
    const keys = queryKeys(request.queryParameters).join(',') || '-'
    const hasBody = request.data !== undefined && request.data !== null
    this.#rest = `queryKeys=${keys} hasBody=${hasBody} retryAfterUnauthorized=${isRetry}`
    logger.debug(`API 请求开始: ${this.#name} ${this.#rest}`)
  }

  ended({ code, msg = '' }: ApiResult<unknown>): void {
    const elapsedMs = this.#elapsedMs()
    const line = this.#line(elapsedMs, code)
    if (code !== 0) logger.warning(`API 请求业务失败: ${line}${msg.trim() === '' ? '' : ` msg=${msg}`}`)
    else if (elapsedMs < slowMs) logger.debug(`API 请求完成: ${line}`)
    else logger.warning(`API 请求耗时过慢: ${line}`)
  }

  failed(error: unknown): void {
    const line = this.#line(this.#elapsedMs(), '-')
    if (error instanceof HttpError && error.kind === 'cancel') logger.info(`API 请求已取消: ${line}`)
    else logger.error(`API 请求异常: ${line} errorType=${(error as Error).name}`, { error })
  }

  #elapsedMs(): number {
    return Math.floor(this.clock.elapsed() - this.#startedAt)
  }

  #line(elapsedMs: number, code: number | '-'): string {
    return `${this.#name} elapsedMs=${elapsedMs} ${this.#rest} code=${code}`
  }
}
