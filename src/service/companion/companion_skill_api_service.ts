/*
 * Fetches, creates and submits a companion's skills, and lists what can still be added. Two kinds
 * of id run through it: a catalogue id names a skill on offer and goes to `createSkill` and
 * `fetchTemplate`, while a companion skill id names the companion's own and goes to `fetchSkill`
 * and `submitSkill`. The methods describe their requests to `answerOf` and keep nothing between
 * calls.
 */
import { ApiPaths } from '../../config/api_paths'
import { AppApiConfig } from '../../config/app_api_config'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { asRecord, asRecords } from '../../lib_base/util/json_record'
import { CompanionManageSkillItem } from '../../model/companion/companion_manage_overview_resp'
import {
  CompanionSkillDetailResp,
  type UpdateCompanionSkillDetailReq,
} from '../../model/companion/companion_skill_detail_resp'
import { AddableCompanionSkillOption, SkillGroupOption } from '../../model/companion/skill_catalogue'

/**
 * A stored skill, a submitted one and a template are all read as the same detail model, so one
 * editor can work with each of them. `createSkill` gets the shorter list item instead.
 */
const readDetail = asRecord(CompanionSkillDetailResp)
const readItem = asRecord(CompanionManageSkillItem)

/** A companion's own skills, and those they may add. Each request fails with a text for the user. */
export class CompanionSkillApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  fetchSkill = (companionSkillId: string) =>
    answerOf(this.api, {
      name: '陪玩技能详情请求',
      trace: 'companion_skill_detail',
      about: `companionSkillId=${companionSkillId}`,
      path: AppApiConfig.companionManageSkillPath(companionSkillId),
      parser: readDetail,
      describe: countServiceItems,
      fallback: '技能详情加载失败',
    })

  /** A skill that was begun before is given again. */
  createSkill = (catalogSkillId: string) =>
    answerOf(this.api, {
      method: 'post',
      name: '陪玩技能创建请求',
      trace: 'companion_skill_create',
      about: `catalogSkillId=${catalogSkillId.trim()}`,
      path: ApiPaths.companions.skills,
      data: { catalogSkillId: catalogSkillId.trim() },
      parser: readItem,
      // The id noted here comes from the answer and names the companion's own skill, not the
      // catalogue entry that was sent.
      describe: ({ id }) => `skillId=${id}`,
      fallback: '创建技能失败',
    })

  /** Sends the whole skill for review. */
  submitSkill = (
    companionSkillId: string,
    { content, serviceItems, promotionConfig }: UpdateCompanionSkillDetailReq,
  ) =>
    answerOf(this.api, {
      method: 'post',
      name: '陪玩技能详情提交请求',
      trace: 'companion_skill_submit_request',
      about: `companionSkillId=${companionSkillId} serviceItemCount=${serviceItems.length}`,
      path: AppApiConfig.companionManageSkillSubmitPath(companionSkillId),
      data: {
        ...content.toSubmitJson(),
        serviceItems: serviceItems.map((item) => item.toSubmitJson()),
        promotionConfig: promotionConfig.toSubmitJson(),
      },
      parser: readDetail,
      // `about` already holds the number of service items, so the answer is noted by its review
      // status, where `fetchSkill` notes the item count.
      describe: ({ contentReviewStatus }) => `reviewStatus=${contentReviewStatus}`,
      fallback: '保存失败',
    })

  fetchAddableSkills = () =>
    answerOf(this.api, {
      name: '陪玩可添加技能请求',
      trace: 'companion_addable_skills',
      path: ApiPaths.companions.addableSkills,
      // An option without an id couldn't be passed to `createSkill`, so it is dropped after
      // parsing. From the ids 'a', '' and 'b' two options are left, and `describe` gives
      // `count=2`, since it sees the filtered list.
      parser: (data) => asRecords(AddableCompanionSkillOption)(data).filter(({ id }) => id !== ''),
      whenEmpty: [],
      describe: (skills) => `count=${skills.length}`,
      fallback: '可添加技能加载失败',
    })

  fetchSkillGroups = () =>
    answerOf(this.api, {
      name: '陪玩技能分组请求',
      trace: 'companion_skill_groups',
      path: ApiPaths.catalogues.skillGroups,
      // Groups with an empty id are dropped in the same way, so the count below can be smaller
      // than the number the server sent.
      parser: (data) => asRecords(SkillGroupOption)(data).filter(({ id }) => id !== ''),
      whenEmpty: [],
      describe: (groups) => `count=${groups.length}`,
      fallback: '技能分类加载失败',
    })

  /** What a new skill begins with. */
  fetchTemplate = (catalogSkillId: string) =>
    answerOf(this.api, {
      name: '陪玩新增技能详情模板请求',
      trace: 'companion_skill_template',
      about: `catalogSkillId=${catalogSkillId.trim()}`,
      path: AppApiConfig.companionManageSkillTemplatePath(catalogSkillId),
      parser: readDetail,
      describe: countServiceItems,
      fallback: '技能详情模板加载失败',
    })
}

/**
 * The methods above read this name only when they're called, by which time the whole module has
 * been evaluated, so it may stand below the class. Calling one of them while the module is still
 * loading would fail.
 */
const countServiceItems = ({ serviceItems }: CompanionSkillDetailResp) =>
  `serviceItemCount=${serviceItems.length}`
