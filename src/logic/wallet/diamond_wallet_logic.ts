import { AppApiConfig } from '../../config/app_api_config'
import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { errorDetails } from '../../lib_base/log/error_details'
import { logger } from '../../lib_base/log/x_log'
import { briefly } from '../../lib_base/net/send_or_find'
import { openPage } from '../../lib_base/routers/open_page'
import { openWebPage } from '../../lib_base/routers/open_web_page'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { UserManager } from '../../manager/user/user_manager'
import type { UserSession } from '../../manager/user/user_session'
import type { DiamondPayType } from '../../model/wallet/diamond_order'
import type {
  DiamondPaymentRouteItem,
  DiamondRechargeProductItem,
  DiamondWalletPageResp,
} from '../../model/wallet/diamond_wallet_models'
import type { Preferences } from '../../platform/preferences/preferences'
import {
  buildDefaultDiamondPaymentGateways,
  type DiamondPaymentGateways,
} from '../../service/payment/diamond_payment_gateway'
import type { DiamondAppleIapPaymentGateway } from '../../service/wallet/diamond_apple_iap_gateway'
import { DiamondWalletApiService } from '../../service/wallet/diamond_wallet_api_service'
import {
  choiceByRoute,
  choiceWithProduct,
  type DiamondChoice,
  defaultChoice,
  restoredChoice,
} from './diamond_choice'
import { DiamondRecharge } from './diamond_recharge'

/** How soon after a payment the payment app has mostly told the back end of it, and how late it may. */
const noticeMs = 3_000
const lateNoticeMs = 15_000

export interface DiamondWalletLogicOptions extends BaseLogicOptions {
  readonly users?: UserManager
  readonly gateways?: DiamondPaymentGateways
  readonly appleIapGateway?: DiamondAppleIapPaymentGateway
  readonly preferences?: Preferences
}

/** How many diamonds the user has, and buying more. */
export class DiamondWalletLogic extends BaseLogic {
  @reactive accessor pageResp: DiamondWalletPageResp | undefined
  @reactive accessor agreementUrl = ''
  @reactive accessor riskTipText = '禁止未成年人充值消费，适度娱乐，合理消费'
  @reactive private accessor choice: DiamondChoice = {}
  readonly recharge: DiamondRecharge
  readonly #users: UserManager
  readonly #service = new DiamondWalletApiService(this.api)
  readonly #gateways: DiamondPaymentGateways
  readonly #loads = new SingleFlight<void>()
  /** What the user's record said when the page was asked for. */
  #recordedDiamonds = 0

  constructor(options: DiamondWalletLogicOptions = {}) {
    super(options)
    const { users = registry.find(UserManager), appleIapGateway, preferences } = options
    this.#users = users
    this.#gateways = options.gateways ?? buildDefaultDiamondPaymentGateways()
    this.recharge = new DiamondRecharge({
      service: this.#service,
      users,
      gateways: this.#gateways,
      appleIapGateway,
      clock: this.clock,
      preferences,
      isWanted: () => this.isAlive,
      balance: () => this.availableDiamonds,
      onPaid: (session, balance) => this.#takePayment(session, balance),
      onUnclear: (session) => this.#watchBalance(session),
    })
  }

  protected override onInit(): void {
    void this.loadInitial()
  }

  protected override onClose(): void {
    for (const gateway of this.#gateways.values()) gateway.dispose()
  }

  get availableDiamonds(): number {
    const { diamonds } = this.#users.user
    // The record may have learned of a payment since, for which an earlier wallet still looks.
    return diamonds === this.#recordedDiamonds ? (this.pageResp?.availableDiamonds ?? diamonds) : diamonds
  }

  get selectedProductId(): string | undefined {
    return this.choice.productId
  }

  get selectedPayType(): DiamondPayType | undefined {
    return this.choice.payType
  }

  get selectedProduct(): DiamondRechargeProductItem | undefined {
    return this.#findProduct(this.choice.productId)
  }

  get selectedRoute(): DiamondPaymentRouteItem | undefined {
    const { payType, routeId } = this.choice
    return payType && this.selectedProduct?.resolveRouteForPayType(payType, routeId)
  }

  get isBanRecharge(): boolean {
    return this.#users.user.banInfo?.banRecharge === true
  }

  get canSubmit(): boolean {
    if (this.recharge.isRunning || this.isBanRecharge || this.#unavailableText !== '') return false
    return this.selectedRoute !== undefined
  }

  get submitButtonText(): string {
    const { stage } = this.recharge
    if (stage !== 'idle') return stage === 'confirming' ? '确认中...' : '提交中...'
    if (this.isBanRecharge) return '当前不可充值'
    return this.#unavailableText || '立即充值'
  }

  /** This device has no App Store. */
  get #unavailableText(): string {
    return this.choice.payType === 'appleIap' ? '当前设备不可用' : ''
  }

  // Loading

  loadInitial = (): Promise<void> => {
    if (this.#loads.isRunning()) logger.info('钻石钱包初始加载已复用进行中任务')
    return this.#loads.run(() => this.#load())
  }

  async #load(): Promise<void> {
    logger.info('钻石钱包初始加载开始')
    this.setBusy()
    const { diamonds } = this.#users.user
    try {
      const page = await this.#service.fetchPageInfo()
      this.#show(page, defaultChoice(page), diamonds)
      const [products, methods] = [page.rechargeProducts.length, page.paymentMethods.length]
      if (products > 0 && methods > 0) this.setIdle()
      else this.setEmpty()
      logger.info(`钻石钱包初始加载成功: productCount=${products} paymentMethodCount=${methods}`)
    } catch (error) {
      logger.error('钻石钱包初始加载失败', { error })
      this.setFailed(error, '钻石页加载失败')
    }
  }

  #show(page: DiamondWalletPageResp, choice: DiamondChoice, recordedDiamonds: number): void {
    this.#recordedDiamonds = recordedDiamonds
    this.pageResp = page
    this.agreementUrl = page.agreementUrl
    this.riskTipText = page.riskTips || this.riskTipText
    this.choice = choice
  }

  // The user's choices

  selectProduct(productId: string): void {
    const product = this.#findProduct(productId)
    if (this.recharge.isRunning) {
      logger.info(`钻石钱包切换商品已忽略: 当前正在提交 productId=${productId}`)
    } else if (!product) {
      logger.warning(`钻石钱包切换商品已拦截: 未找到商品 productId=${productId}`)
    } else this.choice = choiceWithProduct(this.choice, product)
  }

  selectPayType(payType: DiamondPayType): void {
    const product = this.selectedProduct
    const route = product?.resolveRouteForPayType(payType)
    if (this.recharge.isRunning) {
      logger.info(`钻石钱包切换支付方式已忽略: 当前正在提交 payType=${payType}`)
    } else if (!product || !route) {
      logger.warning(`钻石钱包切换支付方式已拦截: 商品不支持该支付方式 payType=${payType}`)
    } else this.choice = choiceByRoute(product, route)
  }

  #findProduct(id: string | undefined): DiamondRechargeProductItem | undefined {
    return id ? this.pageResp?.rechargeProducts.find(({ productId }) => productId === id) : undefined
  }

  // Recharging

  async submitRecharge(): Promise<void> {
    if (this.recharge.isRunning) return logger.info('钻石充值提交已忽略: 当前正在提交')
    const { selectedProduct: product, selectedPayType: payType, selectedRoute: route } = this
    const refuse = (reason: string, toast: string) => {
      logger.warning(`钻石充值提交已拦截: ${reason}`)
      AppToast.show(toast)
    }
    if (this.isBanRecharge) return refuse('当前账号禁止充值', '当前账号暂不可充值')
    if (!product) return refuse('未选择商品', '请选择充值档位')
    if (!payType) return refuse('未选择支付方式', '请选择支付方式')
    if (!route) return refuse('当前商品无可用支付路由', '当前商品缺少可用支付路由')
    const limit = this.pageResp?.rechargeLimit
    if (limit?.exceeds(product)) {
      const { productId, totalDiamonds } = product
      const facts = `productId=${productId} totalDiamond=${totalDiamonds} remaining=${limit.remainingDiamond}`
      return refuse(`单日限额不足 ${facts}`, limit.limitTip)
    }
    if (payType !== 'appleIap' && !this.#gateways.has(payType)) {
      return refuse(`支付网关未接入 payType=${payType}`, '当前支付方式暂未接入')
    }
    await this.recharge.submit({ product, payType, route })
  }

  /** The payment has come, whatever goes wrong here. */
  async #takePayment(session: UserSession, balance: number | undefined): Promise<void> {
    await this.#storeBalance(session, balance)
    this.pageResp = this.pageResp?.copyWith({ availableDiamonds: balance })
    const page = await this.#refreshSilently()
    if (balance === undefined) await this.#storeBalance(session, page?.availableDiamonds)
  }

  /**
   * Looks for a payment that reads as failed, on a dead line too, and after the page has gone: who doesn't see its
   * diamonds pays once more.
   */
  async #watchBalance(session: UserSession): Promise<void> {
    const since = this.clock.elapsed()
    let isOver = false
    while (session.isCurrent && !isOver) {
      // As it is now: the answer may wait until the phone wakes up, and tells of the time before.
      const waitedMs = this.clock.elapsed() - since
      const look = this.#refreshBalance(session).then((isAnswered) => {
        isOver ||= isAnswered && waitedMs >= lateNoticeMs
      })
      // Back on the line, a new look is sooner there than one that was lost. On a slow one both are answered.
      await briefly(look, this.clock).catch(() => {})
      // A phone that stays without a line for hours looks more and more rarely.
      const pauseMs = Math.max(noticeMs, waitedMs / 20)
      if (!isOver) await new Promise<void>((next) => this.clock.after(pauseMs, next))
    }
  }

  /** False when nobody answered. */
  async #refreshBalance(session: UserSession): Promise<boolean> {
    const page = await this.#refreshSilently()
    await this.#storeBalance(session, page?.availableDiamonds)
    return page !== undefined
  }

  async #storeBalance(session: UserSession, diamonds: number | undefined): Promise<void> {
    if (diamonds === undefined) return
    try {
      await session.change({ diamonds })
    } catch (error) {
      logger.error('钻石余额保存失败', { error })
    }
  }

  async #refreshSilently(): Promise<DiamondWalletPageResp | undefined> {
    logger.info('钻石钱包静默刷新开始')
    try {
      const { user } = this.#users
      const page = await this.#service.fetchPageInfo()
      // What the record has heard of meanwhile, such as the payment, may be missing here.
      if (this.#users.user !== user) return undefined
      this.#show(page, restoredChoice(page, this.choice), user.diamonds)
      logger.info('钻石钱包静默刷新成功')
      return page
    } catch (error) {
      logger.warning(`钻石钱包静默刷新失败: ${errorDetails(error)}`)
      return undefined
    }
  }

  // Other pages

  async openAgreement(): Promise<void> {
    const address = this.agreementUrl
    if (address === '') return AppToast.show('充值服务协议链接未配置')
    const url = address.startsWith('http') ? address : AppApiConfig.resolveUrl(address)
    await openWebPage(url, '充值服务协议')
  }

  async tapRecordEntry(): Promise<void> {
    if (!this.pageResp?.recordEntryEnabled) return
    await openPage('/wallet/diamond/records')
    if (!this.isAlive) return
    // A payment that came late stands there, so its diamonds must be here too.
    await this.#refreshBalance(this.#users.session)
  }
}
