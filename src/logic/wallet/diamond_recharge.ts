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
import type { DiamondPaymentGateways } from '../../service/payment/diamond_payment_gateway'
import type { DiamondAppleIapPaymentGateway } from '../../service/wallet/diamond_apple_iap_gateway'
import type { DiamondWalletApiService } from '../../service/wallet/diamond_wallet_api_service'
import { type DiamondPayment, payInAppStore } from './diamond_apple_purchase'

const pollInterval = 1_000
const maxPollAttempts = 8
/** A toast is gone by then. */
const toastMs = 2_000
const unconfirmed = '支付结果确认中，请稍后在收支记录查看'

/** An order that may still be paid: the next attempt at the same goes on with it. */
interface OpenOrder {
  readonly clientRequestId: string
  readonly productId: string
  readonly routeId: string
  readonly at: number
  /** What the user saw before it was paid. */
  readonly balance: number
}

/**
 * Who paid for which order, while nobody can say whether the payment came. It outlives the wallet. With `open` the back
 * end has said that nothing came so far, and perhaps they never paid.
 */
const unclear = new Map<string, { readonly payer: UserSession; readonly open?: OpenOrder }>()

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
  #open: OpenOrder | undefined

  constructor(private readonly options: DiamondRechargeOptions) {}

  get isRunning(): boolean {
    return this.stage !== 'idle'
  }

  /** The next attempt makes an order of its own, but for one that may have been paid. */
  readonly forget = (): void => {
    this.#open = undefined
  }

  async submit(purchase: DiamondPurchase): Promise<void> {
    const { service, users, clock } = this.options
    const { product, payType, route } = purchase
    const { session } = users
    const traceId = `diamond_recharge_${nextMicros(clock)}`
    this.stage = 'submitting'
    try {
      if (await this.#wouldPayTwice(session)) return
      const { productId } = product
      const last = this.#open
      const isSame = last?.productId === productId && last.routeId === route.routeId
      const clientRequestId = isSame ? last.clientRequestId : this.#newId()
      logger.info(
        `钻石充值开始: traceId=${traceId} productId=${productId} routeId=${route.routeId} payType=${payType}`,
      )
      const order = await service.prepare({ productId, routeId: route.routeId, clientRequestId })
      const [at, balance] = [clock.now(), isSame ? last.balance : this.options.balance()]
      this.#open = { clientRequestId, productId, routeId: order.routeId, at, balance }
      logger.info(`钻石充值下单完成: traceId=${traceId} orderId=${order.orderId} routeId=${order.routeId}`)
      // Nobody who has left meanwhile is taken to the payment app.
      if (!session.isCurrent || !this.options.isWanted()) return
      const payment = await this.#pay(order, purchase, clientRequestId)
      if (payment) await this.#settle(order, payment, session, traceId)
    } catch (error) {
      this.forget()
      logger.error(`钻石充值失败: traceId=${traceId}`, { error })
      if (session.isCurrent) toastError(error, '充值失败，请稍后重试')
    } finally {
      this.stage = 'idle'
    }
  }

  /**
   * Whoever reads that the network failed, or that the payment isn't there yet, tries again while it is on its way. After
   * a lost answer nothing more is paid until the order or the balance has told of it. Where perhaps nothing was paid at
   * all, one look must do.
   */
  async #wouldPayTwice(session: UserSession): Promise<boolean> {
    const { service, clock, onPaid, balance } = this.options
    const last = [...unclear].findLast(([, { payer }]) => payer === session)
    if (!last) return false
    const [orderId, { open }] = last
    // By then they have seen for themselves whether it came, and want more.
    if (open && clock.now() - open.at >= REPEAT_MS) {
      this.forget()
      unclear.delete(orderId)
      return false
    }
    this.#open ??= open
    this.stage = 'confirming'
    // What comes while the earlier words still show would never be read.
    const isReadable = this.#pause(toastMs)
    if (!open) await isReadable
    if (!session.isCurrent) return true
    const answer = open
      ? await briefly(service.fetchOrderStatus(orderId), clock).catch(() => undefined)
      : await this.#poll(orderId, session)
    const phase = answer?.phase ?? 'open'
    if (phase !== 'open') {
      this.forget()
      unclear.delete(orderId)
    }
    if (!session.isCurrent) return true
    // Who sees the diamonds already wants more. Others may have come back meanwhile.
    const isSeen = open && balance() > open.balance && balance() >= (answer?.availableDiamonds ?? 0)
    if (phase === 'failed' || (open && phase === 'open') || isSeen) {
      this.stage = 'submitting'
      return false
    }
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
  ): Promise<DiamondPayment | undefined> {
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
    if (outcome !== 'pending') this.forget()
    if (message !== '') AppToast.show(message)
    else if (outcome !== 'cancelled') AppToast.show('支付发起失败，请稍后重试')
    return undefined
  }

  async #settle(
    order: DiamondRechargePrepareResp,
    payment: DiamondPayment,
    session: UserSession,
    traceId: string,
  ): Promise<void> {
    this.stage = 'confirming'
    await payment.confirm?.()
    const { orderId } = order
    // The payment app may have taken long.
    const open = this.#open && { ...this.#open, at: this.options.clock.now() }
    unclear.set(orderId, { payer: session })
    const answer = await this.#poll(orderId, session).catch((error) => {
      void this.options.onUnclear(session).then(() => {
        if (unclear.has(orderId)) unclear.set(orderId, { payer: session, open })
      })
      throw error
    })
    unclear.delete(orderId)
    await payment.complete?.()
    const { orderStatus, phase, availableDiamonds, statusMessage } = answer
    const facts = `traceId=${traceId} orderId=${orderId}`
    if (!session.isCurrent) return logger.info(`钻石充值结果已丢弃: ${facts} status=${orderStatus}`)
    if (phase === 'paid') {
      await this.options.onPaid(session, availableDiamonds)
      logger.info(`钻石充值成功: ${facts} diamonds=${availableDiamonds ?? ''}`)
      AppToast.show('充值成功')
    } else if (phase === 'failed') {
      logger.warning(`钻石充值未完成: ${facts} status=${orderStatus}`)
      AppToast.show(statusMessage ?? '支付未完成，请稍后重试')
    } else {
      logger.warning(`钻石充值结果待确认: ${facts} status=${orderStatus}`)
      unclear.set(orderId, { payer: session, open })
      AppToast.show(unconfirmed)
    }
  }

  async #poll(orderId: string, session: UserSession): Promise<DiamondRechargeOrderStatusResp> {
    logger.info(`钻石充值订单轮询开始: orderId=${orderId} maxAttempts=${maxPollAttempts}`)
    for (let attempt = 1; ; attempt++) {
      const answer = await this.options.service.fetchOrderStatus(orderId)
      logger.info(`钻石充值订单轮询结果: orderId=${orderId} attempt=${attempt} status=${answer.orderStatus}`)
      if (answer.phase !== 'open') {
        this.forget()
        return answer
      }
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
