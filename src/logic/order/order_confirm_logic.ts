import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { UserAction } from '../../lib_base/controller/user_action'
import { logger } from '../../lib_base/log/x_log'
import { PaidRequests } from '../../lib_base/net/paid_requests'
import { openPage, openPageInstead } from '../../lib_base/routers/open_page'
import type { Route } from '../../lib_base/routers/route'
import { Attempts } from '../../lib_base/util/attempts'
import { firstText } from '../../lib_base/util/record_reader'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { UserManager } from '../../manager/user/user_manager'
import {
  OrderConfirmCompanionSnapshot,
  OrderConfirmRouteArgs,
  type OrderConfirmServiceOption,
} from '../../model/order/order_confirm_route_args'
import { isOver } from '../../model/order/order_list_models'
import { mergeOptions, optionOfQuote, orderOptionsOf } from '../../model/order/order_options'
import {
  OrderCreateResp,
  type OrderQuoteReq,
  type OrderQuoteResp,
} from '../../model/order/order_quote_models'
import { type Clock, nextMicros } from '../../platform/clock/clock'
import type { Preferences } from '../../platform/preferences/preferences'
import { AppCompanionSpaceGateway } from '../../service/companion_space/companion_space_gateway'
import { OrderConfirmApiService } from '../../service/order/order_confirm_api_service'
import { UnansweredOrders } from '../../service/order/unanswered_orders'

export interface OrderConfirmLogicOptions extends BaseLogicOptions {
  /** The page that the new order takes the place of. */
  readonly route?: Route
  readonly users?: Pick<UserManager, 'userId'>
  readonly preferences?: Preferences
  readonly payments?: PaidRequests
}

const newRequestId = (what: readonly unknown[], coupon = 'none', clock?: Pick<Clock, 'now'>) =>
  `direct_${what.join('_')}_${coupon}_${nextMicros(clock)}`

/** Outlives the page: who comes back after a lost answer doesn't pay twice. */
const payments = new PaidRequests(newRequestId)

const whatOf = ({ companionSkillId, serviceItemId, quantity }: Omit<OrderQuoteReq, 'companionUserId'>) => [
  companionSkillId,
  serviceItemId,
  quantity,
]

/** What somebody is about to order, at which price, and the order itself. */
export class OrderConfirmLogic extends BaseLogic {
  @reactive accessor companion: OrderConfirmCompanionSnapshot
  @reactive accessor serviceOptions: readonly OrderConfirmServiceOption[]
  /** The newest that came. While the next one is on its way it stays in sight. */
  @reactive accessor quote: OrderQuoteResp | undefined
  @reactive private accessor isQuoting = false
  @reactive private accessor wish: OrderQuoteReq
  /** The id for an order at the price in sight. */
  #requestId: string | undefined
  readonly #route: Route | undefined
  readonly #users: Pick<UserManager, 'userId'>
  readonly #orders = new OrderConfirmApiService(this.api)
  readonly #unanswered: UnansweredOrders
  readonly #quotes = new Attempts(this)
  readonly #creating = new UserAction(this, { fallback: '下单失败，请重试', afterClose: 'tell' })

  constructor(args: OrderConfirmRouteArgs, options: OrderConfirmLogicOptions = {}) {
    super(options)
    const { companionUserId, companionSkillId, serviceItemId, quantity, companionSnapshot } = args
    this.#route = options.route
    this.#users = options.users ?? registry.find(UserManager)
    const { api, clock } = this
    this.#unanswered = new UnansweredOrders('direct', whatOf, {
      api,
      clock,
      payments: options.payments ?? payments,
      preferences: options.preferences,
    })
    this.companion = companionSnapshot.hasDisplayInfo ? companionSnapshot : nobodyBut(companionUserId)
    this.serviceOptions = OrderConfirmRouteArgs.orderableServiceOptions(args)
    this.wish = { companionUserId, companionSkillId, serviceItemId, quantity: Math.max(1, quantity) }
  }

  protected override onInit(): void {
    if (this.serviceOptions.length === 0) void this.#loadCompanion()
    void this.loadQuote()
  }

  get selectedCouponId(): string | undefined {
    return this.wish.selectedCouponId
  }

  get selectedServiceOption(): OrderConfirmServiceOption | undefined {
    const { serviceItemId } = this.wish
    const option = this.serviceOptions.find((each) => each.serviceItemId.trim() === serviceItemId)
    return option ?? (this.quote && optionOfQuote(this.quote))
  }

  get displaySkillName(): string {
    return firstText(this.selectedServiceOption?.skillName, this.quote?.skillName, '陪伴服务')
  }

  get displaySkillIconUrl(): string {
    return firstText(this.selectedServiceOption?.skillIconUrl, this.quote?.skillIconUrl)
  }

  get isCreating(): boolean {
    return this.#creating.isRunning
  }

  /** The price in sight is that of the order. After a failed quote the old one is not. */
  get canOrder(): boolean {
    return this.isIdle && this.quote !== undefined && !this.isQuoting && !this.isCreating
  }

  async loadQuote(): Promise<void> {
    this.setBusy()
    await this.#requestQuote()
  }

  // The buyer's choices

  async chooseCoupon(id: string | undefined): Promise<void> {
    await this.#change({ selectedCouponId: id?.trim() || undefined })
  }

  async selectService(option: OrderConfirmServiceOption): Promise<void> {
    if (!option.isOrderable) return AppToast.show('该服务暂不可下单')
    const [companionSkillId, serviceItemId] = [option.companionSkillId.trim(), option.serviceItemId.trim()]
    const { wish } = this
    if (wish.companionSkillId === companionSkillId && wish.serviceItemId === serviceItemId) return
    await this.#change({ companionSkillId, serviceItemId, selectedCouponId: undefined })
  }

  async changeQuantity(wanted: number): Promise<void> {
    const quantity = Math.max(1, wanted)
    if (quantity !== this.wish.quantity || !this.quote) await this.#change({ quantity })
  }

  async #change(changes: Partial<OrderQuoteReq>): Promise<void> {
    this.wish = { ...this.wish, ...changes }
    await this.#requestQuote()
  }

  // Ordering

  async tapPrimaryButton(): Promise<void> {
    if (!this.canOrder) return
    if (this.quote?.balanceEnough) await this.#createOrder()
    else AppToast.show('钻石余额不足，请先充值')
  }

  /** The new balance comes with the next quote. */
  async rechargeAndRefresh(): Promise<void> {
    const { payableAmountDiamond = -1, balanceDiamond = -1 } = this.quote ?? {}
    logger.info(`订单确认跳转充值: payable=${payableAmountDiamond} balance=${balanceDiamond}`)
    await openPage('/wallet/diamond')
    if (this.isAlive) await this.loadQuote()
  }

  async #createOrder(): Promise<void> {
    const { wish } = this
    const [{ userId }, what, id] = [this.#users, whatOf(wish), this.#requestId]
    const create = (clientRequestId: string) => this.#orders.createOrder(wish, clientRequestId)
    const hasEnded = ({ orderStatus }: OrderCreateResp) => isOver(orderStatus)
    const coupon = wish.selectedCouponId
    await this.#creating.run(async () => {
      const { orderId, message } = await this.#unanswered.send(
        userId,
        what,
        create,
        (order, isEarlier) =>
          OrderCreateResp.fromJson({
            orderId: order.id,
            message: isEarlier ? '上次的订单已下单成功，这次没有重复下单' : undefined,
          }),
        { id, coupon, hasEnded, isWanted: () => this.isAlive },
      )
      AppToast.show(message)
      // Whoever has gone back meanwhile stays there.
      await openPageInstead('/orders/detail', { serviceOrderId: orderId }, this.#route)
    })
  }

  // Loading

  async #requestQuote(): Promise<void> {
    const attempt = this.#quotes.begin()
    this.isQuoting = true
    try {
      const quote = await this.#orders.fetchQuote(this.wish)
      if (!attempt.isCurrent) return logger.info(`订单计价结果已丢弃: requestSerial=${attempt.number}`)
      this.#show(quote)
      this.setIdle()
    } catch (error) {
      if (!attempt.isCurrent) return logger.info(`订单计价失败结果已忽略: requestSerial=${attempt.number}`)
      this.setFailed(error, '订单计价失败')
    } finally {
      if (attempt.isCurrent) this.isQuoting = false
    }
  }

  #show(quote: OrderQuoteResp): void {
    const { companionSkillId, serviceItemId, quantity } = quote
    this.quote = quote
    this.wish = {
      ...this.wish,
      companionSkillId,
      serviceItemId,
      quantity: quantity >= 1 ? quantity : this.wish.quantity,
    }
    // The id's time tells the back end which price the buyer has seen. A slow clock would name an older one.
    const now = () => Math.max(this.clock.now(), this.serverNow)
    this.#requestId = newRequestId(whatOf(this.wish), this.selectedCouponId, { now })
    this.serviceOptions = mergeOptions(...this.serviceOptions, optionOfQuote(quote))
    if (!this.companion.hasDisplayInfo) this.companion = nobodyBut(quote.companionUserId)
  }

  /** For who opened the page knowing nothing but ids. */
  async #loadCompanion(): Promise<void> {
    const { companionUserId } = this.wish
    if (companionUserId === '') return
    try {
      const space = await new AppCompanionSpaceGateway(this.api).fetchSpace(companionUserId)
      const { userId, displayName, avatarUrl } = space.user
      this.companion = new OrderConfirmCompanionSnapshot({
        userId: userId || companionUserId,
        nickname: displayName,
        avatarUrl,
      })
      this.serviceOptions = mergeOptions(...this.serviceOptions, ...orderOptionsOf(space))
    } catch (error) {
      const facts = `companionUserId=${companionUserId} error=${error}`
      logger.warning(`订单确认页陪玩上下文加载失败，继续使用当前订单参数: ${facts}`)
    }
  }
}

const nobodyBut = (userId: string) =>
  new OrderConfirmCompanionSnapshot({ userId, nickname: '', avatarUrl: '' })
