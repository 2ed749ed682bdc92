import { asMap, pick, readMember, readText } from '../../lib_base/util/record_reader'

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

export const SkillCompanionListRouteArgs = {
  tryParse(args: unknown): SkillCompanionListRouteArgs {
    const map = asMap(args)
    return {
      skillId: readText(pick(map, 'skillId', 'id')),
      skillName: readText(pick(map, 'skillName', 'name', 'title')),
      source: readMember(map.source, SkillCompanionListSource, 'unknown', { byName: true }),
    }
  },

  controllerTag: ({ source, skillId }: SkillCompanionListRouteArgs): string =>
    `skill_companion_list:${SkillCompanionListSource[source]}:${skillId}`,
}
