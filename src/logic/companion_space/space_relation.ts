import { UserAction } from '../../lib_base/controller/user_action'
import { logger } from '../../lib_base/log/x_log'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { CompanionSpaceProfileResp } from '../../model/companion_space/companion_space_profile_resp'
import { blockChanges } from '../../service/social/block_changes'
import { notLoadedYet, type SpaceScope } from './space_scope'

type Action = 'follow' | 'unfollow' | 'block' | 'unblock'
type Relation = Partial<Pick<CompanionSpaceProfileResp, 'isFollowed' | 'isBlocked'>>

const actions: Readonly<Record<Action, { readonly relation: Relation; readonly fallback: string }>> = {
  follow: { relation: { isFollowed: true }, fallback: '关注失败，请稍后重试' },
  unfollow: { relation: { isFollowed: false }, fallback: '取消关注失败，请稍后重试' },
  block: { relation: { isBlocked: true, isFollowed: false }, fallback: '拉黑失败，请稍后重试' },
  unblock: { relation: { isBlocked: false }, fallback: '解除拉黑失败，请稍后重试' },
}

/** Whoever follows or no longer does counts among the followers at once. */
function changed(space: CompanionSpaceProfileResp, relation: Relation): CompanionSpaceProfileResp {
  const { user, isFollowed } = space
  const more = Number(relation.isFollowed ?? isFollowed) - Number(isFollowed)
  const followerCount = Math.max(0, user.followerCount + more)
  return space.copyWith({ ...relation, user: user.copyWith({ followerCount }) })
}

/** What the signed-in user is to whom the space belongs. */
export class SpaceRelation {
  /** The back end is being told. */
  readonly changing: UserAction

  constructor(private readonly scope: SpaceScope) {
    this.changing = new UserAction(scope, { afterClose: 'tell' })
  }

  get isFollowing(): boolean {
    return this.scope.space?.isFollowed ?? false
  }

  get isBlocked(): boolean {
    return this.scope.space?.isBlocked ?? false
  }

  follow = () => this.#change('follow')
  unfollow = () => this.#change('unfollow')
  block = () => this.#change('block')
  unblock = () => this.#change('unblock')

  /** The user has blocked them, or no longer does, on another page. */
  take(isBlocked: boolean): void {
    const { scope } = this
    if (!scope.space || isBlocked === this.isBlocked) return
    scope.space = changed(scope.space, actions[isBlocked ? 'block' : 'unblock'].relation)
  }

  async #change(action: Action): Promise<void> {
    const { scope } = this
    const { relation, fallback } = actions[action]
    const about = `action=${action} userId=${scope.userId}`
    await this.changing.runWith({ fallback, log: `陪玩空间关系操作失败: ${about}` }, async () => {
      if (!scope.space) return AppToast.show(notLoadedYet)
      logger.info(`陪玩空间关系操作开始: ${about}`)
      await scope.gateway[action](scope.userId)
      scope.space = changed(scope.space, relation)
      const { isBlocked } = relation
      if (isBlocked !== undefined) blockChanges.emit({ userId: scope.userId, isBlocked })
      logger.info(`陪玩空间关系操作成功: ${about}`)
    })
  }
}
