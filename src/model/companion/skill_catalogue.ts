import { asRecords, by, jsonRecord, text, texts } from '../../lib_base/util/json_record'

/** A game or service of the catalogue: users take interest in it, companions offer it. */
export class InterestCategoryOption extends jsonRecord({
  id: text('id', 'categoryId', 'category_id'),
  name: text('name', 'label', 'title', 'categoryName'),
  iconUrl: text('iconUrl', 'icon', 'icon_url', 'imageUrl'),
  /** A short word on the tile, such as "手游". */
  tagLabel: text('tagLabel', 'tag', 'tag_label'),
  /** Further words that a search finds it by. */
  keywords: texts(),
}) {
  /** Without an id or a name there is nothing to choose. */
  get isUsable(): boolean {
    return this.id !== '' && this.name !== ''
  }
}

/** The options of an answer that can be chosen. */
export const readUsableOptions = (data: unknown): readonly InterestCategoryOption[] =>
  asRecords(InterestCategoryOption)(data).filter((option) => option.isUsable)

export class SkillGroupOption extends jsonRecord({
  id: text('id', 'categoryId'),
  name: text('name', 'label'),
  skills: by(readUsableOptions),
}) {}

/** The groups with what matches the keyword, by its name or by other words for it. */
export function searchSkillGroups(
  groups: readonly SkillGroupOption[],
  keyword: string,
): readonly SkillGroupOption[] {
  const wanted = keyword.trim().toLowerCase()
  if (wanted === '') return groups
  const matches = ({ name, keywords }: InterestCategoryOption) =>
    [name, ...keywords].some((word) => word.toLowerCase().includes(wanted))
  return groups
    .map((group) => group.copyWith({ skills: group.skills.filter(matches) }))
    .filter(({ skills }) => skills.length > 0)
}

/** A skill of the catalogue that the companion doesn't offer yet. */
export class AddableCompanionSkillOption extends jsonRecord({
  id: text(),
  categoryId: text(),
  skillName: text(),
  iconUrl: text(),
  tagLabel: text(),
}) {}
