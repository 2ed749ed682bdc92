import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { TextController } from '../../lib_base/controller/text_controller'
import { UserAction } from '../../lib_base/controller/user_action'
import { logger } from '../../lib_base/log/x_log'
import { openPage } from '../../lib_base/routers/open_page'
import type { Route } from '../../lib_base/routers/route'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { CompanionSkillDetailResp } from '../../model/companion/companion_skill_detail_resp'
import { CompanionSkillDetailArgs } from '../../model/companion/companion_skill_route_args'
import {
  type AddableCompanionSkillOption,
  InterestCategoryOption,
  SkillGroupOption,
  searchSkillGroups,
} from '../../model/companion/skill_catalogue'
import { nextMicros } from '../../platform/clock/clock'
import { CompanionSkillApiService } from '../../service/companion/companion_skill_api_service'

/** Lets a companion choose a skill of the catalogue, and begins it. The skill's own page goes on from there. */
export class CompanionSkillAddLogic extends BaseLogic {
  /** What can still be added. */
  @reactive accessor groups: readonly SkillGroupOption[] = []
  /** '' while none is chosen. */
  @reactive accessor selectedSkillId = ''
  readonly keyword = new TextController()
  readonly #service = new CompanionSkillApiService(this.api)
  readonly #loads = new SingleFlight<void>()
  readonly #creating = new UserAction(this, { fallback: '进入技能详情失败', afterClose: 'tell' })
  #addableSkills: readonly AddableCompanionSkillOption[] = []

  constructor(
    private readonly route: Pick<Route, 'isOnTop'>,
    options?: BaseLogicOptions,
  ) {
    super(options)
  }

  protected override onInit(): void {
    void this.loadInitial()
    // What isn't shown can't be what the user wants.
    this.effect(() => {
      const shown = this.visibleGroups.flatMap(({ skills }) => skills)
      if (!shown.some(({ id }) => this.isSelected(id))) this.selectedSkillId = ''
    })
  }

  get isCreating(): boolean {
    return this.#creating.isRunning
  }

  get visibleGroups(): readonly SkillGroupOption[] {
    return searchSkillGroups(this.groups, this.keyword.text)
  }

  /** What shows already stays until the answer comes, and when none does. */
  loadInitial = (): Promise<void> => this.#loads.run(() => this.#load())

  async #load(): Promise<void> {
    const hasCachedGroups = this.groups.length > 0
    if (!hasCachedGroups) this.setBusy()
    try {
      const [addable, catalogue] = await Promise.all([
        this.#service.fetchAddableSkills(),
        this.#service.fetchSkillGroups().catch((error) => {
          logger.warning(`陪玩新增技能分类请求失败，回退仅展示可添加技能: error=${error}`)
          return []
        }),
      ])
      this.#addableSkills = addable
      this.groups = mergeSkillGroups(addable, catalogue)
      if (this.groups.length > 0) this.setIdle()
      else this.setEmpty()
    } catch (error) {
      logger.error(`陪玩新增技能初始加载失败: hasCachedGroups=${hasCachedGroups}`, { error })
      if (!hasCachedGroups) this.setFailed(error, '可添加技能加载失败')
    }
  }

  isSelected = (id: string): boolean => this.selectedSkillId === id

  /** Choosing the same again lets go of it. */
  selectSkill = (id: string): void => {
    this.selectedSkillId = this.isSelected(id) ? '' : id
  }

  submitSelection = async (): Promise<void> => {
    const id = this.selectedSkillId
    if (this.isCreating) {
      logger.info('陪玩新增技能提交已忽略: 当前正在创建')
      return
    }
    if (id === '') {
      logger.warning('陪玩新增技能提交已拦截: 未选择技能')
      AppToast.show('请选择要申请的技能')
      return
    }
    const about = `traceId=companion_skill_add_submit_${nextMicros()} catalogSkillId=${id}`
    logger.info(`陪玩新增技能提交流程开始: ${about}`)
    const log = `陪玩新增技能提交流程失败: ${about}`
    const draft = await this.#creating.runWith({ log }, () => this.#begin(id))
    // Who has left meanwhile, or answers a call, isn't taken to another page.
    if (!draft || !this.isAlive || !this.route.isOnTop) return
    await openPage('/companion/skill-management/detail', CompanionSkillDetailArgs.draft(draft))
    // A skill that was begun there, but not accepted, can't be begun again.
    if (this.isAlive) await this.loadInitial()
  }

  /** A skill that the back end doesn't know yet. */
  async #begin(id: string): Promise<CompanionSkillDetailResp> {
    const template = await this.#service.fetchTemplate(id)
    const option = this.#addableSkills.find((skill) => skill.id === id)
    return CompanionSkillDetailResp.draft({
      ...template,
      id: `draft-${id}`,
      catalogSkillId: template.catalogSkillId || id,
      skillName: template.skillName || option?.skillName || '待完善技能',
      categoryId: template.categoryId || (option?.categoryId ?? ''),
      iconUrl: template.iconUrl || (option?.iconUrl ?? ''),
    })
  }
}

/** The catalogue's groups with what can be added of them; when none holds any, one group with all of it. */
function mergeSkillGroups(
  addable: readonly AddableCompanionSkillOption[],
  catalogue: readonly SkillGroupOption[],
): readonly SkillGroupOption[] {
  const options = new Map(addable.map((option) => [option.id, option]))
  const groups = catalogue
    .map((group) =>
      group.copyWith({
        skills: group.skills.flatMap((skill) => {
          const option = options.get(skill.id)
          if (!option) return []
          return skill.copyWith({
            iconUrl: option.iconUrl || skill.iconUrl,
            tagLabel: option.tagLabel || skill.tagLabel,
          })
        }),
      }),
    )
    .filter(({ skills }) => skills.length > 0)
  if (groups.length > 0 || addable.length === 0) return groups
  const skills = addable.map(
    ({ skillName, ...option }) => new InterestCategoryOption({ ...option, name: skillName, keywords: [] }),
  )
  return [new SkillGroupOption({ id: 'all', name: '全部技能', skills })]
}
