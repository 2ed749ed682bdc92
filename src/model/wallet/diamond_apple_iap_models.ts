import type { DiamondRechargePrepareResp } from './diamond_order'

/** How one purchase in the App Store ended. */
export type DiamondAppleIapPurchaseStatus = 'purchased' | 'restored' | 'pending' | 'cancelled' | 'failed'

/** Texts that the store didn't give are empty. */
export interface DiamondAppleIapPurchaseResult {
  readonly status: DiamondAppleIapPurchaseStatus
  readonly productId: string
  readonly transactionId: string
  readonly originalTransactionId: string
  readonly signedTransactionInfo: string
  readonly receiptData: string
  readonly environment: string
  readonly appAccountToken: string
  /** For the user, when it wasn't paid. */
  readonly message: string
  /** The store's own record, which finishes the purchase. */
  readonly purchaseDetails?: unknown
}

/** Proves the purchase to the back end. */
export const DiamondAppleIapConfirmReq = {
  toJson(
    { orderId, routeId }: Pick<DiamondRechargePrepareResp, 'orderId' | 'routeId'>,
    result: DiamondAppleIapPurchaseResult,
  ) {
    const { productId, transactionId, originalTransactionId } = result
    const { signedTransactionInfo, receiptData, environment, appAccountToken } = result
    const given = Object.entries({ signedTransactionInfo, receiptData, environment, appAccountToken })
      .map(([key, text]) => [key, text.trim()] as const)
      .filter(([, text]) => text !== '')
    return {
      orderId: orderId.trim(),
      routeId: routeId.trim(),
      appleProductId: productId.trim(),
      transactionId: transactionId.trim(),
      originalTransactionId: originalTransactionId.trim() || transactionId.trim(),
      ...Object.fromEntries(given),
    }
  },
}
