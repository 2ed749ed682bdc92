import { HttpError, type HttpErrorKind } from '../../platform/http/http_engine'
import { ApiRealNameAuthRequiredHandledException, ApiUnauthorizedHandledException } from './api_errors'
import { NetError, unknownErrorMessage } from './net_error'

/** Turns whatever was thrown into a code and a message for the user. */
export class ExceptionHandle {
  static handleException(error: unknown): NetError {
    console.debug(String(error))
    return mapKnown(error) ?? new NetError(9999, ExceptionHandle.resolveDisplayMessage(error))
  }

  /** Never empty. The fallback serves errors that have no good text of their own. */
  static resolveDisplayMessage(error: unknown, options: { fallback?: string } = {}): string {
    return mapKnown(error)?.msg ?? showable(rawMessage(error), options.fallback)
  }
}

/** The message for a page: the fallback for an error that says nothing, or only what developers understand. */
export function resolveErrorMessage(error: unknown, fallback: string): string {
  const text = rawMessage(error).replace(/^(Bad state:\s*)+/, '')
  return mapKnown(error)?.msg ?? (text === '' ? fallback : showable(text, fallback))
}

/** The text for a toast; undefined when a hook has dealt with the error and nothing more is to be shown. */
export const errorToastText = (error: unknown, fallback: string): string | undefined =>
  isHandledByHook(error) ? undefined : resolveErrorMessage(error, fallback)

export const isHandledByHook = (error: unknown): boolean =>
  error instanceof ApiUnauthorizedHandledException || error instanceof ApiRealNameAuthRequiredHandledException

const codeOfKind: Readonly<Partial<Record<HttpErrorKind, number>>> = {
  connectionTimeout: 1004,
  sendTimeout: 1005,
  receiveTimeout: 1006,
  badCertificate: 1003,
  badResponse: 1003,
  cancel: 1007,
}

function mapKnown(error: unknown): NetError | undefined {
  if (error === undefined || error === null) return undefined
  if (error instanceof NetError) return error
  if (error instanceof HttpError) {
    const code = codeOfKind[error.kind]
    if (code !== undefined) return NetError.of(code)
    return mapKnown(error.inner) ?? NetError.of(error.kind === 'connectionError' ? 1002 : 9999)
  }
  if (error instanceof SyntaxError) return NetError.of(1001)
  // What an aborted signal and a time limit throw.
  const name = error instanceof Error ? error.name : ''
  if (name === 'TimeoutError') return NetError.of(1006)
  if (name === 'AbortError') return NetError.of(1007)
  return mapText(rawMessage(error))
}

/** Errors of other layers are known by their text; the first row that matches counts. */
const keywords: readonly (readonly [number, readonly string[]])[] = [
  [1004, ['connect timeout', 'connection timed out']],
  [1005, ['send timeout', 'write timed out']],
  [1006, ['receive timeout', 'read timed out', 'timeoutexception', 'request timeout']],
  [
    1002,
    [
      'socketexception',
      'failed host lookup',
      'connection refused',
      'connection reset',
      'network is unreachable',
      'software caused connection abort',
      'xmlhttprequest error',
      'errno =',
      'connection error',
      'handshakeexception',
    ],
  ],
  [1003, ['bad response', 'httpexception', 'bad certificate']],
  [1001, ['formatexception', 'parse error']],
  [1007, ['cancelled', 'canceled', 'request cancelled', 'request canceled']],
]

function mapText(text: string): NetError | undefined {
  const lower = text.toLowerCase()
  const row = keywords.find(([, words]) => words.some((word) => lower.includes(word)))
  return row && NetError.of(row[0])
}

/** What the runtime throws at a mistake in the code or in its use; its texts are for developers. */
const runtimeErrors = [TypeError, RangeError, ReferenceError, SyntaxError, EvalError, URIError, DOMException]

function rawMessage(error: unknown): string {
  if (typeof error === 'string') return normalise(error)
  if (!(error instanceof Error) || runtimeErrors.some((type) => error instanceof type)) return ''
  return normalise(error.message)
}

const normalise = (text: string): string =>
  text
    .trim()
    .replace(/^Exception: /, '')
    .trim()

const developerWords = [
  'bad state:',
  'lateinitializationerror',
  'unsupported operation:',
  'null check operator used',
  'rangeerror',
  'typeerror',
  'assertion failed',
  // What stands for the message of an answer without one.
  'unknown error',
]

const showable = (text: string, fallback = ''): string =>
  isWorthShowing(text) ? text : normalise(fallback) || unknownErrorMessage

function isWorthShowing(text: string): boolean {
  if (text === '' || mapText(text)) return false
  const lower = text.toLowerCase()
  if (developerWords.some((word) => lower.includes(word))) return false
  return /[\u4e00-\u9fff]/.test(text) || (!text.includes('\n') && text.length <= 40)
}
