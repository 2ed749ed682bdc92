/*
 * Loads one page of the people who offer a skill, in the order and for the gender that the filter
 * names. It keeps no state between calls, so the caller counts the pages.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import {
  SkillCompanionGenderFilter,
  type SkillCompanionListFilter,
  SkillCompanionSortType,
} from '../../model/skill_companion/skill_companion_list_filter'
import { SkillCompanionListPageResp } from '../../model/skill_companion/skill_companion_list_models'

export interface SkillCompanionListPageReq {
  readonly skillId: string
  readonly skillName: string
  readonly filter: SkillCompanionListFilter
  /** From 1. */
  readonly page: number
}

/** Who offers a skill. It fails with a text for the user. */
export class SkillCompanionApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  fetchPage({
    skillId,
    skillName,
    filter,
    page,
  }: SkillCompanionListPageReq): Promise<SkillCompanionListPageResp> {
    // The size is fixed at 20, so page 3 asks for entries 41 to 60. An empty skillName becomes
    // undefined instead of an empty text. The log shows the filter's own keys, the query what the
    // two tables hold for them.
    return answerOf(this.api, {
      name: '技能陪玩列表请求',
      trace: 'skill_companions',
      about: `skillId=${skillId} page=${page} sort=${filter.sort} gender=${filter.gender}`,
      path: ApiPaths.home.skillCompanions,
      queryParameters: {
        skillId,
        skillName: skillName || undefined,
        page,
        size: 20,
        sort: SkillCompanionSortType[filter.sort],
        gender: SkillCompanionGenderFilter[filter.gender],
      },
      parser: SkillCompanionListPageResp.fromDynamic,
      describe: ({ companions, total }) => `count=${companions.length} total=${total}`,
      fallback: '加载技能陪玩失败',
    })
  }
}
