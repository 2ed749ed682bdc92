/*
 * Answers each attempt to buy with a failed result, and tells the store that a delivered purchase
 * is finished. The ids of finished purchases are kept in memory for the life of the gateway, so
 * one object has to be shared for repeated calls to be noticed.
 */
import { logger } from '../../lib_base/log/x_log'
import { fingerprint } from '../../lib_base/net/request_id'
import type { DiamondAppleIapPurchaseResult } from '../../model/wallet/diamond_apple_iap_models'

/** The store's own record of a purchase. */
interface StorePurchase {
  readonly purchaseId: string
  readonly productId: string
  readonly transactionDate: string
  readonly localVerificationData: string
  readonly isAwaitingFinish: boolean
}

export interface AppStoreClient {
  finish(purchase: StorePurchase, transactionId: string): Promise<void>
}

/** Buys in the App Store, which this device hasn't: only a purchase that was made elsewhere can be finished. */
export class DiamondAppleIapPaymentGateway {
  /**
   * Holds ids that are finished or being finished right now.
   */
  readonly #finished = new Set<string>()

  constructor(private readonly store: AppStoreClient) {}

  /**
   * Doesn't throw: the failure lies in status and message, and the product id is handed back with
   * the other fields blank.
   */
  async purchase(productId: string, appAccountToken: string): Promise<DiamondAppleIapPurchaseResult> {
    logger.info(`Apple IAP 不可用: productId=${productId} hasToken=${appAccountToken !== ''}`)
    return {
      status: 'failed',
      productId,
      transactionId: '',
      originalTransactionId: '',
      signedTransactionInfo: '',
      receiptData: '',
      environment: '',
      appAccountToken: '',
      message: 'Apple 支付仅支持 iOS 设备',
    }
  }

  /** Tells the store, once, that the user has what they paid for. */
  async completePurchase({ purchaseDetails }: DiamondAppleIapPurchaseResult): Promise<void> {
    // The cast checks nothing at run time; the details are taken to have the store's shape.
    const purchase = purchaseDetails as StorePurchase | undefined
    if (!purchase?.isAwaitingFinish) return
    const transactionId = transactionIdOf(purchase)
    if (this.#finished.has(transactionId)) return
    // Added before the await, so a second call that comes in meanwhile returns at once instead of
    // finishing the purchase twice.
    this.#finished.add(transactionId)
    const facts = `reason=confirm_success productId=${purchase.productId} transactionId=${transactionId}`
    try {
      await this.store.finish(purchase, transactionId)
      logger.info(`Apple IAP completePurchase 成功: ${facts}`)
    } catch (error) {
      // Forgets the id again so that a later call can retry; the error still reaches the caller.
      this.#finished.delete(transactionId)
      logger.warning(`Apple IAP completePurchase 失败: ${facts} error=${error}`)
      throw error
    }
  }
}

/**
 * Finds a key for the purchase, from the most exact source to the least: its own id, product and
 * date, product and a fingerprint of the verification data, and last the product alone. With a
 * blank id, product 'p1' and date '1700' give 'p1@1700'.
 */
function transactionIdOf(purchase: StorePurchase): string {
  const [id, product] = [purchase.purchaseId.trim(), purchase.productId.trim()]
  if (id !== '') return id
  if (purchase.transactionDate.trim() !== '') return `${product}@${purchase.transactionDate.trim()}`
  const data = purchase.localVerificationData
  return data === '' ? product : `${product}#${fingerprint(data)}`
}
