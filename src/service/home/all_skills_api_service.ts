/*
 * Fetches the groups of skills to choose from and saves the skills the user picked. Saving is
 * answered with the user, which is parsed by the current user service's reader and returned;
 * passing it on is up to the caller.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { asRecords } from '../../lib_base/util/json_record'
import type { UpdateInterestSkillsReq } from '../../model/auth/auth_requests'
import { SkillGroupOption } from '../../model/companion/skill_catalogue'
import { readUser } from '../user/current_user_api_service'

/** The catalogue of skills, and the user's choice of it. Each request fails with a text for the user. */
export class AllSkillsApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  fetchSkillGroups = () =>
    answerOf(this.api, {
      name: '全部技能分组请求',
      trace: 'all_skills_groups',
      path: ApiPaths.catalogues.skillGroups,
      // Groups without an id are dropped during parsing, so the count below is already that of the
      // list returned.
      parser: (data) => asRecords(SkillGroupOption)(data).filter(({ id }) => id !== ''),
      describe: (groups) => `count=${groups.length}`,
      fallback: '获取全部分类失败',
    })

  /**
   * The request's ids are sent as given, and only their number is described.
   */
  updateCommonSkills = (request: UpdateInterestSkillsReq) =>
    answerOf(this.api, {
      method: 'post',
      name: '全部技能更新请求',
      trace: 'all_skills_update',
      about: `count=${request.interestSkillIds.length}`,
      path: ApiPaths.users.updateInterestSkills,
      data: request,
      parser: readUser,
      fallback: '更新常用技能失败',
    })
}
