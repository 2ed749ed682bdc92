import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { REPEAT_MS } from '../../lib_base/net/paid_requests'
import { briefly } from '../../lib_base/net/send_or_find'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { toastError } from '../../lib_base/widgets/basic/toast_error'
import type { UserManager } from '../../manager/user/user_manager'
import type { UserSession } from '../../manager/user/user_session'
import type {
  DiamondPayType,
  DiamondRechargeOrderStatusResp,
  DiamondRechargePrepareResp,
} from '../../model/wallet/diamond_order'
import type {
  DiamondPaymentRouteItem,
  DiamondRechargeProductItem,
} from '../../model/wallet/diamond_wallet_models'
import { type Clock, nextMicros } from '../../platform/clock/clock'
import type { Preferences } from '../../platform/preferences/preferences'
import type { DiamondPaymentGateways } from '../../service/payment/diamond_payment_gateway'
import type { DiamondAppleIapPaymentGateway } from '../../service/wallet/diamond_apple_iap_gateway'
import type { DiamondWalletApiService } from '../../service/wallet/diamond_wallet_api_service'
import { type DiamondPayment, payInAppStore } from './diamond_apple_purchase'
import { OpenPayment, OpenPayments } from './open_payments'

const pollInterval = 1_000
const maxPollAttempts = 8
/** A toast is gone by then. */
const toastMs = 2_000
const hourMs = 60 * 60_000
const unconfirmed = '支付结果确认中，请稍后在收支记录查看'

/** Attempts of which the back end or the balance must tell before their payer pays anything more. */
const unanswered = new Map<string, UserSession>()

/** What the payment app's answer means for the order. Only one that is surely not paid is forgotten. */
const outcomes: Readonly<
  Record<DiamondPayment['status'], 'perhapsPaid' | 'pending' | 'cancelled' | 'failed'>
> = {
  success: 'perhapsPaid',
  unknown: 'perhapsPaid',
  pending: 'pending',
  cancelled: 'cancelled',
  failed: 'failed',
  unavailable: 'failed',
}

export interface DiamondPurchase {
  readonly product: DiamondRechargeProductItem
  readonly payType: DiamondPayType
  readonly route: DiamondPaymentRouteItem
}

export interface DiamondRechargeOptions {
  readonly service: DiamondWalletApiService
  readonly users: UserManager
  readonly gateways: DiamondPaymentGateways
  readonly appleIapGateway?: DiamondAppleIapPaymentGateway
  readonly clock: Clock
  readonly preferences?: Preferences
  /** Whether the user is still where they asked for it. */
  readonly isWanted: () => boolean
  /** What the user sees. */
  readonly balance: () => number
  /** The payment came. The balance is that of the answer, when it told one. */
  readonly onPaid: (session: UserSession, balance: number | undefined) => Promise<void>
  /** Nobody can say whether the payment came. Done when the balance must tell. */
  readonly onUnclear: (session: UserSession) => Promise<void>
}

/**
 * Buys diamonds: an order, the payment in another app, and what the back end says of it. From the payment on an attempt
 * outlives its page, for the money may be on its way.
 */
export class DiamondRecharge {
  @reactive accessor stage: 'idle' | 'submitting' | 'confirming' = 'idle'
  readonly #openedAt: number

  constructor(private readonly options: DiamondRechargeOptions) {
    this.#openedAt = options.clock.now()
  }

  get isRunning(): boolean {
    return this.stage !== 'idle'
  }

  async submit(purchase: DiamondPurchase): Promise<void> {
    const { service, users, clock, balance, preferences } = this.options
    const { product, payType, route } = purchase
    const { session, userId } = users
    const payments = new OpenPayments(userId, preferences)
    const traceId = `diamond_recharge_${nextMicros(clock)}`
    let open: OpenPayment | undefined
    this.stage = 'submitting'
    try {
      // One that was never paid may have come after the one that was.
      for (const last of payments.lastOfEach) if (await this.#wouldPayTwice(last, payments, session)) return
      this.stage = 'submitting'
      const { productId } = product
      const same = payments.lastOfEach.findLast(
        (last) => last.productId === productId && last.routeId === route.routeId,
      )
      const clientRequestId = same?.clientRequestId ?? this.#newId()
      logger.info(
        `钻石充值开始: traceId=${traceId} productId=${productId} routeId=${route.routeId} payType=${payType}`,
      )
      const order = await service.prepare({ productId, routeId: route.routeId, clientRequestId })
      const { orderId, routeId } = order
      logger.info(`钻石充值下单完成: traceId=${traceId} orderId=${orderId} routeId=${routeId}`)
      // Nobody who has left meanwhile is taken to the payment app.
      if (!session.isCurrent || !this.options.isWanted()) return
      const what = { orderId, clientRequestId, productId, routeId, diamonds: product.totalDiamonds }
      open = new OpenPayment({ ...what, id: traceId, balance: balance(), at: clock.now() })
      payments.add(open)
      const payment = await this.#pay(order, purchase, clientRequestId)
      if (payment === 'pending') return
      // Who has left the wallet came back without this answer. It may only say that another payment has begun.
      if (payment) await this.#settle(open, payment, payments, session)
      else if (this.options.isWanted()) payments.drop(open)
    } catch (error) {
      // After a logout nobody looks whether it came.
      if (open && session.isCurrent && !unanswered.has(open.id)) payments.drop(open)
      logger.error(`钻石充值失败: traceId=${traceId}`, { error })
      if (session.isCurrent) toastError(error, '充值失败，请稍后重试')
    } finally {
      this.stage = 'idle'
    }
  }

  /**
   * Whoever reads that the network failed, or that the payment isn't there yet, tries again while it is on its way. So the
   * order is asked about first. Where perhaps nothing was paid at all, one look must do.
   */
  async #wouldPayTwice(last: OpenPayment, payments: OpenPayments, session: UserSession): Promise<boolean> {
    const { service, clock, onPaid, balance } = this.options
    const { orderId } = last
    const mustWait = unanswered.get(last.id) === session
    // Who opens the wallet that much later sees for themselves what came. The clock may have been set back since.
    if (!mustWait && Math.min(this.#openedAt, clock.now()) - last.at >= hourMs) {
      payments.forget(last)
      return false
    }
    // What hasn't come by then won't, and they want a new order. The phone may sleep during the look.
    const isOld = !mustWait && clock.now() - last.at >= REPEAT_MS
    this.stage = 'confirming'
    // What comes while the earlier words still show would never be read.
    const isReadable = this.#pause(toastMs)
    if (mustWait) await isReadable
    if (!session.isCurrent) return true
    const answer = mustWait
      ? await this.#poll(orderId, session)
      : await briefly(service.fetchOrderStatus(orderId), clock).catch(() => undefined)
    // What it says after a logout is for the next look. Of what has ended meanwhile, an earlier wallet has told.
    if (!session.isCurrent || !payments.has(last)) return true
    const phase = answer?.phase ?? 'open'
    // Without an answer only the balance can say whether it has come.
    const hasAll = balance() >= last.balance + last.diamonds
    if (phase !== 'open' || (answer ? isOld : hasAll)) payments.forget(last)
    // The clock was ahead then.
    else if (last.at > clock.now()) payments.change(last, { at: clock.now() })
    // Who sees the diamonds already wants more. Others may have come back meanwhile, and in time they are spent.
    const hasMore = balance() > last.balance
    const needed = answer?.availableDiamonds ?? (hasMore ? 0 : Infinity)
    const isSeen = (hasMore || isOld) && balance() >= needed
    if (phase === 'failed' || (!mustWait && (phase === 'open' || isSeen))) return false
    await isReadable
    if (!session.isCurrent) return true
    if (phase === 'paid') await onPaid(session, answer?.availableDiamonds)
    AppToast.show(phase === 'paid' ? '上次的充值已到账，这次没有重复支付' : unconfirmed)
    return true
  }

  #newId(): string {
    const userId = this.options.users.userId.trim() || 'guest'
    return `diamond_${userId}_${nextMicros(this.options.clock)}`
  }

  /** Undefined when nothing can have been paid. */
  async #pay(
    order: DiamondRechargePrepareResp,
    purchase: DiamondPurchase,
    clientRequestId: string,
  ): Promise<DiamondPayment | 'pending' | undefined> {
    const { service, gateways, appleIapGateway: gateway } = this.options
    const payment: DiamondPayment =
      purchase.payType === 'appleIap'
        ? await payInAppStore({ gateway, service, pause: this.#pause }, order, purchase, clientRequestId)
        : await gateways.get(purchase.payType)!.pay(order)
    const { status, message } = payment
    const facts = `orderId=${order.orderId} status=${status} message=${message}`
    const outcome = outcomes[status]
    if (outcome === 'perhapsPaid') {
      logger.info(`钻石充值支付拉起完成，开始查询订单: ${facts}`)
      return payment
    }
    if (outcome === 'cancelled') logger.info(`钻石充值用户取消: ${facts}`)
    else if (outcome === 'failed') logger.warning(`钻石充值拉起失败: ${facts}`)
    if (message !== '') AppToast.show(message)
    else if (outcome !== 'cancelled') AppToast.show('支付发起失败，请稍后重试')
    return outcome === 'pending' ? outcome : undefined
  }

  async #settle(
    open: OpenPayment,
    payment: DiamondPayment,
    payments: OpenPayments,
    session: UserSession,
  ): Promise<void> {
    const { id: traceId, orderId } = open
    this.stage = 'confirming'
    await payment.confirm?.()
    // The payment app may have taken long.
    payments.change(open, { at: this.options.clock.now() })
    unanswered.set(traceId, session)
    const answer = await this.#poll(orderId, session).catch((error) => {
      void this.options.onUnclear(session).then(() => unanswered.delete(traceId))
      throw error
    })
    unanswered.delete(traceId)
    const { orderStatus, phase, availableDiamonds, statusMessage } = answer
    // Otherwise the next wallet has told of it.
    const isNews = payments.has(open)
    if (phase !== 'open') payments.forget(open)
    await payment.complete?.()
    const facts = `traceId=${traceId} orderId=${orderId}`
    if (!session.isCurrent || (!isNews && phase !== 'paid'))
      return logger.info(`钻石充值结果已丢弃: ${facts} status=${orderStatus}`)
    if (phase === 'paid') {
      await this.options.onPaid(session, availableDiamonds)
      logger.info(`钻石充值成功: ${facts} diamonds=${availableDiamonds ?? ''}`)
      if (isNews) AppToast.show('充值成功')
    } else if (phase === 'failed') {
      logger.warning(`钻石充值未完成: ${facts} status=${orderStatus}`)
      AppToast.show(statusMessage ?? '支付未完成，请稍后重试')
    } else {
      logger.warning(`钻石充值结果待确认: ${facts} status=${orderStatus}`)
      AppToast.show(unconfirmed)
    }
  }

  async #poll(orderId: string, session: UserSession): Promise<DiamondRechargeOrderStatusResp> {
    logger.info(`钻石充值订单轮询开始: orderId=${orderId} maxAttempts=${maxPollAttempts}`)
    for (let attempt = 1; ; attempt++) {
      const answer = await this.options.service.fetchOrderStatus(orderId)
      logger.info(`钻石充值订单轮询结果: orderId=${orderId} attempt=${attempt} status=${answer.orderStatus}`)
      if (answer.phase !== 'open') return answer
      if (attempt === maxPollAttempts) {
        logger.warning(`钻石充值订单轮询结束仍未到终态: orderId=${orderId}`)
        return answer
      }
      await this.#pause(pollInterval)
      // The order is nobody else's business.
      if (!session.isCurrent) return answer
    }
  }

  readonly #pause = (ms: number) => new Promise<void>((done) => this.options.clock.after(ms, done))
}
