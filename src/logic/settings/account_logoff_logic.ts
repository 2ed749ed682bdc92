import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { LostAnswer } from '../../lib_base/net/api_result'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { SessionUnauthorizedRecoveryCoordinator } from '../../manager/user/session_unauthorized_recovery_coordinator'
import { signOut } from '../../manager/user/sign_out'
import type { UserManager } from '../../manager/user/user_manager'
import type { LogoffCheckResp } from '../../model/settings/logoff_check_resp'
import type { AccountSecurityGateway } from '../../service/settings/account_security_gateway'

const unknownOutcome = '没有收到提交结果，请重试；若不想注销，请退出后重新登录'

/** Applies for the end of the account. */
export class AccountLogoffLogic extends BaseLogic {
  @reactive accessor isSubmitting = false

  constructor(
    readonly check: LogoffCheckResp,
    private readonly users: UserManager,
    private readonly gateway: Pick<AccountSecurityGateway, 'applyLogoff'>,
  ) {
    super({ viewState: 'idle' })
  }

  get canContinue(): boolean {
    return this.check.accessible && !this.isSubmitting
  }

  /** Whoever has applied is signed out: they need to know, since signing in again takes it back. */
  async apply(): Promise<void> {
    if (!this.canContinue) return
    const closing = this.#apply()
    SessionUnauthorizedRecoveryCoordinator.instance.closingAccount = closing
    await closing
  }

  async #apply(): Promise<void> {
    const { session } = this.users
    this.isSubmitting = true
    try {
      await this.gateway.applyLogoff()
      if (!session.isCurrent) return
      AppToast.show('注销申请已提交')
      await signOut(this.users)
    } catch (error) {
      if (!session.isCurrent) return
      // The application may have arrived, and then the account would end without another word.
      if (error instanceof LostAnswer) AppToast.show(unknownOutcome)
      else this.toastError(error, '提交注销申请失败，请稍后重试')
    } finally {
      this.isSubmitting = false
    }
  }
}
