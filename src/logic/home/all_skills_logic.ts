/*
 * Keeps the skill catalogue, a search over it and the user's short list of common skills. Stored
 * ids and a draft are held apart: the draft exists only while editing, and the selection is read
 * from it first. Taps change the draft; cancelling drops it, and saving sends it and takes over
 * the ids that the back end answers. Loading the catalogue trims both lists to the skills it
 * contains.
 */
import { batch } from '@preact/signals'
import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { TextController } from '../../lib_base/controller/text_controller'
import { UserAction } from '../../lib_base/controller/user_action'
import { logger } from '../../lib_base/log/x_log'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { UserManager } from '../../manager/user/user_manager'
import {
  type InterestCategoryOption,
  type SkillGroupOption,
  searchSkillGroups,
} from '../../model/companion/skill_catalogue'
import { openSkillCompanions } from '../../service/companion/open_companion_pages'
import { AllSkillsApiService } from '../../service/home/all_skills_api_service'

const mostCommonSkills = 12

export interface AllSkillsLogicOptions {
  readonly service?: Pick<AllSkillsApiService, 'fetchSkillGroups' | 'updateCommonSkills'>
  readonly users?: UserManager
}

/** Everything that companions offer, and what the user wants to find again quickly. */
export class AllSkillsLogic extends BaseLogic {
  @reactive accessor skillGroups: readonly SkillGroupOption[] = []
  /** What is being chosen; undefined while nothing is. */
  @reactive private accessor draftSkillIds: readonly string[] | undefined
  @reactive private accessor commonSkillIds: readonly string[]
  readonly keyword = new TextController()
  readonly #service: Pick<AllSkillsApiService, 'fetchSkillGroups' | 'updateCommonSkills'>
  readonly #users: UserManager
  readonly #saving = new UserAction(this, {
    fallback: '更新常用技能失败',
    afterClose: 'tell',
    log: '全部技能保存失败',
  })

  constructor({
    service = new AllSkillsApiService(),
    users = registry.find(UserManager),
  }: AllSkillsLogicOptions = {}) {
    super()
    this.#service = service
    this.#users = users
    // Not filtered yet, as there is no catalogue to compare with; loadSkillGroups does that.
    this.commonSkillIds = users.user.interestSkillIds
  }

  protected override onInit(): void {
    super.onInit()
    void this.loadSkillGroups()
  }

  loadSkillGroups = async (): Promise<void> => {
    this.setBusy()
    try {
      const groups = await this.#service.fetchSkillGroups()
      if (!this.isAlive) return
      this.skillGroups = groups
      // skillGroups must be set before this, because #usable looks the ids up in it.
      this.commonSkillIds = this.#usable(this.commonSkillIds)
      // An undefined draft stays undefined, so loading doesn't start edit mode. An empty draft is
      // still an array, and is handled like a full one.
      this.draftSkillIds &&= this.#usable(this.draftSkillIds)
      if (groups.length > 0) this.setIdle()
      else this.setEmpty()
    } catch (error) {
      logger.error('全部技能分类加载失败', { error })
      this.setFailed(error, '获取全部分类失败')
    }
  }

  /** Those that the catalogue still has. While it is empty, nothing is known of that, and all stay. */
  #usable(ids: readonly string[]): readonly string[] {
    const skills = this.#skills
    // The cut comes after the filter, so unknown ids take up no place: party, gone, canyon becomes
    // party, canyon.
    return skills.size === 0 ? ids : ids.filter((id) => skills.has(id)).slice(0, mostCommonSkills)
  }

  get #skills(): ReadonlyMap<string, InterestCategoryOption> {
    const all = this.skillGroups.flatMap(({ skills }) => skills)
    // A Map keeps the last entry for a key. Turned round, that is the first in the catalogue: a
    // skill in groups one and three is taken from group one.
    return new Map(all.toReversed().map((skill) => [skill.id, skill]))
  }

  get visibleGroups(): readonly SkillGroupOption[] {
    return searchSkillGroups(this.skillGroups, this.keyword.text)
  }

  get #selectedIds(): readonly string[] {
    return this.draftSkillIds ?? this.commonSkillIds
  }

  get commonSkills(): readonly InterestCategoryOption[] {
    const skills = this.#skills
    // An id without a skill adds nothing. Before the catalogue is there this list is empty, though
    // the ids are kept.
    return this.#selectedIds.flatMap((id) => skills.get(id) ?? [])
  }

  isSkillSelected = ({ id }: InterestCategoryOption): boolean => this.#selectedIds.includes(id)

  /** Chooses it or not while the user chooses; otherwise shows who offers it. */
  tapSkill = (skill: InterestCategoryOption): void => {
    if (this.isEditing) this.#toggle(skill)
    else void openSkillCompanions(skill, 'allSkills')
  }

  // Choosing

  get isEditing(): boolean {
    return this.draftSkillIds !== undefined
  }

  enterEditMode = (): void => {
    // Both names share one array at first. #toggle puts a new array in the draft and never writes
    // into the old one, so cancelling finds the stored ids unchanged.
    this.draftSkillIds = this.commonSkillIds
  }

  cancelEditMode = (): void => {
    this.draftSkillIds = undefined
  }

  #toggle({ id }: InterestCategoryOption): void {
    const ids = this.#selectedIds
    // Checked before the count, so that one can still be taken away when twelve are chosen.
    if (ids.includes(id)) this.draftSkillIds = ids.filter((each) => each !== id)
    else if (ids.length < mostCommonSkills) this.draftSkillIds = [...ids, id]
    else AppToast.show(`最多添加${mostCommonSkills}个常用技能`)
  }

  get isSaving(): boolean {
    return this.#saving.isRunning
  }

  saveSelection = async (): Promise<void> => {
    const { draftSkillIds: interestSkillIds } = this
    // Only undefined stops here; an empty draft is sent, which is how the user ends up with no
    // common skills.
    if (!interestSkillIds) return
    // Read before the request, so the answer is merged into the session under which it was asked
    // for.
    const { session } = this.#users
    await this.#saving.run(async () => {
      const answer = await this.#service.updateCommonSkills({ interestSkillIds })
      // When merge doesn't accept the answer, the draft stays open and no success is told.
      if (!(await session.merge(answer, 'commonSkills'))) return
      // Without the batch, effects could run between the two, with the new ids stored but the
      // draft still open.
      batch(() => {
        this.commonSkillIds = answer.interestSkillIds
        this.draftSkillIds = undefined
      })
      AppToast.show('常用技能已更新')
    })
  }
}
