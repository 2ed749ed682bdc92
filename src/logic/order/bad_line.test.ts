/*
 * Plays thirty orders against the sandbox back end over a line that loses requests and answers, to
 * see that trying again neither pays nor refunds twice. The logic of the two pages talks through
 * clientOf, while the test reads orders and balances straight from the sandbox, so it sees what
 * really happened there. In each round a buyer orders three units, the companion accepts, and then
 * refunds them one by one.
 */
import { expect, test } from 'vitest'
import { Accounts } from '../../../sandbox/accounts/accounts'
import { residentIds } from '../../../sandbox/accounts/people'
import { Companions } from '../../../sandbox/companions/companions'
import type { Method } from '../../../sandbox/core/api'
import { Dice } from '../../../sandbox/core/dice'
import { Orders } from '../../../sandbox/orders/orders'
import { Diamonds } from '../../../sandbox/wallet/diamonds'
import { useBackEnd } from '../../../tests/support/back_end'
import { registry } from '../../lib_base/controller/registry'
import { ApiClient } from '../../lib_base/net/api_client'
import type { Route } from '../../lib_base/routers/route'
import { settle } from '../../lib_base/testing/fake_clock'
import { noteOpenedPages } from '../../lib_base/testing/note_opened_pages'
import { EventStream } from '../../lib_base/util/event_stream'
import { ImSessionManager } from '../../manager/im/im_session_manager'
import { OrderConfirmRouteArgs } from '../../model/order/order_confirm_route_args'
import { type HttpEngine, HttpError, type HttpRequest } from '../../platform/http/http_engine'
import { OrderConfirmLogic } from './order_confirm_logic'
import { OrderRefundApplyLogic } from './refund/order_refund_apply_logic'

const navigator = noteOpenedPages()

const backEnd = useBackEnd()
/**
 * The same dice choose the people and skills and decide what becomes of each request.
 */
const dice = new Dice(5)

/** Some requests don't arrive, and some answers don't. */
const clientOf = (userId: string): ApiClient => {
  const send = async ({ method, url, body }: HttpRequest) => {
    const luck = dice.roll(0, 9)
    // Lost on the way there: the back end isn't asked, so nothing has changed.
    if (luck === 0) throw new HttpError('connectionError')
    const { pathname, search } = new URL(url, 'http://sandbox')
    const json = typeof body === 'string' ? JSON.parse(body) : {}
    const answer = backEnd.ask(userId, method as Method, pathname + search, json)
    // Lost on the way back. With a roll of 2 the back end has already done the work, yet the
    // caller sees an error. This has to stay below the ask, or no retry would meet a request that
    // was already carried out.
    if (luck < 4) throw new HttpError('receiveTimeout')
    return { status: 200, headers: new Headers(), body: JSON.stringify(answer) }
  }
  return new ApiClient({ send } as HttpEngine)
}

test('over a bad line each order is paid once and each unit refunded once, at the amount that was shown', async () => {
  registry.put(ImSessionManager, { messageStream: new EventStream() } as unknown as ImSessionManager)
  const { sandbox } = backEnd
  const [orders, diamonds] = [sandbox.service(Orders), sandbox.service(Diamonds)]
  const people = residentIds(sandbox.service(Accounts))
  for (let round = 0; round < 30; round++) {
    const [buyer, companion] = dice.shuffle(people) as [string, string]
    const skill = dice.pick(sandbox.service(Companions).publishedSkillsOf(companion))
    const serviceItemId = dice.pick(skill.published.serviceItems).id
    const wish = { companionUserId: companion, companionSkillId: skill.id, serviceItemId, quantity: 3 }
    // Both are taken before the order is placed, as the check below counts from them.
    const [before, savings] = [orders.of(buyer, 'buyer').length, diamonds.balance(buyer)]

    const confirm = new OrderConfirmLogic(OrderConfirmRouteArgs.tryParse(wish)!, {
      api: clientOf(buyer),
      users: { userId: buyer },
    })
    confirm.open()
    await settle()
    // Forgets the pages of earlier rounds, which would end the loop below before anything was
    // ordered.
    navigator.replace.mockClear()
    // Goes on until the page is replaced. A quote that got lost is loaded again, as nothing can be
    // ordered without canOrder.
    while (navigator.replace.mock.calls.length === 0) {
      if (confirm.canOrder) await confirm.tapPrimaryButton()
      else await confirm.loadQuote()
    }
    confirm.close()
    const [order, ...others] = orders.of(buyer, 'buyer')
    const price = confirm.quote?.payableAmountDiamond
    // With 2 orders before there must now be 3, so 2 others. The round stands in the list to show
    // up in a failure.
    expect([round, others.length, savings - diamonds.balance(buyer)]).toEqual([round, before, price])

    const { id } = order!
    // Asked directly, not over the bad line, so the order is accepted before the refunds begin.
    backEnd.ask(companion, 'POST', `/api/v1/service-orders/${id}/accept`)
    for (let unit = 1; unit <= 3; unit++) {
      const apply = new OrderRefundApplyLogic({ serviceOrderId: id }, { isOpen: true } as Route, {
        api: clientOf(companion),
        users: { userId: companion },
        picker: { pickImages: async () => [] },
      })
      apply.open()
      await settle()
      while (!apply.isIdle) await apply.loadDetail()
      apply.updateQuantity(1)
      apply.form.reason = '其他'
      apply.form.description.text = '临时有事'
      // Read before submitting, to compare what was shown with what is refunded.
      const amount = apply.refundAmountDiamond
      while (!apply.isSubmitted) await apply.submit()
      apply.close()
      const { refunds } = orders.find(id, buyer)
      expect([round, refunds.length, refunds.at(-1)?.amount]).toEqual([round, unit, amount])
    }
  }
})
