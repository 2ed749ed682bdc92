import { ApiFailure } from '../../lib_base/net/api_result'
import { openOnlyPage } from '../../lib_base/routers/open_page'
import { resolveAuthenticatedEntryTarget } from '../../model/user/entry_target'
import { mergeUser, type UserMergeCaller } from '../../model/user/user_merge'
import type { UserChanges, UserResp } from '../../model/user/user_resp'
import { entryPages } from './open_first_page'
import type { UserManager } from './user_manager'

/**
 * One sign-in, to be taken before a request. What the answer says of the user goes in here, and is dropped when
 * somebody else, or nobody, is signed in by then.
 *
 *   const { session } = users
 *   const answer = await api.updateProfile(changes)
 *   if (!(await session.merge(answer, 'profileEdit'))) return
 */
export class UserSession {
  constructor(private readonly users: UserManager) {}

  /** This user is still the one who is signed in. */
  get isCurrent(): boolean {
    return this.users.session === this && this.users.isLogin
  }

  /** Stores an answer that carries the user's record, merged by `mergeUser`. False when dropped. */
  async merge(answer: UserResp, caller: UserMergeCaller): Promise<boolean> {
    const answeredId = answer.userId.trim()
    if (!this.isCurrent || (answeredId !== '' && answeredId !== this.users.userId.trim())) return false
    await this.#save(mergeUser(this.users.user, answer, caller))
    return true
  }

  /** Stores a few fields, such as the balance after a payment. False when dropped. */
  async change(fields: UserChanges): Promise<boolean> {
    if (!this.isCurrent) return false
    await this.#save(this.users.user.copyWith(fields))
    return true
  }

  /**
   * After a refusal: whether the user's record shows that what was asked for is done. The answer to this request, or to
   * an earlier one, may have been lost on its way.
   */
  async hasArrived(failure: unknown, isDone: (user: UserResp) => boolean): Promise<boolean> {
    if (!this.isCurrent || !(failure instanceof ApiFailure)) return false
    return (await this.users.refreshCurrentUserFromServer()) && this.isCurrent && isDone(this.users.user)
  }

  /** Youth mode may come or go with the new record: then nothing else stays as it was. */
  async #save(next: UserResp): Promise<void> {
    const { users } = this
    const wasInYouthMode = users.isInYouthMode
    const saved = users.saveUser(next)
    if (users.isInYouthMode !== wasInYouthMode) {
      users.youthMode.persistPasswordHash(next.youthModePassword, next.userId)
      void users.leaveOthers()
      void openOnlyPage(entryPages[resolveAuthenticatedEntryTarget(next)].route)
    }
    await saved
  }
}
