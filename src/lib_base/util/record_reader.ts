import { parseDateTime } from './date_time'
import { parseJson } from './json'

/**
 * Readers of the back end's JSON. Records are read leniently: a reader never fails, it has a default; only the two
 * `require` readers throw, which makes the whole reply unreadable.
 *
 *   readText(pick(map, 'userId', 'user_id', 'id'))
 */

export type JsonMap = Readonly<Record<string, unknown>>

// Values under alternative keys

/** The value under the first of the keys that holds something other than null. */
export function pick(map: JsonMap, ...keys: readonly string[]): unknown {
  return keys.map((key) => map[key]).find(isPresent)
}

/** The value under the first of the keys that the map has, even when that value is null. */
export function pickKey(map: JsonMap, ...keys: readonly string[]): unknown {
  const key = keys.find((each) => Object.hasOwn(map, each))
  return key === undefined ? undefined : map[key]
}

/** The first of the values whose text isn't blank, or ''. */
export function firstText(...values: readonly unknown[]): string {
  return values.map((value) => readText(value)).find((text) => text !== '') ?? ''
}

const isPresent = (value: unknown) => value !== undefined && value !== null

// Maps and lists

export function isMap(value: unknown): value is JsonMap {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

export const asMap = (value: unknown): JsonMap => (isMap(value) ? value : {})

export const asList = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : [])

/** A map as it is or given as JSON text, wrapped as text however often; undefined when it is neither. */
export function readEncodedMap(value: unknown): JsonMap | undefined {
  let decoded = value
  while (typeof decoded === 'string') {
    try {
      decoded = parseJson(decoded)
    } catch {
      return undefined
    }
  }
  return isMap(decoded) ? decoded : undefined
}

/** A nested record; undefined when the value is no map. */
export const readRecord = <T>(value: unknown, read: (map: JsonMap) => T): T | undefined =>
  isMap(value) ? read(value) : undefined

/** The list's maps as records. What is no map is skipped, and so is what `read` gives undefined for. */
export const readRecords = <T>(value: unknown, read: (map: JsonMap) => T | undefined): readonly T[] =>
  asList(value)
    .filter(isMap)
    .flatMap((map) => {
      const record = read(map)
      return record === undefined ? [] : [record]
    })

/** For replies whose data must be a map. */
export function requireMap(value: unknown): JsonMap {
  if (!isMap(value)) throw new TypeError('not an object')
  return value
}

/** For lists that may be absent, but nothing other than a list. */
export function requireList(value: unknown): readonly unknown[] {
  if (isPresent(value) && !Array.isArray(value)) throw new TypeError('not a list')
  return asList(value)
}

// Texts

/** Any value's text as it is; '' for an absent one. */
export function readRawText(value: unknown): string {
  if (!isPresent(value)) return ''
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

/** Any value's text, trimmed; the fallback when nothing is left. */
export const readText = (value: unknown, fallback = ''): string => readRawText(value).trim() || fallback

export const readOptionalText = (value: unknown): string | undefined => readText(value) || undefined

/** Each element's text, blank ones dropped. */
export const readTextList = (value: unknown): readonly string[] =>
  asList(value)
    .map((item) => readText(item))
    .filter((text) => text !== '')

/** A map of texts. Entries whose key or text is blank are dropped. */
export const readTextMap = (value: unknown): Readonly<Record<string, string>> =>
  Object.fromEntries(
    Object.entries(asMap(value))
      .map(([key, item]) => [key.trim(), readText(item)] as const)
      .filter(([key, text]) => key !== '' && text !== ''),
  )

// Numbers

/** An integer unchanged, another number cut, a text only when it is a whole decimal integer. */
export function readOptionalInt(value: unknown): number | undefined {
  if (typeof value === 'number') return Number.isFinite(value) ? Math.trunc(value) : undefined
  if (typeof value !== 'string' || !/^\s*[+-]?\d+\s*$/.test(value)) return undefined
  const number = Number(value)
  return Number.isSafeInteger(number) ? number : undefined
}

export const readInt = (value: unknown, fallback = 0): number => readOptionalInt(value) ?? fallback

/** Like `readOptionalInt`, but a number with a fraction counts as absent. */
export const readOptionalWhole = (value: unknown): number | undefined =>
  typeof value === 'number' && !Number.isInteger(value) ? undefined : readOptionalInt(value)

export function readOptionalReal(value: unknown): number | undefined {
  if (typeof value !== 'number' && typeof value !== 'string') return undefined
  if (typeof value === 'string' && value.trim() === '') return undefined
  const number = Number(value)
  return Number.isFinite(number) ? number : undefined
}

export const readReal = (value: unknown, fallback = 0): number => readOptionalReal(value) ?? fallback

// Truth values

/** Which texts mean yes and no, in lower case. Records differ in this. */
export interface TruthRule {
  readonly yes: readonly string[]
  /** When given, a text in neither list says nothing and the fallback counts; when left out, it means no. */
  readonly no?: readonly string[]
  /** Numbers count by their text: 1 is yes, 2 is as good as any word. Otherwise all but 0 mean yes. */
  readonly numbersAsText?: boolean
}

/** "true", "1"; all else is no. */
export const plainTruth: TruthRule = { yes: ['true', '1'] }
/** "true", "1", "yes", "y"; all else is no. */
export const wideTruth: TruthRule = { yes: ['true', '1', 'yes', 'y'] }
/** "true" and "1" against "false" and "0"; all else says nothing. */
export const strictTruth: TruthRule = { yes: ['true', '1'], no: ['false', '0'] }
/** "true", "1", "yes" against "false", "0", "no"; all else says nothing. */
export const yesNoTruth: TruthRule = { yes: ['true', '1', 'yes'], no: ['false', '0', 'no'] }
/** The same rule, with numbers counting by their text. */
export const byText = (rule: TruthRule): TruthRule => ({ ...rule, numbersAsText: true })

/** Undefined for an absent value, a blank text, and what the rule has no answer for. */
export function readOptionalTruth(value: unknown, rule: TruthRule = wideTruth): boolean | undefined {
  if (typeof value === 'boolean') return value
  if (typeof value === 'number' && !rule.numbersAsText) return value !== 0
  const text = readText(value).toLowerCase()
  if (text === '') return undefined
  if (rule.yes.includes(text)) return true
  return !rule.no || rule.no.includes(text) ? false : undefined
}

export const readTruth = (value: unknown, fallback = false, rule: TruthRule = wideTruth): boolean =>
  readOptionalTruth(value, rule) ?? fallback

// Times

/** The instant of an ISO-8601 text, in epoch milliseconds. Without a zone it is local time. */
export const readOptionalTime = (value: unknown): number | undefined => parseDateTime(readText(value))?.ms

// Enumerations

export interface MemberRule<Name extends string> {
  /** The member's own name counts as well as its wire value. */
  readonly byName?: boolean
  /** Further texts, in upper case, that stand for a member when nothing else matches. */
  readonly aliases?: Readonly<Record<string, Name>>
}

/**
 * The member that a wire value stands for, whatever its case. `members` maps the names to the wire values:
 *
 *   export const Gender = { male: 'MALE', female: 'FEMALE', unknown: 'UNKNOWN' } as const
 *   export type Gender = keyof typeof Gender
 *   readMember(value, Gender, 'unknown', { aliases: { 1: 'male', 2: 'female' } })
 */
export function readMember<Name extends string, Fallback extends NoInfer<Name> | undefined>(
  value: unknown,
  members: Readonly<Record<Name, string>>,
  fallback: Fallback,
  rule: MemberRule<NoInfer<Name>> = {},
): Name | Fallback {
  const text = readText(value).toUpperCase()
  const names = Object.keys(members) as Name[]
  const matches = (name: Name) =>
    members[name].toUpperCase() === text || (rule.byName === true && name.toUpperCase() === text)
  return names.find(matches) ?? rule.aliases?.[text] ?? fallback
}
