/*
 * Tells the settings page whether the current user's record holds a youth mode password, and runs
 * sign-out through a `UserAction`. Both work on one `UserManager`, which comes from the registry
 * unless the constructor is given another.
 */
import { BaseLogic } from '../../lib_base/controller/base_logic'
import { registry } from '../../lib_base/controller/registry'
import { UserAction } from '../../lib_base/controller/user_action'
import { signOut } from '../../manager/user/sign_out'
import { UserManager } from '../../manager/user/user_manager'

/** The settings centre: whether youth mode is on, and the way out. */
export class SettingsPageLogic extends BaseLogic {
  readonly signingOut = new UserAction(this, { afterClose: 'tell' })
  readonly #users: UserManager

  constructor(users: UserManager = registry.find(UserManager)) {
    super({ viewState: 'idle' })
    this.#users = users
  }

  get isYouthModeEnabled(): boolean {
    // A password made of blanks counts as none, so the mode reads as off.
    return this.#users.user.youthModePassword.trim() !== ''
  }

  get youthModeStatusLabel(): string {
    return this.isYouthModeEnabled ? '已开启' : '未开启'
  }

  signOut = (): Promise<void> => this.signingOut.run(() => signOut(this.#users))
}
