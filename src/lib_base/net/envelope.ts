import type { HttpReply } from '../../platform/http/http_engine'
import { logger } from '../log/x_log'
import { loggableAddress } from '../util/address'
import { parseJson } from '../util/json'
import { isMap, type JsonMap } from '../util/record_reader'
import { ApiResult, type Parser } from './api_result'

/** Any reply, whatever its status and body, as an envelope whose data nobody has parsed yet. Never throws. */
export function readEnvelope({ status, body }: HttpReply, address: string): ApiResult<unknown> {
  // A gateway may turn an expired login away without a word.
  const isRefusal = status !== 200 && status !== 204 && (body !== '' || status === 401)
  return isRefusal ? readRefusal(status, body, address) : readReply(body)
}

function readReply(body: string): ApiResult<unknown> {
  try {
    const envelope = parseJson(body)
    if (!isMap(envelope)) throw new SyntaxError('the reply is no object')
    const { code = null, msg, data } = envelope
    if (code !== null && typeof code !== 'number') throw new SyntaxError('the code is no number')
    return new ApiResult(
      code === null ? -1 : Math.trunc(code),
      data ?? undefined,
      msg === undefined || msg === null ? undefined : String(msg),
    )
  } catch (error) {
    logger.error('parse api response failed', { error })
    return new ApiResult(-1, undefined, '解析接口响应失败')
  }
}

/** A reply with an error status: only its code and message count, and the status stands in for a missing code. */
function readRefusal(status: number, body: string, address: string): ApiResult<unknown> {
  let text = body
  let map = tryMap(text)
  if (!map) {
    // Some gateways escape the whole object, or quote it once more.
    text = body.replaceAll('\\', '')
    if (text.startsWith("'")) text = text.slice(1, -1)
    map = tryMap(text)
  }
  const { code = status, msg = 'Unknown error' } = map ?? {}
  if (map && Number.isInteger(code) && typeof msg === 'string')
    return new ApiResult(code as number, undefined, msg)
  logger.error(`网络请求异常: statusCode:${status}, uri:${loggableAddress(address)}, error: no envelope`)
  return new ApiResult(status, undefined, `Parse error(${status},${text})`)
}

function tryMap(text: string): JsonMap | undefined {
  try {
    const value = parseJson(text)
    return isMap(value) ? value : undefined
  } catch {
    return undefined
  }
}

/** The parser is asked only for a success with data. One that throws makes the reply unreadable. */
export function mapEnvelope<T>({ code, data, msg }: ApiResult<unknown>, parser: Parser<T>): ApiResult<T> {
  if (code !== 0 || data === undefined) return new ApiResult<T>(code, undefined, msg)
  try {
    return new ApiResult(code, parser(data), msg)
  } catch (error) {
    logger.error('decode typed response failed', { error })
    return new ApiResult<T>(-1, undefined, '解析业务响应失败')
  }
}
