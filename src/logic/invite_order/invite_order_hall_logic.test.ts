/*
 * Checks how chosen orders leave the hall and how the deadlines of its rows run, against a fake
 * back end and a fake clock. The event stream is registered before the logic opens, because it is
 * looked up then. Answers are made at each request, so a test changes items and sets off a reload
 * by a notice or by lookAgain.
 */
import { expect, test } from 'vitest'
import { registry } from '../../lib_base/controller/registry'
import { ApiClient } from '../../lib_base/net/api_client'
import { FakeClock } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { EventStream } from '../../lib_base/util/event_stream'
import {
  InviteOrderImNotificationCoordinator,
  type InviteOrderRealtimeEvent,
} from '../../manager/invite_order/invite_order_im_notification_coordinator'
import { UserResp } from '../../model/user/user_resp'
import { InviteOrderHallLogic } from './invite_order_hall_logic'

const order = (id: string, remainingSeconds = 60, expireAt = '') => ({
  summary: { id, expireAt },
  remainingSeconds,
})

async function setUp(answer: () => unknown) {
  const events = new EventStream<InviteOrderRealtimeEvent>()
  registry.delete(InviteOrderImNotificationCoordinator)
  registry.put(InviteOrderImNotificationCoordinator, { events } as InviteOrderImNotificationCoordinator)
  const clock = new FakeClock(Date.UTC(2026, 0, 1, 12))
  const http = new FakeHttp().on('GET /api/v1/invite-orders/hall', () => answer())
  const api = new ApiClient(http, clock)
  const logic = new InviteOrderHallLogic({ clock, api, users: { user: UserResp.anonymous } })
  logic.open()
  await clock.pass(0)
  const choose = (inviteOrderId: string) =>
    events.emit({ type: 'bidSelected', inviteOrderId, serviceOrderId: '' })
  return { logic, clock, choose, ids: () => logic.list.items.map(({ id }) => id).join() }
}

test('an order leaves the hall as soon as its companion is chosen, and no loading view comes between', async () => {
  let items = [order('a'), order('b')]
  const { logic, clock, choose, ids } = await setUp(() => ({ items }))
  expect(ids()).toBe('a,b')
  // A blank id is ignored, while ' b ' is trimmed and its row goes before any answer comes.
  choose(' ')
  choose(' b ')
  expect(ids()).toBe('a')
  items = [order('c')]
  // Without its last row the list reads empty, not loading, until the reload brings c.
  choose('a')
  expect([ids(), logic.list.state]).toEqual(['', 'empty'])
  await clock.pass(0)
  expect(ids()).toBe('c')
})

test('clocks run on when nothing new is said, and are the same for everybody where the end has a name', async () => {
  // The end is read as UTC+8: 20:01 is 12:01 UTC, 60 seconds after the clock's start.
  let items = [order('a'), order('b', 60, '2026-01-01T20:01:00')]
  const { logic, clock } = await setUp(() => ({ items }))
  const left = () => logic.list.items.map(({ deadline }) => (deadline - clock.now()) / 1000)
  await clock.pass(400)
  logic.lookAgain()
  await clock.pass(0)
  // Hearing 60 seconds again after 0.4 have passed doesn't move the deadline of a.
  expect(left()).toEqual([59.6, 59.6])
  items = [order('a', 30), order('b', 59, '2026-01-01T20:01:00')]
  logic.lookAgain()
  await clock.pass(0)
  // 30 is news, so a counts from now; b keeps to its named end despite the 59.
  expect(left()).toEqual([30, 59.6])
})
