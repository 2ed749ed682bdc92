import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { resolveErrorMessage } from '../../lib_base/net/exception_handle'
import type { CompanionSpaceProfileResp } from '../../model/companion_space/companion_space_profile_resp'
import type {
  CompanionSpaceServiceItem,
  CompanionSpaceSkill,
} from '../../model/companion_space/companion_space_skill'
import type { SpaceScope } from './space_scope'

export type SkillsLoadStatus = 'initial' | 'loading' | 'loaded' | 'failed'

/** What a companion offers, and what of it the visitor has chosen. */
export class SpaceSkills {
  @reactive accessor loadStatus: SkillsLoadStatus = 'initial'
  @reactive accessor loadErrorMessage = ''
  /** What was asked for; it counts while the space has it. */
  @reactive private accessor skillId = ''
  @reactive private accessor serviceItemId = ''
  /** Loaded on its own: some answers carry the skills without their services. */
  #loaded: CompanionSpaceProfileResp | undefined

  constructor(private readonly scope: SpaceScope) {}

  get selectedSkill(): CompanionSpaceSkill | undefined {
    const { space } = this.scope
    return space?.skillById(this.skillId) ?? space?.firstOrderableSkill ?? space?.sortedSkills[0]
  }

  /** What an order would be for. Only the selected skill's own services count. */
  get selectedServiceItem(): CompanionSpaceServiceItem | undefined {
    return this.serviceItemFor(this.selectedSkill?.id ?? '')
  }

  /** The chosen one, if it can be ordered and belongs to the skill; else the skill's default. */
  serviceItemFor(skillId: string): CompanionSpaceServiceItem | undefined {
    const { space } = this.scope
    const items = space?.orderableServiceItemsForSkill(skillId) ?? []
    return items.find(({ id }) => id === this.serviceItemId) ?? space?.defaultServiceItemForSkill(skillId)
  }

  /** Can be called before the space is there. */
  choose(skillId = '', serviceItemId = ''): void {
    this.skillId = skillId.trim()
    this.serviceItemId = serviceItemId.trim()
  }

  selectSkill = (skillId: string): void => {
    const skill = this.scope.space?.skillById(skillId)
    if (!skill) return
    this.skillId = skill.id
    void this.load()
  }

  selectServiceItem = (serviceItemId: string): void => {
    const item = this.scope.space?.serviceItemById(serviceItemId)
    if (item) this.choose(item.companionSkillId, item.id)
  }

  /** Once, unless it is forced. */
  load = async ({ force = false } = {}): Promise<void> => {
    const { scope } = this
    if (!force && (this.loadStatus === 'loading' || this.loadStatus === 'loaded')) return
    this.loadStatus = 'loading'
    this.loadErrorMessage = ''
    try {
      const loaded = await scope.gateway.fetchSpaceSkills(scope.userId)
      if (!scope.isAlive) return
      this.#loaded = loaded
      if (scope.space) scope.space = this.#withLoaded(scope.space)
      this.loadStatus = 'loaded'
    } catch (error) {
      if (!scope.isAlive) return
      logger.error(`陪玩空间技能加载失败: userId=${scope.userId}`, { error })
      this.loadErrorMessage = resolveErrorMessage(error, '加载技能失败，请稍后重试')
      this.loadStatus = 'failed'
    }
  }

  /** A space that has just come. Without services it gets those that were loaded on their own. */
  complete(space: CompanionSpaceProfileResp): CompanionSpaceProfileResp {
    if (space.serviceItems.length === 0) return this.#withLoaded(space)
    this.loadStatus = 'loaded'
    return space
  }

  #withLoaded(space: CompanionSpaceProfileResp): CompanionSpaceProfileResp {
    const { skills, serviceItems } = this.#loaded ?? {}
    return space.copyWith({ skills, serviceItems })
  }
}
