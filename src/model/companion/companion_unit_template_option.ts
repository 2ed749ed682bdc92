import { int, jsonRecord, text } from '../../lib_base/util/json_record'

/** A unit in which a companion sells a service, such as an hour or a match. */
export class CompanionUnitTemplateOption extends jsonRecord({
  id: text(),
  name: text(),
  code: text(),
  sort: int(),
}) {
  toJson() {
    return { ...this }
  }
}
