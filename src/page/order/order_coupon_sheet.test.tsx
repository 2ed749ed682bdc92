// @vitest-environment happy-dom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { expect, test, vi } from 'vitest'
import { appNavigator } from '../../lib_base/routers/navigator'
import { RouteContext } from '../../lib_base/routers/route_context'
import { settle } from '../../lib_base/testing/fake_clock'
import type { OrderConfirmLogic } from '../../logic/order/order_confirm_logic'
import { OrderQuoteResp } from '../../model/order/order_quote_models'
import { showOrderCouponSheet } from './order_coupon_sheet'

/**
 * The click loop puts order_confirm_ in front, so this finds the row that takes no coupon.
 */
const none = 'coupon_none'
const quote = OrderQuoteResp.fromJson({
  couponPreview: { availableCoupons: [{ id: 'a' }, { id: 'b' }], unavailableCoupons: [{ id: 'off' }] },
})

// The columns are a label, the coupon already selected, the keys tapped in order and the ids that
// must reach chooseCoupon. An empty last column means that confirming must not call it.
test.each([
  ['without a coupon', undefined, [none], []],
  ['with one', 'a', [], []],
  ['with one', 'a', ['available_coupon_b', 'available_coupon_a'], []],
  ['with one', 'a', ['available_coupon_b'], ['b']],
  ['with one', 'a', [none], ['none']],
  // It may fit again at the price that is on its way.
  ['with one that doesn’t fit', 'off', [], []],
  ['with one that doesn’t fit', 'off', [none], ['none']],
])('who comes %s (%s), taps %j and confirms chooses %j', async (_, selectedCouponId, taps, chosen) => {
  void appNavigator.replaceAll('/orders/confirm')
  const chooseCoupon = vi.fn()
  void showOrderCouponSheet({ selectedCouponId, chooseCoupon } as unknown as OrderConfirmLogic, quote)
  await settle()
  // Read after settling, because the top route must by now be the sheet's own; its view is what
  // gets rendered below.
  const route = appNavigator.top!
  const root = document.createElement('div')
  act(() => render(<RouteContext value={route}>{route.options.view?.(route)}</RouteContext>, root))
  // Confirm comes last, and every click has its own act so that the sheet renders again in
  // between. In one shared act, confirm could still run the handler from before the tap.
  for (const key of [...taps, '优惠券_confirm_button'])
    act(() => root.querySelector<HTMLElement>(`[data-key=order_confirm_${key}]`)?.click())
  expect(chooseCoupon.mock.calls.map(([id]) => id || 'none')).toEqual(chosen)
})
