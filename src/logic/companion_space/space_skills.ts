import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { resolveErrorMessage } from '../../lib_base/net/exception_handle'
import type { CompanionSpaceProfileResp } from '../../model/companion_space/companion_space_profile_resp'
import type { SpaceScope } from './space_scope'

export type SkillsLoadStatus = 'initial' | 'loading' | 'loaded' | 'failed'

/** What a companion offers. */
export class SpaceSkills {
  @reactive accessor loadStatus: SkillsLoadStatus = 'initial'
  @reactive accessor loadErrorMessage = ''
  /** Loaded on its own: some answers carry the skills without their services. */
  #loaded: CompanionSpaceProfileResp | undefined

  constructor(private readonly scope: SpaceScope) {}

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
