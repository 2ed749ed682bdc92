import { record } from '../../lib_base/util/record'
import {
  type JsonMap,
  pick,
  readRecords,
  readText,
  readTextList,
  requireList,
} from '../../lib_base/util/record_reader'

/** A game or service of the catalogue: users take interest in it, companions offer it. */
export class InterestCategoryOption extends record<{
  readonly id: string
  readonly name: string
  readonly iconUrl: string
  /** A short word on the tile, such as "手游". */
  readonly tagLabel: string
  /** Further words that a search finds it by. */
  readonly keywords: readonly string[]
}>() {
  static fromJson(json: JsonMap): InterestCategoryOption {
    return new InterestCategoryOption({
      id: readText(pick(json, 'id', 'categoryId', 'category_id')),
      name: readText(pick(json, 'name', 'label', 'title', 'categoryName')),
      iconUrl: readText(pick(json, 'iconUrl', 'icon', 'icon_url', 'imageUrl')),
      tagLabel: readText(pick(json, 'tagLabel', 'tag', 'tag_label')),
      keywords: readTextList(json.keywords),
    })
  }

  /** Without an id or a name there is nothing to choose. */
  get isUsable(): boolean {
    return this.id !== '' && this.name !== ''
  }
}

export class SkillGroupOption extends record<{
  readonly id: string
  readonly name: string
  readonly skills: readonly InterestCategoryOption[]
}>() {
  static fromJson(json: JsonMap): SkillGroupOption {
    return new SkillGroupOption({
      id: readText(pick(json, 'id', 'categoryId')),
      name: readText(pick(json, 'name', 'label')),
      skills: readRecords(requireList(json.skills), InterestCategoryOption.fromJson).filter(
        (skill) => skill.isUsable,
      ),
    })
  }
}
