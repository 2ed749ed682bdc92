import { AppApiConfig } from '../../config/app_api_config'
import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { TextController } from '../../lib_base/controller/text_controller'
import { UserAction } from '../../lib_base/controller/user_action'
import type { Route } from '../../lib_base/routers/route'
import { PhoneRule } from '../../lib_base/validation/phone_rule'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { WithdrawAccountType } from '../../model/wallet/withdraw_models'
import { ThirdPartyLoginGateway } from '../../service/auth/third_party_login_gateway'
import { AppMediaPickerService } from '../../service/media/picker/app_media_picker_service'
import {
  pickWithdrawIdentityImage,
  type SelectedWithdrawIdentityImage,
  type WithdrawIdentityImageParts,
} from './withdraw_identity_image'
import type { WithdrawLogic } from './withdraw_logic'

export type IdentitySide = 'front' | 'back'

export interface WithdrawAccountFormOptions extends BaseLogicOptions, Partial<WithdrawIdentityImageParts> {
  readonly logins?: Pick<ThirdPartyLoginGateway, 'loginByType'>
}

const idCardPattern = /^\d{17}[\dXx]$/
const authorisationFailed = '微信授权失败，请稍后重试'

/** A new account for withdrawals, as it is filled in. */
export class WithdrawAccountForm extends BaseLogic {
  readonly accountNo = new TextController()
  readonly bankName = new TextController()
  readonly realName: TextController
  readonly mobile: TextController
  readonly idCard: TextController
  @reactive accessor accountType: WithdrawAccountType
  @reactive accessor wechatAuthCode = ''
  @reactive accessor images: Partial<Record<IdentitySide, SelectedWithdrawIdentityImage>> = {}
  readonly submitting = new UserAction(this, { afterClose: 'tell' })
  readonly authorizing = new UserAction(this, { fallback: authorisationFailed, afterClose: 'keepQuiet' })
  readonly #picking = new UserAction(this, { fallback: '图片选择失败', afterClose: 'keepQuiet' })
  readonly #withdraw: WithdrawLogic
  readonly #logins: Pick<ThirdPartyLoginGateway, 'loginByType'>
  readonly #imageParts: WithdrawIdentityImageParts

  constructor(withdraw: WithdrawLogic, options: WithdrawAccountFormOptions = {}) {
    super({ viewState: 'idle', ...options })
    const { picker = registry.find(AppMediaPickerService), read, compress } = options
    const { realName, idCard } = withdraw.pageInfo?.identitySnapshot ?? {}
    this.#withdraw = withdraw
    this.#logins = options.logins ?? registry.find(ThirdPartyLoginGateway)
    this.#imageParts = { picker, read, compress }
    this.realName = new TextController(realName)
    this.mobile = new TextController(withdraw.initialMobile)
    this.idCard = new TextController(idCard)
    this.accountType = this.accountTypes[0] ?? 'alipay'
  }

  get accountTypes(): readonly WithdrawAccountType[] {
    return this.#withdraw.pageInfo?.supportedAccountTypes ?? ['alipay', 'bank']
  }

  get needsIdentity(): boolean {
    return this.#withdraw.pageInfo?.needIdentityMaterialForNewAccount ?? true
  }

  /** Nothing can be changed or closed meanwhile. */
  get isLocked(): boolean {
    return this.submitting.isRunning || this.authorizing.isRunning
  }

  chooseType(type: WithdrawAccountType): void {
    if (type !== this.accountType) this.wechatAuthCode = ''
    this.accountType = type
  }

  async authorizeWechat(): Promise<void> {
    if (this.isLocked) return
    this.wechatAuthCode = ''
    await this.authorizing.run(async () => {
      const { status, code, message } = await this.#logins.loginByType('wechat')
      if (status !== 'success' || code.trim() === '') throw new Error(message.trim() || authorisationFailed)
      if (!this.isAlive) return
      this.wechatAuthCode = code.trim()
      AppToast.show('微信授权成功')
    })
  }

  async pickImage(side: IdentitySide, page: Route): Promise<void> {
    if (this.isLocked) return
    await this.#picking.run(async () => {
      const image = await pickWithdrawIdentityImage(page, this.#imageParts)
      if (!image || !this.isAlive) return
      this.images = { ...this.images, [side]: image }
      if (image.compressed) AppToast.show('图片已自动压缩后上传')
    })
  }

  /** True when the account is there. */
  async submit(): Promise<boolean> {
    if (this.isLocked) return false
    const { fault, accountType: type, needsIdentity, images } = this
    if (fault) {
      AppToast.show(fault)
      return false
    }
    const isAdded = await this.submitting.run(() =>
      this.#withdraw.accounts.add({
        type,
        realName: this.realName.text.trim(),
        accountNo: this.#account,
        bankName: type === 'bank' ? this.bankName.text : undefined,
        mobile: this.mobile.text,
        idCard: this.idCard.text,
        idCardFrontPic: needsIdentity ? images.front?.base64Data : undefined,
        idCardBackPic: needsIdentity ? images.back?.base64Data : undefined,
        isDefault: (this.#withdraw.pageInfo?.withdrawAccounts.length ?? 0) === 0,
        appId: AppApiConfig.currentAppId,
      }),
    )
    // An authorisation serves once.
    if (!isAdded) this.wechatAuthCode = ''
    return isAdded === true
  }

  get #account(): string {
    return this.accountType === 'wechat' ? this.wechatAuthCode : this.accountNo.text.trim()
  }

  /** What is still missing, or wrong. */
  get fault(): string | undefined {
    const isBlank = ({ text }: TextController) => text.trim() === ''
    if (this.#account === '') {
      return { wechat: '请先授权微信', bank: '请输入银行卡号', alipay: '请输入支付宝账号' }[this.accountType]
    }
    if (this.accountType === 'bank' && isBlank(this.bankName)) return '请输入开户银行名称'
    if (isBlank(this.realName)) return '请输入姓名'
    if (!this.needsIdentity) return undefined
    if (!new PhoneRule(this.mobile.text.trim()).validate()) return '请输入正确的手机号'
    if (!idCardPattern.test(this.idCard.text.trim())) return '请输入正确的身份证号'
    if (!this.images.front) return '请上传身份证正面照片'
    return this.images.back ? undefined : '请上传身份证反面照片'
  }
}
