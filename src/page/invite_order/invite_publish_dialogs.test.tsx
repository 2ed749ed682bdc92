// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { appNavigator } from '../../lib_base/routers/navigator'
import { settle } from '../../lib_base/testing/fake_clock'
import type { InviteOrderConfirmLogic } from '../../logic/invite_order/invite_order_confirm_logic'
import { publishOrRecharge } from './invite_publish_dialogs'

// Gives each test the same stack to start from, with only the home page on it.
beforeEach(() => void appNavigator.replaceAll('/home'))

test('a new order waits below whatever has come over its page meanwhile, such as a call', async () => {
  void appNavigator.push('/invite-order/confirm')
  // Replaced by the promise's resolver once `logic.publish` runs, so the test decides when the
  // server's answer arrives.
  let publish = (_: object) => {}
  const logic = {
    preview: { balanceEnough: true },
    args: { ruleConfig: {} },
    publish: () => new Promise((done) => (publish = done)),
  } as unknown as InviteOrderConfirmLogic
  // Not awaited: it calls `logic.publish` before its first wait, and the call page has to come
  // while the answer is still due.
  void publishOrRecharge(logic, appNavigator.top!)
  void appNavigator.push('/call/session')
  publish({ orderId: '7', expireAt: '' })
  await settle()
  const names = appNavigator.routes.map(({ name }) => name)
  // The detail page has taken the confirm page's place, and the call stays on top.
  expect(names).toEqual(['/home', '/invite-order/detail', '/call/session'])
})
