/*
 * Reads what the face check kit says and sorts it into success, cancelled or failed, with a
 * message for the user. An answer comes as text and is first split into an Answer, while an error
 * already has its code and message apart. Both then go through the same rules, in which an ended
 * session comes before a cancel, and both come before the other codes. Status and message are
 * worked out separately, so a change to the order of one has to be made in the other too.
 */
import { logger } from '../../lib_base/log/x_log'
import { firstText, isMap, pick, readText } from '../../lib_base/util/record_reader'

/** How one run of the face check ended on the phone. The back end has the last word on a success. */
export interface RealPersonFaceVerifyResult {
  readonly status: 'success' | 'cancelled' | 'failed'
  /** For the user. */
  readonly message: string
  /** The check itself has ended: the next try needs a new one. */
  readonly isRetryableInvalid: boolean
}

interface Answer {
  readonly code: string
  readonly reason: string
  readonly message?: string
  /** The kit's own explanation. */
  readonly detail?: string
}

const expired = '当前认证会话已失效，请重新认证'
const cancelled = '你已取消本次认证，准备好后可再次开始'
const unsafe = '当前认证环境异常，请使用真机重新认证'
const refused = '实人认证未通过，请重新认证'
const failed = '实人认证失败，请稍后重试'

/**
 * Only the searched text is put in lower case, so a word with a capital letter in this list or the
 * next would never match.
 */
const expiredWords = ['net_response_invalid', 'response invalid', '会话已失效', '旧会话不可继续']
const cancelledWords = [
  '用户主动退出',
  '用户取消',
  '用户暂不认证',
  '主动退出',
  '暂不认证',
  'user quit',
  'user cancel',
  'cancelled by user',
  'canceled by user',
]

const has = (text: string, words: readonly string[]) => {
  const lower = text.toLowerCase()
  return words.some((word) => lower.includes(word))
}

/**
 * The code is searched as well, since an answer without a comma, such as net_response_invalid,
 * ends up there whole.
 */
const isExpired = ({ code, reason }: Answer) => has(`${code} ${reason}`, expiredWords)
const isCancelled = ({ code, reason }: Answer) =>
  ['1003', 'Z1008'].includes(code.toUpperCase()) || has(reason, cancelledWords)

export const failedWith = (message: string): RealPersonFaceVerifyResult => ({
  status: 'failed',
  message,
  isRetryableInvalid: false,
})

/**
 * Expects trimmed text: a lone blank would get past the check for an empty answer.
 */
export function resultOfAnswer(text: string): RealPersonFaceVerifyResult {
  if (text === '') return failedWith('实人认证结果为空，请稍后重试')
  const answer = readAnswer(text)
  return resultOf(answer, wordsFor(answer))
}

/** The kit has failed, which may still mean that the user has cancelled. */
export function resultOfError(code: string, message: string): RealPersonFaceVerifyResult {
  const answer = { code: code.trim(), reason: message.trim() }
  if (isExpired(answer) || isCancelled(answer)) return resultOf(answer, wordsFor(answer))
  // Without a reason the code isn't put into words: an error with code 206 gets the general
  // failure, while the answer 206 speaks of the phone's environment.
  if (answer.reason === '') return resultOf(answer, failed)
  // Here Z1008 stands within the reason, as in "Z1008: quit". That changes the message only,
  // because statusOf looks for it in the code.
  return resultOf(answer, has(answer.reason, ['z1008']) ? cancelled : wordsFor(answer))
}

/**
 * The message is searched too, because it may come from the kit's detail or message, which
 * isExpired doesn't look at.
 */
function resultOf(answer: Answer, message: string): RealPersonFaceVerifyResult {
  return {
    status: statusOf(answer),
    message,
    isRetryableInvalid: has(`${answer.code} ${answer.reason} ${message}`, expiredWords),
  }
}

function statusOf(answer: Answer): RealPersonFaceVerifyResult['status'] {
  // Has to come before the code: "1000,会话已失效" would be a success otherwise.
  if (isExpired(answer)) return 'failed'
  if (answer.code === '1000') return 'success'
  return isCancelled(answer) ? 'cancelled' : 'failed'
}

function wordsFor(answer: Answer): string {
  const { code, reason, message, detail } = answer
  if (isExpired(answer)) return expired
  if (isCancelled(answer)) return cancelled
  if (code === '206') return unsafe
  if (code === '2006') return detail || refused
  // The kit's most specific text wins. With code 9, message 忙 and reason x, the user reads 忙.
  return firstText(detail, message, reason) || (code === '1000' ? '认证成功' : failed)
}

/** A JSON text, a code, or a code and a reason. */
function readAnswer(text: string): Answer {
  if (text.startsWith('{') && text.endsWith('}')) {
    try {
      const json = JSON.parse(text)
      if (isMap(json)) {
        return {
          code: readText(json.code),
          reason: readText(json.reason),
          message: readText(json.message),
          detail: readText(pick(json, 'retMessageSub', 'ret_message_sub')),
        }
      }
    } catch {
      logger.warning(`阿里云实人认证原始返回 JSON 解析失败: rawResponse=${text}`)
    }
  }
  // Splits at the first comma only, so later ones stay in the reason. "1003,用户取消" gives code 1003
  // and reason 用户取消. JSON that can't be parsed comes here as well.
  const comma = text.indexOf(',')
  if (comma < 0) return { code: text, reason: '' }
  return { code: text.slice(0, comma).trim(), reason: text.slice(comma + 1).trim() }
}
