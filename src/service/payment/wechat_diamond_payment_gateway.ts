/*
 * Pays a diamond order through the WeChat kit, whose answer comes later as an event and not from
 * the call. A complete payload is registered, checked for an installed WeChat and handed over;
 * then the payment waits for the next 'pay' event or the time limit, whichever is first. `#answer`
 * links the two sides: it is set only while a payment waits, and the event handler resolves it.
 * Calls made during a payment share its result.
 */
import { Lifetime } from '../../lib_base/controller/lifetime'
import { logger } from '../../lib_base/log/x_log'
import { readOptionalWhole } from '../../lib_base/util/record_reader'
import { SingleFlight } from '../../lib_base/util/single_flight'
import type { DiamondRechargePrepareResp } from '../../model/wallet/diamond_order'
import { type Clock, nextMicros } from '../../platform/clock/clock'
import { KitError, KitMissingError } from '../../platform/kit/kit'
import type { WechatPayRequest, WechatPaySdk } from '../../platform/payment/payment_sdks'
import type { WechatResponse } from '../../platform/third_party_login/login_sdks'
import type { DiamondPaymentGateway, DiamondPaymentResult } from './diamond_payment_gateway'

/**
 * Counted from just before the hand-over. When it runs out the result is 'unknown', as the buyer
 * may have paid all the same.
 */
const answerLimitMs = 60_000
const unconfirmed: DiamondPaymentResult = { status: 'unknown', message: '支付结果待确认' }

/** WeChat's answers name no order: only one payment runs at a time, and the next answer belongs to it. */
export class WechatDiamondPaymentGateway extends Lifetime implements DiamondPaymentGateway {
  /**
   * Keeps a second payment from replacing `#answer` while the first still waits; a call that joins
   * hands nothing over itself.
   */
  readonly #payments = new SingleFlight<DiamondPaymentResult>()
  #answer: ((result: DiamondPaymentResult) => void) | undefined

  constructor(
    private readonly sdk: WechatPaySdk,
    clock?: Clock,
  ) {
    super(clock)
    // Listens for as long as the gateway lives, not per payment, so events also come when nobody
    // waits for them.
    this.listen(sdk.events, (response) => this.#take(response))
  }

  async pay({ payPayload }: DiamondRechargePrepareResp): Promise<DiamondPaymentResult> {
    const traceId = `wechat_pay_${nextMicros(this.clock)}`
    const request = requestOf(payPayload)
    if (!request) {
      logger.warning(`微信支付参数不完整: traceId=${traceId}`)
      return { status: 'failed', message: '微信支付参数不完整' }
    }
    if (this.#payments.isRunning()) logger.info(`微信支付复用进行中请求: traceId=${traceId}`)
    return this.#payments.run(() => this.#pay(request, traceId))
  }

  /** A payment that is still on its way ends with its time limit. */
  dispose(): void {
    logger.info('微信支付网关释放')
    this.close()
    // From here no event can end a waiting payment; the timer holds its own `resolve` and still
    // does.
    this.#answer = undefined
  }

  async #pay(request: WechatPayRequest, traceId: string): Promise<DiamondPaymentResult> {
    const { appId, partnerId, prepayId, timestamp } = request
    logger.info(
      `微信支付开始: traceId=${traceId}, appId=${appId}, partnerId=${partnerId}, prepayId=${prepayId}, timestamp=${timestamp}`,
    )
    try {
      if (!(await this.sdk.registerApp(appId))) {
        logger.warning(`微信支付能力注册失败: traceId=${traceId} appId=${appId}`)
        return { status: 'failed', message: '微信支付能力注册失败' }
      }
      logger.info(`微信支付能力注册成功: traceId=${traceId} appId=${appId}`)
      if (!(await this.sdk.isInstalled())) return notInstalled(traceId)
      const result = await this.#handOver(request, traceId)
      logger.info(`微信支付结束: traceId=${traceId}, status=${result.status}, message=${result.message}`)
      return result
    } catch (error) {
      // A missing kit is the same to the user as a missing WeChat. Errors that don't come from the
      // kit are thrown on to the caller.
      if (error instanceof KitMissingError) return notInstalled(traceId)
      if (!(error instanceof KitError)) throw error
      logger.error(`微信支付平台异常: traceId=${traceId}`, { error })
      // Code and message are searched together, so it doesn't matter which of them carries the
      // text.
      const isUnassigned = `${error.code} ${error.message}`.includes('Unassigned WxApi')
      const message = isUnassigned ? '微信支付能力初始化失败，请稍后重试' : '微信支付失败，请稍后重试'
      return { status: 'failed', message }
    }
  }

  /**
   * The wait is set up before the kit is called, because the event may come before `sdk.pay`
   * returns. A promise runs its function at once, so `#answer` and the timer are in place by then.
   */
  async #handOver(request: WechatPayRequest, traceId: string): Promise<DiamondPaymentResult> {
    let stopWaiting = () => {}
    const answer = new Promise<DiamondPaymentResult>((resolve) => {
      this.#answer = resolve
      stopWaiting = this.clock.after(answerLimitMs, () => resolve(unconfirmed))
    })
    try {
      if (!(await this.sdk.pay(request))) {
        logger.warning(`拉起微信支付失败: traceId=${traceId}`)
        return { status: 'failed', message: '拉起微信支付失败' }
      }
      return await answer
    } finally {
      // Runs after a refused or failed hand-over too, so that no timer stays behind and events
      // between payments are ignored.
      stopWaiting()
      this.#answer = undefined
    }
  }

  /**
   * Code 0 is success and -2 a cancellation. Any other code leaves the outcome open, with the
   * trimmed error text if there is one: -1 with ' 忙 ' gives 'unknown' and '忙'.
   */
  #take({ type, errCode, errStr = '' }: WechatResponse): void {
    if (type !== 'pay' || !this.#answer) return
    logger.info(`微信支付回调: errCode=${errCode}, errStr=${errStr}, type=${type}`)
    if (errCode === 0) this.#answer({ status: 'success', message: '' })
    else if (errCode === -2) this.#answer({ status: 'cancelled', message: '已取消微信支付' })
    else this.#answer({ status: 'unknown', message: errStr.trim() || unconfirmed.message })
  }
}

function notInstalled(traceId: string): DiamondPaymentResult {
  logger.warning(`当前设备未安装微信: traceId=${traceId}`)
  return { status: 'unavailable', message: '当前设备未安装微信' }
}

/**
 * Gives undefined if any text is missing or empty. The timestamp is compared with undefined
 * because 0 is a number too and would fail a plain truth test.
 */
function requestOf(payload: Readonly<Record<string, string>>): WechatPayRequest | undefined {
  const { appId, partnerId, prepayId, packageValue, nonceStr, sign } = payload
  const timestamp = readOptionalWhole(payload.timestamp)
  if (!appId || !partnerId || !prepayId || !packageValue || !nonceStr || !sign) return undefined
  if (timestamp === undefined) return undefined
  return { appId, partnerId, prepayId, packageValue, nonceStr, timestamp, sign }
}
