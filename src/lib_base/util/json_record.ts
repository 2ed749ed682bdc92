import { parseDateTime } from './date_time'
import { type Copying, record } from './record'
import {
  asMap,
  firstText,
  type JsonMap,
  pick,
  readMember,
  readOptionalInt,
  readOptionalReal,
  readOptionalText,
  readOptionalTime,
  readOptionalTruth,
  readOptionalWhole,
  readRecord,
  readRecords,
  readText,
  readTextList,
  requireList,
  requireMap,
  type TruthRule,
  wideTruth,
} from './record_reader'

/**
 * A record that does nothing but read its fields, each written once:
 *
 *   class Spotlight extends jsonRecord({
 *     userId: text('userId', 'user_id'),
 *     nickname: text().or('未知用户'),
 *     price: int().optional,
 *     gender: member(Gender, 'unknown'),
 *     skills: records(Skill),
 *   }) {
 *     get hasUser() { return this.userId !== '' }
 *   }
 *   Spotlight.fromJson(map)
 *
 * A field is read from the first of its keys that holds something; without keys, from its own name. Records whose
 * fields depend on each other extend `record` and write their own `fromJson`, or read such a field with `from`.
 */
export function jsonRecord<const Table extends FieldTable>(table: Table): JsonRecordClass<FieldsOf<Table>> {
  const fields = Object.entries(table)
  class JsonRecord extends record<object>() {
    static fromJson(value: unknown): JsonRecord {
      const json = asMap(value)
      return new this(Object.fromEntries(fields.map(([name, field]) => [name, field.read(json, name)])))
    }
  }
  return JsonRecord as unknown as JsonRecordClass<FieldsOf<Table>>
}

interface JsonRecordClass<Fields> {
  new (fields: Fields): Fields & Copying<Fields>
  /** What is no map reads as an empty one. Pass it on as `asRecord(Class)`, not by its name alone. */
  fromJson<T>(this: new (fields: Fields) => T, json: unknown): T
}

type FieldTable = Readonly<Record<string, Field<unknown>>>
type TypeOf<F> = F extends Field<infer T> ? T : never
type FieldsOf<Table extends FieldTable> = {
  readonly [Name in keyof Table as undefined extends TypeOf<Table[Name]> ? never : Name]: TypeOf<Table[Name]>
} & {
  readonly [Name in keyof Table as undefined extends TypeOf<Table[Name]> ? Name : never]?: TypeOf<Table[Name]>
}

export interface Field<T> {
  readonly read: (json: JsonMap, name: string) => T
}

/** A field that reads the whole map. */
export const from = <T>(read: (json: JsonMap) => T): Field<T> => ({ read })

/** A field whose value may be absent. */
class ValueField<T> implements Field<T> {
  constructor(
    private readonly readValue: (value: unknown) => T | undefined,
    private readonly keys: readonly string[],
    private readonly fallback: T,
  ) {}

  read = (json: JsonMap, name: string): T =>
    this.readValue(pick(json, ...(this.keys.length > 0 ? this.keys : [name]))) ?? this.fallback

  or(fallback: T): ValueField<T> {
    return new ValueField(this.readValue, this.keys, fallback)
  }

  get optional(): Field<T | undefined> {
    return new ValueField<T | undefined>(this.readValue, this.keys, undefined)
  }
}

type Keys = readonly string[]

/** With a reader of one's own, which is asked for an absent value too. */
export const by = <T>(read: (value: unknown) => T, ...keys: Keys) =>
  new ValueField<T>(read, keys, read(undefined))

export const text = (...keys: Keys) => new ValueField<string>(readOptionalText, keys, '')
/** The first of the keys whose text isn't blank. */
export const anyText = (...keys: Keys) => from((json) => firstText(...keys.map((key) => json[key])))
export const texts = (...keys: Keys) => new ValueField(readTextList, keys, [])
/** A fraction is cut off. */
export const int = (...keys: Keys) => new ValueField<number>(readOptionalInt, keys, 0)
/** A fraction makes it absent. */
export const whole = (...keys: Keys) => new ValueField<number>(readOptionalWhole, keys, 0)
export const real = (...keys: Keys) => new ValueField<number>(readOptionalReal, keys, 0)
/** Epoch milliseconds. */
export const time = (...keys: Keys) => new ValueField<number>(readOptionalTime, keys, 0).optional
/** A time that is shown as it was written. */
export const dateTime = (...keys: Keys) => by((value) => parseDateTime(readText(value)), ...keys)
export const truth = (...keys: Keys) => truthBy(wideTruth, ...keys)
export const truthBy = (rule: TruthRule, ...keys: Keys) =>
  new ValueField<boolean>((value) => readOptionalTruth(value, rule), keys, false)

export const member = <Name extends string>(
  members: Readonly<Record<Name, string>>,
  fallback: NoInfer<Name>,
  ...keys: Keys
) => new ValueField<Name>((value) => readMember(value, members, undefined), keys, fallback)

/** Any class of records with a `fromJson`. */
export interface JsonClass<T> {
  new (fields: never): T
  readonly fromJson: unknown
}

export const readAs = <T>(Class: JsonClass<T>, json: JsonMap): T =>
  (Class as unknown as { fromJson(json: JsonMap): T }).fromJson(json)

export const child = <T>(Class: JsonClass<T>, ...keys: Keys) =>
  new ValueField<T | undefined>((value) => readRecord(value, (json) => readAs(Class, json)), keys, undefined)
/** What is no map in the list is skipped. */
export const records = <T>(Class: JsonClass<T>, ...keys: Keys) =>
  new ValueField<readonly T[]>((value) => readRecords(value, (json) => readAs(Class, json)), keys, [])
/** The same, but what is no list makes the whole answer unreadable. */
export const recordsOrFail = <T>(Class: JsonClass<T>, ...keys: Keys) =>
  by((value): readonly T[] => asRecords(Class)(value), ...keys)

// Parsers of answers

/** An answer that must be a map. */
export const asRecord =
  <T>(Class: JsonClass<T>) =>
  (data: unknown): T =>
    readAs(Class, requireMap(data))

/**
 * An answer with a price that is about to be paid. A record reads one that is missing or unreadable as 0; here it makes
 * the whole answer unreadable.
 */
export const asPriced =
  <T>(Class: JsonClass<T>, price: keyof T & string) =>
  (data: unknown): T => {
    const json = requireMap(data)
    if (readOptionalInt(json[price]) === undefined) throw new TypeError(`no readable ${price}`)
    return readAs(Class, json)
  }

/** An answer that must be a list. */
export const asRecords =
  <T>(Class: JsonClass<T>) =>
  (data: unknown): readonly T[] =>
    readRecords(requireList(data), (json) => readAs(Class, json))

// Requests

/** The texts that say something, trimmed: a request leaves out the others. */
export const unlessBlank = (fields: Readonly<Record<string, string | undefined>>): JsonMap =>
  Object.fromEntries(
    Object.entries(fields).flatMap(([key, value]) => (value?.trim() ? [[key, value.trim()]] : [])),
  )
