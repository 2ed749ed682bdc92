import { type Clock, nextMicros } from '../../platform/clock/clock'

/** 32-bit FNV-1a over the text's UTF-16 units, in base 36. */
export function fingerprint(text: string): string {
  let hash = 2166136261
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ text.charCodeAt(at), 16777619)
  return (hash >>> 0).toString(36)
}

/** The text as one word: each run of other characters than the allowed ones becomes a single "_". */
export const toToken = (text: string, others: RegExp, maxLength: number): string =>
  text.trim().replace(others, '_').replace(/_+/g, '_').replace(/^_|_$/g, '').slice(0, maxLength)

/** The time in microseconds in base 36; no two are alike. */
export const timeToken = (clock?: Pick<Clock, 'now'>): string => nextMicros(clock).toString(36)

/** Ids that let the back end recognise a repeated submission. */
export class ClientRequestIdUtil {
  static build(parts: readonly unknown[], prefix: string, clock?: Pick<Clock, 'now'>): string {
    const texts = parts.map((part) => String(part ?? '').trim()).filter((text) => text !== '')
    const token = toToken(prefix.toLowerCase(), /[^a-z0-9_]+/g, 16) || 'req'
    return `${token}_${fingerprint(texts.join('|'))}_${timeToken(clock)}`.slice(0, 80)
  }
}
