import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { signOut } from '../../manager/user/sign_out'
import { UserManager } from '../../manager/user/user_manager'

/** The settings centre: whether youth mode is on, and the way out. */
export class SettingsPageLogic extends BaseLogic {
  @reactive accessor isSigningOut = false
  readonly #users: UserManager

  constructor(users: UserManager = registry.find(UserManager)) {
    super({ viewState: 'idle' })
    this.#users = users
  }

  get isYouthModeEnabled(): boolean {
    return this.#users.user.youthModePassword.trim() !== ''
  }

  get youthModeStatusLabel(): string {
    return this.isYouthModeEnabled ? '已开启' : '未开启'
  }

  async signOut(): Promise<void> {
    if (this.isSigningOut) return
    this.isSigningOut = true
    await signOut(this.#users)
    this.isSigningOut = false
  }
}
