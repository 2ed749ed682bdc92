import { asMap, readText } from '../../lib_base/util/record_reader'

/** Which order "/orders/detail" shows. */
export interface ServiceOrderDetailRouteArgs {
  readonly serviceOrderId: string
}

/** Nothing without an order. */
const tryParse = (args: unknown): ServiceOrderDetailRouteArgs | undefined => {
  const serviceOrderId = readText(asMap(args).serviceOrderId)
  return serviceOrderId === '' ? undefined : { serviceOrderId }
}

export const ServiceOrderDetailRouteArgs = { tryParse }

/** The order whose money "/orders/refund/apply" asks for, and "/orders/refund/detail" follows. */
export type OrderRefundRouteArgs = ServiceOrderDetailRouteArgs
export const OrderRefundRouteArgs = { tryParse }
