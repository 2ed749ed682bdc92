/** Readers of the back end's JSON. Records are read leniently: a reader never fails, it has a default. */

export type JsonMap = Readonly<Record<string, unknown>>

export function isMap(value: unknown): value is JsonMap {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

export const asMap = (value: unknown): JsonMap => (isMap(value) ? value : {})

export const asList = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : [])

/** The value under the first of the keys that holds something other than null. */
export function pick(map: JsonMap, ...keys: readonly string[]): unknown {
  for (const key of keys) {
    const value = map[key]
    if (value !== undefined && value !== null) return value
  }
  return undefined
}

/** Any value's text, trimmed; the fallback when nothing is left. */
export function readText(value: unknown, fallback = ''): string {
  if (value === undefined || value === null) return fallback
  const text = (typeof value === 'object' ? JSON.stringify(value) : String(value)).trim()
  return text === '' ? fallback : text
}

/** An integer unchanged, another number cut, a text only when it is a whole decimal integer. */
export function readOptionalInt(value: unknown): number | undefined {
  if (typeof value === 'number') return Number.isFinite(value) ? Math.trunc(value) : undefined
  if (typeof value !== 'string' || !/^\s*[+-]?\d+\s*$/.test(value)) return undefined
  const number = Number(value)
  return Number.isSafeInteger(number) ? number : undefined
}

export const readInt = (value: unknown, fallback = 0): number => readOptionalInt(value) ?? fallback

export function readOptionalReal(value: unknown): number | undefined {
  if (typeof value !== 'number' && typeof value !== 'string') return undefined
  if (typeof value === 'string' && value.trim() === '') return undefined
  const number = Number(value)
  return Number.isFinite(number) ? number : undefined
}

export const readReal = (value: unknown, fallback = 0): number => readOptionalReal(value) ?? fallback

/** How a record reads truth values. What no list names is `other`. */
export interface TruthRule {
  readonly yes: readonly string[]
  readonly no?: readonly string[]
  /** For a text that stands in no list; the fallback when left out. */
  readonly other?: boolean
}

export const plainTruth: TruthRule = { yes: ['true', '1'], other: false }
export const wideTruth: TruthRule = { yes: ['true', '1', 'yes', 'y'], other: false }
/** Only a clear yes or no counts; anything else is the fallback. */
export const strictTruth: TruthRule = { yes: ['true', '1'], no: ['false', '0'] }

/** The fallback serves an absent value and a blank text. */
export function readTruth(value: unknown, fallback = false, rule: TruthRule = wideTruth): boolean {
  if (value === undefined || value === null) return fallback
  if (typeof value === 'boolean') return value
  if (typeof value === 'number') return value !== 0
  const text = readText(value).toLowerCase()
  if (text === '') return fallback
  if (rule.yes.includes(text)) return true
  if (rule.no?.includes(text)) return false
  return rule.other ?? fallback
}

/** Each element's text, blank ones dropped. */
export const readTextList = (value: unknown): readonly string[] =>
  asList(value)
    .map((item) => readText(item))
    .filter((text) => text !== '')
