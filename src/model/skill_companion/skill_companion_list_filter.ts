export const SkillCompanionSortType = {
  onlineFirst: 'ONLINE_FIRST',
  orderCountFirst: 'ORDER_VOLUME_DESC',
  lowPriceFirst: 'PRICE_ASC',
  newcomerFirst: 'NEWCOMER_FIRST',
} as const
export type SkillCompanionSortType = keyof typeof SkillCompanionSortType

export const SkillCompanionGenderFilter = { all: 'ALL', female: 'FEMALE', male: 'MALE' } as const
export type SkillCompanionGenderFilter = keyof typeof SkillCompanionGenderFilter

/** Which companions a list shows, and who comes first. */
export interface SkillCompanionListFilter {
  readonly sort: SkillCompanionSortType
  readonly gender: SkillCompanionGenderFilter
}

export const isSameFilter = (a: SkillCompanionListFilter, b: SkillCompanionListFilter): boolean =>
  a.sort === b.sort && a.gender === b.gender
