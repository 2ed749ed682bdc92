import { record } from '../../lib_base/util/record'
import { type JsonMap, readInt, readText } from '../../lib_base/util/record_reader'

/** A unit in which a companion sells a service, such as an hour or a match. */
export class CompanionUnitTemplateOption extends record<{
  readonly id: string
  readonly name: string
  readonly code: string
  readonly sort: number
}>() {
  static fromJson(json: JsonMap): CompanionUnitTemplateOption {
    return new CompanionUnitTemplateOption({
      id: readText(json.id),
      name: readText(json.name),
      code: readText(json.code),
      sort: readInt(json.sort),
    })
  }

  toJson(): JsonMap {
    const { id, name, code, sort } = this
    return { id, name, code, sort }
  }
}
