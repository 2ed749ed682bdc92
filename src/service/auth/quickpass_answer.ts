/*
 * Turns the loosely shaped answers of the one-click kit into a verdict, a message, tokens and a
 * log text. A value may sit at the top level or inside resultData, and under more than one key, so
 * the readers try the places in a fixed order.
 */
import {
  asMap,
  firstText,
  type JsonMap,
  readOptionalInt,
  readOptionalTruth,
  strictTruth,
} from '../../lib_base/util/record_reader'

/** Readers of what the one-click kit answers. */

export const isQuickpassSuccess = (answer: JsonMap | undefined): answer is JsonMap =>
  answer !== undefined && (answer.success === true || readOptionalInt(answer.resultCode) === 100)

export const quickpassMessage = (answer: JsonMap | undefined, fallback: string): string =>
  firstText(answer?.msg, answer?.errorMsg, answer?.message, answer?.resultMsg) || fallback

/**
 * An absent or unreadable value counts as false.
 */
export const quickpassTruth = (value: unknown): boolean => readOptionalTruth(value, strictTruth) ?? false

const inner = (answer: JsonMap): JsonMap => asMap(answer.resultData)

export const prefetchedToken = (answer: JsonMap): string =>
  firstText(answer.token, answer.ydToken, inner(answer).token)

/**
 * Here ydToken goes before token, the reverse of prefetchedToken. With resultData { ydToken:
 * 'own', accessCode: 'code' } the pair is 'own' and 'code'.
 */
export const oneClickTokens = (answer: JsonMap) => ({
  yidunToken: firstText(answer.ydToken, answer.token, inner(answer).ydToken, inner(answer).token),
  accessToken: firstText(answer.accessToken, inner(answer).accessToken, inner(answer).accessCode),
})

/** The answer for a log line: keys that can hold a credential say only that there is one. */
export function loggableAnswer(answer: JsonMap | undefined): string {
  const hidden = /token|accesscode/i
  // The replacer also visits nested keys: { token: 'abc', resultData: { accessCode: '' } } becomes
  // {"token":true,"resultData":{"accessCode":false}}. An undefined answer is written as null.
  return JSON.stringify(answer ?? null, (key, value: unknown) =>
    hidden.test(key) && typeof value !== 'object' ? value !== '' : value,
  )
}
