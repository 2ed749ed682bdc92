import { nextMicros } from '../../platform/clock/clock'
import { logger } from '../log/x_log'
import type { ApiClient, TypedRequest } from './api_client'
import { ApiFailure, type ApiResult, LostAnswer, type Parser } from './api_result'
import { apiResultOf } from './api_result_of'
import { resolveErrorMessage } from './exception_handle'
import type { HttpMethod } from './http_method'

export interface Question<T> extends Omit<TypedRequest<T>, 'method' | 'requestTraceId' | 'parser'> {
  /** Undefined stands for no data. */
  readonly parser: Parser<T | undefined>
  /** "get" when left out. */
  readonly method?: HttpMethod
  /** As the log lines name it: "<name>开始", "<name>成功", "<name>失败". */
  readonly name: string
  /** The start of a trace id that stands in each line and goes with the request. */
  readonly trace?: string
  /** What the lines tell of the request: "userId=7". */
  readonly about?: string
  /** What the last line tells of the answer: "count=3". */
  readonly describe?: (answer: T) => string
  /** How loud a failure is in the log. */
  readonly level?: 'warning' | 'error'
  /** What the user reads when the back end gives no reason of its own. */
  readonly fallback: string
  /** What a success without data means; left out, it is a failure. */
  readonly whenEmpty?: T
}

/** What needs no answer but that it was done. */
export type Order = Omit<Question<void>, 'parser' | 'describe' | 'whenEmpty'>

/**
 * The one way to call an endpoint. It logs, checks, and fails with a text for the user (`ApiFailure`):
 *
 *   fetchSpace = (userId: string) =>
 *     answerOf(this.api, {
 *       name: '陪玩空间请求',
 *       trace: 'companion_space',
 *       path: AppApiConfig.companionSpacePath(userId),
 *       parser: asRecord(CompanionSpaceProfileResp),
 *       fallback: '加载失败，请稍后重试',
 *     })
 *
 * Without a parser nothing but the success counts. What a hook of the client has dealt with is thrown as it is.
 */
export function answerOf<T>(api: ApiClient, question: Question<T>): Promise<T>
export function answerOf(api: ApiClient, order: Order): Promise<void>
export async function answerOf<T>(
  api: ApiClient,
  question: Order & Partial<Question<T>>,
): Promise<T | undefined> {
  const { name, trace, about, describe, level = 'warning', fallback, whenEmpty, ...request } = question
  const requestTraceId = trace && `${trace}_${nextMicros()}`
  const facts = [requestTraceId && `traceId=${requestTraceId}`, about]
  const log = (how: 'info' | 'warning' | 'error', what: string, ...more: readonly (string | undefined)[]) => {
    const told = [...facts, ...more].filter(Boolean).join(' ')
    logger[how](`${name}${what}${told && `: ${told}`}`)
  }

  log('info', '开始')
  const parser: Parser<T | undefined> = question.parser ?? (() => undefined)
  const result = await apiResultOf(api.requestTyped({ method: 'get', ...request, parser, requestTraceId }))
  const answer = result.data ?? whenEmpty
  if (result.code === 0 && (answer !== undefined || !question.parser)) {
    log('info', '成功', answer !== undefined ? describe?.(answer) : undefined)
    return answer
  }
  log(level, '失败', `code=${result.code}`, `msg=${result.msg?.trim() ?? ''}`)
  throw failureOf(result, fallback)
}

/** A refusal; or, when nobody knows whether the back end did it, a lost answer. */
function failureOf({ code, msg, isAnswered }: ApiResult<unknown>, fallback: string): ApiFailure {
  const Failure = isAnswered ? ApiFailure : LostAnswer
  return new Failure(code, resolveErrorMessage(msg, fallback))
}
