export interface Copying<Fields> {
  /** A copy with some fields replaced. A change that is undefined keeps the field. */
  copyWith(changes: Partial<Fields>): this
}

/**
 * The base of an immutable record, whose fields stand in one interface:
 *
 *   class BanInfo extends record<BanInfoFields>() {}
 *   new BanInfo({ banLogin: true, banOrder: false }).copyWith({ banLogin: false })
 */
export function record<Fields extends object>() {
  class ImmutableRecord {
    constructor(fields: Fields) {
      Object.assign(this, fields)
      Object.freeze(this)
    }

    copyWith(changes: Partial<Fields>): this {
      const Record = this.constructor as new (fields: Fields) => this
      return new Record(withChanges(this as unknown as Fields, changes))
    }
  }
  return ImmutableRecord as unknown as new (
    fields: Fields,
  ) => Readonly<Fields> & Copying<Fields>
}

function withChanges<Fields extends object>(fields: Fields, changes: Partial<Fields>): Fields {
  const given = Object.fromEntries(Object.entries(changes).filter(([, value]) => value !== undefined))
  return { ...fields, ...given }
}

/** Nothing in it but blank texts and fields that are not given. */
export const isBlankRecord = (fields: object): boolean =>
  Object.values(fields).every((value) =>
    typeof value === 'string' ? value.trim() === '' : value === undefined,
  )
