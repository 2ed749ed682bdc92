/*
 * Drives OrderCenterLogic and its card actions against a fake back end whose state is the orders
 * array. The list handler filters and pages that array, and handlers made by onCall change it, so
 * later lists agree with earlier answers. A test fills orders before open, which already loads the
 * first list, and sets up a call before the action that makes it. Cards are then read from the
 * lists the logic holds, not from the array.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { registry } from '../../../lib_base/controller/registry'
import { ApiClient } from '../../../lib_base/net/api_client'
import { ApiResult } from '../../../lib_base/net/api_result'
import { settle } from '../../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../../lib_base/testing/fake_http'
import { noteOpenedPages } from '../../../lib_base/testing/note_opened_pages'
import { toasts } from '../../../lib_base/testing/toasts'
import { EventStream } from '../../../lib_base/util/event_stream'
import { ImSessionManager } from '../../../manager/im/im_session_manager'
import { UserManager } from '../../../manager/user/user_manager'
import type { OrderCardActionType } from '../../../model/order/order_card_view_data'
import { OrderCenterRouteArgs, type OrderStatusFilter } from '../../../model/order/order_center_route_args'
import { UserResp } from '../../../model/user/user_resp'
import { OrderCenterLogic } from './order_center_logic'

const navigator = noteOpenedPages()

const root = '/api/v1/service-orders'

interface Order {
  readonly id: string
  readonly orderStatus: string
  readonly createTime: string
  readonly companionUserId?: string
  readonly actions?: object
}

/** The newest first. */
let orders: readonly Order[] = []
let http = new FakeHttp()
/**
 * A filter that isn't named here lets every order through.
 */
const filters: Readonly<Record<string, string>> = { ONGOING: 'SERVING', COMPLETED: 'COMPLETED' }

beforeEach(() => {
  vi.clearAllMocks()
  registry.delete(ImSessionManager)
  registry.put(ImSessionManager, { messageStream: new EventStream() } as unknown as ImSessionManager)
  // Reads orders at each request, so what a test assigns later counts as well.
  http = new FakeHttp().on(`GET ${root}`, ({ query: { statusFilter = '', page, pageSize } }) => {
    const status = filters[statusFilter]
    const list = orders.filter(({ orderStatus }) => !status || orderStatus === status)
    // Pages count from 1: page 2 at 50 a page starts at index 50.
    const start = (Number(page) - 1) * Number(pageSize)
    return { items: list.slice(start, start + Number(pageSize)), page, size: pageSize, total: list.length }
  })
})

/**
 * The ids count down from 1000, so some(2) gives 1000 and 999.
 */
const some = (count: number, orderStatus = 'SERVING'): readonly Order[] =>
  Array.from({ length: count }, (_, at) => ({
    id: String(1000 - at),
    orderStatus,
    createTime: `2026-01-01T00:00:${1000 - at}`,
    actions: { canConfirmComplete: true, canAccept: true },
  }))

/** What the back end does when somebody calls it, and answers. */
const onCall = (id: string, call: string, change: Partial<Order>) =>
  http.on(`POST ${root}/${id}/${call}`, () => {
    // The flags are emptied before the change is spread in, so a change can bring flags of its
    // own. A new array is made, which leaves a list kept by a test as it was.
    orders = orders.map((order) => (order.id === id ? { ...order, actions: {}, ...change } : order))
    const order = orders.find((each) => each.id === id)
    return { order, actions: order?.actions, orderStatus: order?.orderStatus }
  })

/**
 * The user is set before the logic is made, and settle lets the first load finish before the test
 * goes on.
 */
async function open(args: object = {}, user: object = {}): Promise<OrderCenterLogic> {
  const users = new UserManager()
  users.user = UserResp.fromJson({ userId: 'me', ...user })
  const logic = new OrderCenterLogic(OrderCenterRouteArgs.tryParse(args), { api: new ApiClient(http), users })
  logic.open()
  await settle()
  return logic
}

const idsIn = (logic: OrderCenterLogic, filter: OrderStatusFilter) =>
  logic.queryFor('mine', filter).list.items.map(({ id }) => id)

/**
 * Makes a new card at each call. A card held from earlier wouldn't show that an action has begun
 * or ended since.
 */
function cardOf(logic: OrderCenterLogic, id: string, filter: OrderStatusFilter = 'all') {
  const query = logic.queryFor('mine', filter)
  const order = query.list.items.find((each) => each.id === id)
  if (!order) throw new Error(`no order ${id}`)
  return logic.cardOf(order, query)
}

/**
 * Taps the card as it looks now, with its loading and disabled flags.
 */
const tap = (logic: OrderCenterLogic, id: string, type: OrderCardActionType) => {
  const card = cardOf(logic, id)
  const action = card.actions.find((each) => each.type === type)
  return logic.actions.handleCardActionTap(action!, card)
}

test('an order that is completed shows so in each list that is loaded, where its time puts it', async () => {
  // Gives SERVING, COMPLETED, SERVING, COMPLETED, so the third order is still to be completed and
  // has a completed one on either side.
  orders = some(4).map((order, at) =>
    at === 2 ? order : { ...order, orderStatus: ['SERVING', 'COMPLETED'][at % 2]! },
  )
  const [first, second, third, last] = orders.map(({ id }) => id) as [string, string, string, string]
  const logic = await open()
  // Loads the completed list before the change, so that the order has to be put into a list that
  // is already there.
  logic.selectFilter('completed')
  await settle()
  onCall(third, 'confirm-complete', { orderStatus: 'COMPLETED' })
  await logic.actions.confirmCompleteOrder(cardOf(logic, third))
  expect(toasts).toEqual(['订单已完成'])
  expect(idsIn(logic, 'all')).toEqual([first, second, third, last])
  expect(cardOf(logic, third)).toMatchObject({ statusText: '已完成', actionInFlight: false })
  expect(idsIn(logic, 'completed')).toEqual([second, third, last])
  // This list was not opened before, and the change doesn't fill it.
  expect(logic.queryFor('mine', 'ongoing').list.state).toBe('busy')
})

test('of many orders none is missing, although some leave the list while its pages come', async () => {
  orders = some(180)
  const logic = await open({ initialFilter: 'ongoing' })
  const { list } = logic.queryFor('mine', 'ongoing')
  // The first two leave from within the first page, and 951 is the fiftieth order. At 50 a page,
  // once 1000 is gone the second page of the back end starts with 949, so 950 would be missed by
  // simply asking for the next page.
  for (const id of ['1000', '960', '951']) {
    onCall(id, 'confirm-complete', { orderStatus: 'COMPLETED' })
    await logic.actions.confirmCompleteOrder(cardOf(logic, id, 'ongoing'))
    await list.loadMore()
  }
  while (list.hasMore) await list.loadMore()
  const left = orders.filter(({ orderStatus }) => orderStatus === 'SERVING')
  // Comparing the whole list in order finds duplicates as well as gaps.
  expect(idsIn(logic, 'ongoing')).toEqual(left.map(({ id }) => id))
})

test('a card does one thing at a time, and a refusal leaves it as it was', async () => {
  orders = some(2)
  const logic = await open()
  // Holds the answer back until the test calls it, so the card can be looked at while the action
  // runs.
  let answer = () => {}
  http.on(
    `POST ${root}/1000/accept`,
    () => new Promise((done) => (answer = () => done(new ApiResult(409, null, '订单已取消')))),
  )
  // Not awaited here, since it can't end before answer is called below.
  const accepting = tap(logic, '1000', 'acceptOrder')
  await settle()
  expect(cardOf(logic, '1000')).toMatchObject({
    actionInFlight: true,
    actions: [
      { type: 'acceptOrder', isLoading: true },
      { isLoading: false, isDisabled: true },
    ],
  })
  expect(cardOf(logic, '999').actionInFlight).toBe(false)
  // Neither the second tap nor the review may send anything. The tap stops at the flags of its
  // card, the review at the running action.
  const before = http.requests.length
  await tap(logic, '1000', 'acceptOrder')
  expect(await logic.actions.fetchReviewDetail(cardOf(logic, '1000'))).toBeUndefined()
  expect(http.requests).toHaveLength(before)
  answer()
  await accepting
  expect(toasts).toEqual(['订单已取消'])
  // The refusal speaks of a cancelled order, but the array still has it as SERVING, and that is
  // what the card shows.
  expect(cardOf(logic, '1000')).toMatchObject({ actionInFlight: false, statusText: '服务中' })
})

test('a list that was asked for before an order changed doesn’t take the change back', async () => {
  orders = some(1)
  const logic = await open()
  // Keeps the list from before the change, to be given as a late answer.
  const old = { items: orders, page: 1, size: 50, total: 1 }
  const answers: ((list: object) => void)[] = []
  // From here on lists wait until the test answers them.
  http.on(`GET ${root}`, () => new Promise((done) => answers.push(done)))
  // The order of steps matters: the refresh is asked for first, the order changes next, and only
  // then does the old list arrive.
  const refreshed = logic.queryFor('mine', 'all').list.refresh()
  onCall('1000', 'accept', { orderStatus: 'COMPLETED' })
  await tap(logic, '1000', 'acceptOrder')
  answers[0]?.(old)
  await refreshed
  expect(cardOf(logic, '1000').statusText).toBe('已完成')
  // However often something changes meanwhile, the list is there with its first answer.
  expect(answers).toHaveLength(1)
})

test('only who acts as a companion has orders to serve', async () => {
  const served = { initialTab: 'COMPANION' }
  const buyer = await open(served)
  // Neither the route nor a choice by hand brings this user to the other tab.
  buyer.selectPrimaryTab('companion')
  expect([buyer.selectedPrimaryTab, buyer.visiblePrimaryTabs]).toEqual(['mine', ['mine']])

  const companion = await open(served, {
    currentIdentity: 'COMPANION',
    companionSummary: { canSwitchPanel: true },
  })
  expect([companion.selectedPrimaryTab, companion.visiblePrimaryTabs]).toEqual([
    'companion',
    ['companion', 'mine'],
  ])
  // The tab must reach the request too, not just the selection on the page.
  expect(new URL(http.requests.at(-1)!.url, 'http://x').searchParams.get('primaryTab')).toBe('COMPANION')
})

test('an order can be placed again when it says enough', async () => {
  const known = { companionUserId: 'c', companionSkillId: 's', serviceItemId: 'i', companionNickname: '星野' }
  // The first order names all that the confirm page needs, the second names nothing, and the third
  // is an invite with a skill. Their flags are emptied because 再次下单 is offered only when no other
  // button is.
  orders = [
    { ...some(1, 'COMPLETED')[0]!, actions: {}, ...known },
    { ...some(1, 'CANCELED')[0]!, id: '2', actions: {} },
    {
      ...some(1, 'CANCELED')[0]!,
      id: '3',
      actions: {},
      ...{ sourceType: 'INVITE', skillId: 'k', inviteLevelOneId: 'l' },
    },
  ]
  const logic = await open()
  await tap(logic, '1000', 'orderAgain')
  // The order says no quantity, so the 1 comes from the route arguments.
  expect(navigator.push).toHaveBeenLastCalledWith(
    '/orders/confirm',
    expect.objectContaining({
      serviceItemId: 'i',
      quantity: 1,
      companionSnapshot: expect.objectContaining({ userId: 'c', nickname: '星野' }),
    }),
    undefined,
  )
  // Without the ids of companion, skill and service there is just the toast.
  await tap(logic, '2', 'orderAgain')
  expect(toasts).toEqual(['订单信息不完整，暂不能再次下单'])
  await tap(logic, '3', 'orderAgain')
  expect(navigator.push).toHaveBeenLastCalledWith(
    '/invite-order/create',
    expect.objectContaining({
      initialSkillId: 'k',
      initialLevelOneId: 'l',
      source: 'order_center:order_again',
    }),
    undefined,
  )
})
