import type { CompanionSpaceProfileResp } from '../../model/companion_space/companion_space_profile_resp'
import type { CompanionSpaceGateway } from '../../service/companion_space/companion_space_gateway'

/** What the roles of a space know of it. */
export interface SpaceScope {
  readonly isAlive: boolean
  readonly userId: string
  /** The signed-in user's own. */
  readonly isSelfView: boolean
  readonly gateway: CompanionSpaceGateway
  /** Undefined until it is there. */
  space: CompanionSpaceProfileResp | undefined
}

export const notLoadedYet = '空间资料加载中，请稍后重试'
