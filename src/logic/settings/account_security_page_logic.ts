import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { UserAction } from '../../lib_base/controller/user_action'
import { DisplayFormatters } from '../../lib_base/util/display_formatters'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { UserManager } from '../../manager/user/user_manager'
import type { LogoffCheckResp } from '../../model/settings/logoff_check_resp'
import { ThirdPartyLoginGateway } from '../../service/auth/third_party_login_gateway'
import { AccountSecurityGateway } from '../../service/settings/account_security_gateway'

/** Where the account keeps the id of each platform, and what that is called. */
const platforms = {
  wechat: { name: '微信', field: 'wechatUnionId' },
  qq: { name: 'QQ', field: 'qqOpenId' },
  douyin: { name: '抖音', field: 'douyinOpenId' },
  apple: { name: 'Apple', field: 'appleUserId' },
} as const
export type BoundPlatform = keyof typeof platforms

export interface AccountSecurityOptions {
  readonly users?: UserManager
  readonly gateway?: AccountSecurityGateway
  readonly authorisation?: Pick<ThirdPartyLoginGateway, 'loginByType'>
}

const boundColor = '#23c562'
const unboundColor = '#a9aeb5'

/** How one can sign in to the account. It always shows the current user. */
export class AccountSecurityPageLogic extends BaseLogic {
  readonly users: UserManager
  readonly gateway: AccountSecurityGateway
  @reactive accessor bindingPlatform: BoundPlatform | undefined
  readonly #checkingLogoff = new UserAction(this, {
    fallback: '注销条件检查失败，请稍后重试',
    afterClose: 'keepQuiet',
  })
  readonly #authorisation: Pick<ThirdPartyLoginGateway, 'loginByType'>

  constructor({
    users = registry.find(UserManager),
    gateway = new AccountSecurityGateway(),
    authorisation = registry.find(ThirdPartyLoginGateway),
  }: AccountSecurityOptions = {}) {
    super({ viewState: 'idle' })
    this.users = users
    this.gateway = gateway
    this.#authorisation = authorisation
  }

  protected override onInit(): void {
    void this.users.refreshCurrentUserFromServer()
  }

  get mobileBound(): boolean {
    return this.users.user.mobile.trim() !== ''
  }
  get mobileStatusLabel(): string {
    return this.mobileBound ? DisplayFormatters.maskMobile(this.users.user.mobile) : '未绑定'
  }
  get mobileStatusColor(): string | undefined {
    return this.mobileBound ? undefined : unboundColor
  }

  isThirdPartyBound(platform: BoundPlatform): boolean {
    return this.users.user[platforms[platform].field].trim() !== ''
  }
  thirdPartyStatusLabel(platform: BoundPlatform): string {
    if (this.bindingPlatform === platform) return '绑定中'
    return this.isThirdPartyBound(platform) ? '已绑定' : '未绑定'
  }
  thirdPartyStatusColor(platform: BoundPlatform): string | undefined {
    if (this.bindingPlatform === platform) return undefined
    return this.isThirdPartyBound(platform) ? boundColor : unboundColor
  }

  /** Has the user authorise there, and binds who they are. One platform at a time. */
  async bindThirdParty(platform: BoundPlatform): Promise<void> {
    if (this.bindingPlatform) return
    const { name, field } = platforms[platform]
    if (this.isThirdPartyBound(platform)) return AppToast.show(`当前账号已绑定${name}`)
    const { session } = this.users
    this.bindingPlatform = platform
    try {
      const proof = await this.#authorisation.loginByType(platform)
      if (!session.isCurrent || proof.status === 'cancelled') return
      if (proof.status !== 'success') return AppToast.show(proof.message || `${name}授权未完成`)
      const id = await this.gateway.bindThirdParty(platform, proof)
      if (await session.change({ [field]: id })) AppToast.show(`${name}绑定成功`)
    } catch (error) {
      const isBound = await session.hasArrived(error, () => this.isThirdPartyBound(platform))
      if (isBound) return AppToast.show(`${name}绑定成功`)
      if (session.isCurrent) this.toastError(error, '绑定失败，请稍后重试')
    } finally {
      this.bindingPlatform = undefined
    }
  }

  /** Shows whether the account may be closed, as long as the user wants to see that. */
  checkLogoff = (show: (check: LogoffCheckResp) => Promise<unknown>): Promise<void> =>
    this.#checkingLogoff.run(async () => {
      const check = await this.gateway.checkLogoff()
      if (this.isAlive) await show(check)
    })
}
