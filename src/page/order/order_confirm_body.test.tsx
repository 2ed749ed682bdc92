// @vitest-environment happy-dom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { OrderConfirmLogic } from '../../logic/order/order_confirm_logic'
import { OrderConfirmRouteArgs } from '../../model/order/order_confirm_route_args'
import { OrderConfirmBody } from './order_confirm_body'

test('a unit too many can be taken back before its price is there, and the last one stays', async () => {
  const asked: unknown[] = []
  // Only the first quote is answered. Later ones stay pending for good, so the stepper keeps
  // showing 1 while newer amounts wait for their price.
  const http = new FakeHttp().on('POST /api/v1/service-orders/quote', ({ body }) => {
    asked.push(body.quantity)
    return asked.length === 1 ? { ...body, payableAmountDiamond: 30 } : new Promise(() => {})
  })
  const option = { companionSkillId: 's', serviceItemId: 'i' }
  const args = OrderConfirmRouteArgs.tryParse({ companionUserId: 'c', ...option, serviceOptions: [option] })
  const logic = new OrderConfirmLogic(args!, { api: new ApiClient(http), users: { userId: 'u' } })
  logic.open()
  // The body draws nothing without a quote. Rendered earlier, it would have no buttons, and the
  // optional click would pass over them silently.
  await settle()
  const root = document.createElement('div')
  act(() => render(<OrderConfirmBody logic={logic} />, root))
  // Plus asks for 2 and a later minus takes that back with 1. The other taps on minus, at one
  // unit, must not ask for 0.
  for (const key of ['minus', 'plus', 'minus', 'minus'])
    act(() => root.querySelector<HTMLElement>(`[data-key=order_confirm_quantity_${key}]`)?.click())
  // Gives any surplus request the time to show up in asked.
  await settle()
  expect(asked).toEqual([1, 2, 1])
  render(null, root)
  logic.close()
})
