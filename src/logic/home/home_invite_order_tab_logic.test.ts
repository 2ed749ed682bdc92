import { expect, test, vi } from 'vitest'
import { settle } from '../../lib_base/testing/fake_clock'
import { type InviteOrderStatus, InviteOrderSummaryResp } from '../../model/invite_order/invite_order_models'
import { UserResp } from '../../model/user/user_resp'
import { HomeInviteOrderTabLogic } from './home_invite_order_tab_logic'

const order = (id: string, fields: object = {}) =>
  InviteOrderSummaryResp.fromJson({ id, status: 'PUBLISHED', ...fields })

async function open(orders: readonly InviteOrderSummaryResp[]) {
  const fetchMyList = vi.fn(async (_statuses: readonly InviteOrderStatus[]) => orders)
  const logic = new HomeInviteOrderTabLogic({
    service: { fetchMyList },
    users: { user: UserResp.fromJson({}) },
  })
  logic.open()
  await settle()
  return { logic, fetchMyList, asked: () => fetchMyList.mock.calls.map(([[status]]) => status) }
}

test('one’s own orders come first, and those of another status don’t come at all', async () => {
  const { logic } = await open([
    order('1'),
    order('2', { isMine: 1 }),
    order('3', { status: 'CANCELED' }),
    order('4'),
    order('5', { isMine: 'true' }),
  ])
  expect(logic.sections.ongoing.items.map(({ id }) => id).join('')).toBe('2514')
})

test('completed orders are loaded when they are looked at, and from then on as often as the others', async () => {
  const { logic, fetchMyList, asked } = await open([])
  const lookAgain = () => {
    logic.lookAgain()
    return settle()
  }
  await lookAgain()
  fetchMyList.mockRejectedValueOnce(new Error('忙'))
  for (const section of ['completed', 'ongoing', 'completed'] as const) logic.show(section)
  await settle()
  expect(logic.sections.completed.viewStateError?.message).toBe('忙')
  expect(asked()).toEqual(['published', 'published', 'completed'])
  await lookAgain()
  expect(asked().slice(3)).toEqual(['published', 'completed'])
})

test('who comes back from an order sees what became of it, although an older answer is on its way', async () => {
  const { logic, fetchMyList } = await open([order('1')])
  let answerLate = (_orders: readonly InviteOrderSummaryResp[]) => {}
  fetchMyList.mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)))
  fetchMyList.mockResolvedValueOnce([order('2')])
  logic.lookAgain()
  logic.lookAgain()
  await settle()
  answerLate([order('1')])
  await settle()
  expect(logic.sections.ongoing.items.map(({ id }) => id)).toEqual(['2'])
})
