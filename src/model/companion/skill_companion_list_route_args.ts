/** Where a list of companions was opened from. */
export const SkillCompanionListSource = {
  home: 'home',
  allSkills: 'all_skills',
  search: 'search',
  unknown: 'unknown',
} as const
export type SkillCompanionListSource = keyof typeof SkillCompanionListSource

/** What "/home/skill-companions" lists: who offers one skill. */
export interface SkillCompanionListRouteArgs {
  readonly skillId: string
  readonly skillName: string
  readonly source: SkillCompanionListSource
}
