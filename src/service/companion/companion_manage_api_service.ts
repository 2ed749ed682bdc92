/*
 * Reads and changes a companion's workbench over HTTP: the skills with their order and visibility,
 * the order-taking state, the score and the invite note. Each method describes one request to
 * `answerOf` and returns its promise, and the service keeps no results between calls. Reordering
 * and switching the order-taking state bring back a whole overview, while a visibility change
 * brings back only the one skill.
 */
import { ApiPaths } from '../../config/api_paths'
import { AppApiConfig } from '../../config/app_api_config'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { asRecord } from '../../lib_base/util/json_record'
import { CompanionInviteNoteConfigResp } from '../../model/companion/companion_invite_note_config_resp'
import {
  CompanionManageOverviewResp,
  CompanionManageSkillItem,
} from '../../model/companion/companion_manage_overview_resp'
import { CompanionScoreResp } from '../../model/companion/companion_score_resp'
import { CompanionAcceptOrderStatus } from '../../model/companion/companion_status'

/**
 * These readers are built once and shared by methods whose answers have the same shape, so the
 * overview is parsed alike after a read and after a write.
 */
const readOverview = asRecord(CompanionManageOverviewResp)
const readItem = asRecord(CompanionManageSkillItem)
const readNote = asRecord(CompanionInviteNoteConfigResp)
const countSkills = ({ skills }: CompanionManageOverviewResp) => `skillCount=${skills.length}`

/** What companions see and decide in their workbench. Each request fails with a text for the user. */
export class CompanionManageApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  /**
   * The requests are arrow-function fields, so they keep their `this` when handed on as plain
   * callbacks. `this.api` is read when the function is called.
   */
  fetchOverview = () =>
    answerOf(this.api, {
      name: '陪玩技能管理概览请求',
      trace: 'companion_manage_overview',
      path: ApiPaths.companions.manage,
      parser: readOverview,
      describe: countSkills,
      fallback: '技能管理读取失败',
    })

  /**
   * The position in `ids` is the new order, so the caller passes the list as it should stand. For
   * 'a' and 'b' the `about` text is `order=a,b`.
   */
  reorderSkills = (ids: readonly string[]) =>
    answerOf(this.api, {
      method: 'post',
      name: '陪玩技能管理排序请求',
      trace: 'companion_manage_reorder',
      about: `order=${ids}`,
      path: ApiPaths.companions.reorderSkills,
      data: { companionSkillIds: ids.map((id) => id.trim()) },
      parser: readOverview,
      describe: countSkills,
      fallback: '排序保存失败，请重试',
    })

  changeSkillVisibility = (companionSkillId: string, visible: boolean) =>
    answerOf(this.api, {
      method: 'post',
      name: '陪玩技能管理可见性请求',
      trace: 'companion_manage_visibility',
      about: `skillId=${companionSkillId} visible=${visible}`,
      path: ApiPaths.companions.skillVisibility,
      data: { companionSkillId, visible },
      parser: readItem,
      describe: ({ id }) => `skillId=${id}`,
      fallback: '切换技能状态失败',
    })

  /**
   * The flag picks a key of `CompanionAcceptOrderStatus`, `true` giving 'available', and the value
   * under that key is sent. The state noted by `describe` is the one in the answer, not the one
   * asked for.
   */
  changeAcceptOrderStatus = (enabled: boolean) =>
    answerOf(this.api, {
      method: 'post',
      name: '陪玩技能管理接单状态请求',
      trace: 'companion_manage_accept_order',
      about: `enabled=${enabled}`,
      path: ApiPaths.companions.acceptOrderStatus,
      data: { acceptOrderStatus: CompanionAcceptOrderStatus[enabled ? 'available' : 'unavailable'] },
      parser: readOverview,
      describe: ({ acceptOrderStatus }) => `acceptOrderStatus=${acceptOrderStatus}`,
      fallback: '切换接单状态失败',
    })

  /** The score of one skill; of all when the id is blank. */
  fetchScore = (companionSkillId: string) =>
    answerOf(this.api, {
      name: '陪玩综合评分请求',
      trace: 'companion_score',
      about: `companionSkillId=${companionSkillId}`,
      path: AppApiConfig.companionManageScorePath(companionSkillId),
      parser: asRecord(CompanionScoreResp),
      fallback: '综合评分加载失败',
    })

  fetchInviteNote = () =>
    answerOf(this.api, {
      name: '邀约小纸条请求',
      trace: 'companion_invite_note',
      path: ApiPaths.companions.inviteNote,
      parser: readNote,
      fallback: '邀约小纸条加载失败',
    })

  /**
   * This shares its path with `fetchInviteNote` and differs by the method and body. The note's
   * text is kept out of `about`, which holds only the flag. The answer is the note's settings
   * again, so a caller can take them over without a second read.
   */
  saveInviteNote = (content: string, autoSendEnabled: boolean) =>
    answerOf(this.api, {
      method: 'post',
      name: '邀约小纸条保存请求',
      trace: 'companion_invite_note_save',
      about: `autoSendEnabled=${autoSendEnabled}`,
      path: ApiPaths.companions.inviteNote,
      data: { content, autoSendEnabled },
      parser: readNote,
      fallback: '保存失败',
    })
}
