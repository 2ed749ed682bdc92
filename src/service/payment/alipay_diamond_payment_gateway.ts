/*
 * Pays a diamond order through the Alipay kit and turns whatever comes back, an answer or an
 * error, into a `DiamondPaymentResult`. An order without an order string ends before the kit is
 * touched. Otherwise the app id inside that string is registered if it is new, the string is
 * handed over, and the status code in the answer decides the result. The last registered app id is
 * the only state kept between payments.
 */
import { logger } from '../../lib_base/log/x_log'
import { readText } from '../../lib_base/util/record_reader'
import type { DiamondRechargePrepareResp } from '../../model/wallet/diamond_order'
import { nextMicros } from '../../platform/clock/clock'
import { KitError, KitMissingError } from '../../platform/kit/kit'
import type { AlipaySdk } from '../../platform/payment/payment_sdks'
import type { DiamondPaymentGateway, DiamondPaymentResult } from './diamond_payment_gateway'

const failure = '支付宝支付失败，请稍后重试'

export class AlipayDiamondPaymentGateway implements DiamondPaymentGateway {
  /**
   * Set only after a registration succeeded, so a failed one is tried again with the next payment.
   * An order with another app id registers anew.
   */
  #registeredAppId = ''

  constructor(private readonly sdk: AlipaySdk) {}

  async pay({ payPayload }: DiamondRechargePrepareResp): Promise<DiamondPaymentResult> {
    const orderString = payPayload.orderString ?? ''
    if (orderString === '') {
      logger.warning('支付宝支付已拦截: orderString 为空')
      return { status: 'failed', message: '支付宝支付参数不完整' }
    }
    const traceId = `alipay_pay_${nextMicros()}`
    logger.info(`支付宝支付开始: traceId=${traceId}, orderLength=${orderString.length}`)
    try {
      await this.#registerAppIfNeeded(orderString)
      const answer = await this.sdk.pay(orderString)
      const [resultStatus, memo] = [readText(answer.resultStatus), readText(answer.memo)]
      logger.info(`支付宝支付结果返回: traceId=${traceId}, resultStatus=${resultStatus}, memo=${memo}`)
      return resultOf(resultStatus, memo)
    } catch (error) {
      return explain(error, traceId)
    }
  }

  /**
   * There is no listener or timer to release here.
   */
  dispose(): void {}

  /** A payment works without it too. */
  async #registerAppIfNeeded(orderString: string): Promise<void> {
    const appId = appIdOf(orderString)
    if (appId === '' || appId === this.#registeredAppId) return
    try {
      await this.sdk.registerApp(appId)
      this.#registeredAppId = appId
      logger.info(`支付宝支付 registerApp 成功: appId=${appId}`)
    } catch (error) {
      // The payment itself will tell that the kit is missing.
      if (error instanceof KitMissingError) return
      if (error instanceof KitError) {
        const { code, message } = error
        logger.warning(`支付宝支付 registerApp 平台异常已忽略: code=${code}, message=${message}`)
      } else logger.error('支付宝支付 registerApp 异常已忽略', { error })
    }
  }
}

/**
 * Takes the app id out of the query-like order string: 'a=1&app_id=20%2B1&sign=s' gives '20+1'.
 * Plus signs become spaces before decoding, so that an encoded plus survives. Without an `app_id`
 * the result is empty, and nothing is registered.
 */
function appIdOf(orderString: string): string {
  const encoded = /(?:^|&)app_id=([^&]*)/.exec(orderString)?.[1]?.trim() ?? ''
  try {
    return decodeURIComponent(encoded.replaceAll('+', ' ')).trim()
  } catch {
    // A malformed escape makes `decodeURIComponent` throw; the text is then used undecoded.
    return encoded
  }
}

/**
 * Codes that leave the outcome open become 'unknown', not 'failed', so that nobody is told that a
 * payment failed which may have gone through. The memo is shown for open and failed outcomes if
 * there is one; a cancellation has its fixed text.
 */
function resultOf(resultStatus: string, memo: string): DiamondPaymentResult {
  switch (resultStatus) {
    case '9000':
      return { status: 'success', message: '' }
    case '6001':
      return { status: 'cancelled', message: '已取消支付宝支付' }
    case '8000':
    case '6004':
      return { status: 'unknown', message: memo || '支付结果待确认' }
  }
  return { status: 'failed', message: memo || failure }
}

/**
 * A missing kit gets its own advice, and a `KitError` shows its message unless that is blank.
 * Other errors show the general text, and their details go to the log only.
 */
function explain(error: unknown, traceId: string): DiamondPaymentResult {
  if (error instanceof KitMissingError) {
    logger.error(`支付宝支付插件缺失: traceId=${traceId}, message=${error.message}`)
    return { status: 'failed', message: '支付宝支付能力未生效，请卸载后重新安装当前 App 再重试' }
  }
  if (!(error instanceof KitError)) {
    logger.error(`支付宝支付异常: traceId=${traceId}`, { error })
    return { status: 'failed', message: failure }
  }
  const { code, message } = error
  logger.warning(`支付宝支付平台异常: traceId=${traceId}, code=${code}, message=${message}`)
  return { status: 'failed', message: message.trim() || failure }
}
