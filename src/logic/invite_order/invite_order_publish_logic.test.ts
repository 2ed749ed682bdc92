/*
 * Checks how the publisher of an invite order treats its draft, prices, coupons and sending, alone
 * and with the confirm and coupon logics that work on it. Price requests wait in asked until the
 * test answers them by index, so answers can come late or be refused. What is sent as an order is
 * noted in created, and create decides the reply. No fake clock is used; settle lets pending work
 * finish between the steps.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { noteOpenedPages } from '../../lib_base/testing/note_opened_pages'
import { toasts } from '../../lib_base/testing/toasts'
import type { JsonMap } from '../../lib_base/util/record_reader'
import { UserResp } from '../../model/user/user_resp'
import { HttpError } from '../../platform/http/http_engine'
import { InviteOrderConfirmLogic } from './invite_order_confirm_logic'
import { InviteOrderCouponLogic } from './invite_order_coupon_logic'
import { InviteOrderPublishLogic } from './invite_order_publish_logic'

const navigator = noteOpenedPages()

/**
 * The limits are small so that tests can cross them: a quantity of 3 and a remark of 5 characters.
 */
const config = {
  ruleConfig: { maxQuantity: 3, maxRemarkLength: 5 },
  skills: [
    {
      skillId: 'canyon',
      levelOneOptions: [
        { levelOneId: 'gold', levelTwoOptions: [{ levelTwoId: 'fun', priceOptions: [{ id: 'p' }] }] },
      ],
    },
  ],
}
const coupons = { availableCoupons: [{ id: 'ten', title: '立减十钻' }, { id: 'two' }] }
const refused = new ApiResult(409, null, '优惠券已不可用')

let http = new FakeHttp()
let asked: { readonly wish: JsonMap; readonly answer: (reply?: unknown) => Promise<void> }[] = []
let created: JsonMap[] = []
/**
 * Looked up at each POST, so a test can change the reply between two tries.
 */
let create: () => unknown = () => ({ orderId: '7' })

beforeEach(() => {
  vi.clearAllMocks()
  asked = []
  created = []
  create = () => ({ orderId: '7' })
  http = new FakeHttp()
    .on('GET /api/v1/invite-orders/form-config', ({ query }) =>
      query.skillId === 'gone' ? { skills: [] } : config,
    )
    .on('POST /api/v1/invite-orders/preview', ({ body }) => {
      // The usual price repeats the quantity that was asked for, which shows whose answer is on
      // display.
      const [priceOption, { quantity }] = [{ id: 'p' }, body]
      const usual = { priceOption, quantity, totalDiamondAmount: 20, couponPreview: coupons }
      return new Promise((done) => {
        asked.push({
          wish: body,
          answer(reply = usual) {
            done(reply)
            return settle()
          },
        })
      })
    })
    .on('POST /api/v1/invite-orders', ({ body }) => {
      // Noted before create runs, so an order whose answer gets lost is counted as well.
      created.push(body)
      return create()
    })
})

async function start(initialSkillId = 'canyon') {
  const options = { api: new ApiClient(http), users: { user: UserResp.anonymous } }
  // Level one isn't named; in config 'fun' stands only under 'gold'.
  const args = { initialSkillId, initialLevelTwoId: 'fun' }
  // The route's id comes back as publishTag '1' in the arguments of the confirm page.
  const logic = new InviteOrderPublishLogic(args, { id: 1, isOnTop: true }, options)
  logic.open()
  await settle()
  return logic
}

test('a skill that can’t be asked for any more leaves the choice among all others', async () => {
  const { state, formConfig, draft } = await start('gone')
  expect([state, formConfig?.skills.length, draft.skill]).toEqual(['idle', 1, undefined])
})

test('a price counts only for the draft that it was asked for', async () => {
  const logic = await start()
  void logic.goOn()
  // The first price is still on its way when this makes it stale.
  logic.changeQuantity(2)
  void logic.goOn()
  await settle()
  await asked[0]?.answer()
  // The stale answer is dropped: no preview, no page, and loading goes on for the second request.
  expect([logic.confirmPreview, logic.previewLoading]).toEqual([undefined, true])
  expect(navigator.push).not.toHaveBeenCalled()
  await asked[1]?.answer()
  expect([logic.confirmPreview?.quantity, logic.previewLoading]).toEqual([2, false])
  expect(navigator.push).toHaveBeenCalledExactlyOnceWith(
    '/invite-order/confirm',
    expect.objectContaining({ publishTag: '1', preview: logic.confirmPreview }),
    undefined,
  )
})

test('without a total that can be read nobody gets to the page on which they pay', async () => {
  const logic = await start()
  void logic.goOn()
  await settle()
  // The text '5.00' isn't read as an amount, and balanceEnough doesn't make up for that.
  await asked[0]?.answer({ totalDiamondAmount: '5.00', balanceEnough: true })
  expect([logic.confirmPreview, toasts]).toEqual([undefined, ['解析业务响应失败']])
  expect(navigator.push).not.toHaveBeenCalled()
})

test('who has left the page reads nothing of a price that it couldn’t get', async () => {
  const logic = await start()
  void logic.goOn()
  await settle()
  logic.close()
  await asked[0]?.answer(refused)
  expect(toasts).toEqual([])
})

test('quantity and remark stay within the rules', async () => {
  const logic = await start()
  logic.changeQuantity(3)
  logic.changeQuantity(4)
  logic.updateRemark('五个字以内')
  // Six characters against a limit of 5: the text is refused whole, not cut to fit.
  logic.updateRemark('六个字太长了')
  expect(logic.draft).toMatchObject({ quantity: 3, remark: '五个字以内' })
  expect(toasts).toEqual(['已达到最大下单数量', '备注最多5字'])
})

test('a coupon that can’t be used gives way to the choice before, unless that has changed meanwhile', async () => {
  const logic = await start()
  void logic.chooseConfirmCoupon(' ten ')
  await settle()
  expect(asked[0]?.wish).toMatchObject({ useCoupon: true, selectedCouponId: 'ten' })
  await asked[0]?.answer()
  const withTen = logic.confirmPreview
  // 'ten' is chosen already and adds no request, so only giving up the coupon makes a second one.
  void logic.chooseConfirmCoupon('ten')
  void logic.chooseConfirmCoupon()
  await settle()
  expect(asked.length).toBe(2)
  await asked[1]?.answer(refused)
  // The very same preview object is back, without another request.
  expect([logic.selectedCouponId, logic.confirmPreview === withTen]).toEqual(['ten', true])
  expect(toasts).toEqual(['优惠券已不可用'])

  void logic.chooseConfirmCoupon('two')
  await settle()
  // The new quantity makes the refusal stale: it isn't toasted, and 'ten', chosen for the old
  // draft, doesn't come back.
  logic.changeQuantity(2)
  await asked[2]?.answer(refused)
  expect([logic.selectedCouponId, toasts.length]).toEqual([undefined, 1])
})

test('after a lost answer the same order goes out under its old name, any other under a new one', async () => {
  const logic = await start()
  const publish = () => logic.submit().catch(() => {})
  // A timeout leaves open whether the order was made, so the same wish keeps its clientRequestId
  // on the next try.
  create = () => {
    throw new HttpError('receiveTimeout')
  }
  await publish()
  await publish()
  // A changed wish has to wait until the list of orders tells whether the earlier one exists. No
  // handler gives that list yet, so nothing is sent.
  logic.selectGenderRequirement('female')
  // Nobody can say whether the first one is there.
  await publish()
  expect(created.length).toBe(2)
  // An empty list settles that the earlier order isn't there, and the new wish goes out under a
  // new id.
  http.on('GET /api/v1/service-orders', () => ({ items: [] }))
  await publish()
  // A refusal is a clear answer: the first of these two tries still uses the id of the lost one,
  // the second gets a new id.
  create = () => refused
  await publish()
  await publish()
  const ids = () => created.map(({ clientRequestId }) => clientRequestId)
  // Each id is replaced by the index of its first use, so 0, 0, 2, 2, 4 means two ids sent twice
  // and a third sent once.
  expect(ids().map((id) => ids().indexOf(id))).toEqual([0, 0, 2, 2, 4])

  create = () => {
    throw new HttpError('receiveTimeout')
  }
  await publish()
  // The lost sixth order has the id first seen at index 5. Sent again, it turns out to be
  // canceled, so submit goes on under a fresh id and gets order 8.
  create = () => (ids().indexOf(ids().at(-1)) === 5 ? { orderId: '7', status: 'CANCELED' } : { orderId: '8' })
  expect((await logic.submit()).orderId).toBe('8')
})

// The columns are the row's status, its sourceInviteOrderId and the orderId that submit gives. A
// PUBLISHED row is the order itself, while a SERVING one only points to it; without a source the
// id stays empty, but submit doesn't fail.
test.each([
  ['PUBLISHED', '', 'row'],
  ['SERVING', 'wish', 'wish'],
  ['SERVING', '', ''],
])('a wish without an answer that the list has as %s, of “%s”, is “%s”', async (orderStatus, source, id) => {
  create = () => {
    const what = { skillId: 'canyon', inviteLevelTwoId: 'fun', createTime: new Date().toISOString() }
    const row = { ...what, id: 'row', orderStatus, sourceInviteOrderId: source }
    // The list is set up only when the order is sent, with a row of the same skill, level and
    // moment.
    http.on('GET /api/v1/service-orders', () => ({ items: [row] }))
    throw new HttpError('receiveTimeout')
  }
  expect((await (await start()).submit()).orderId).toBe(id)
})

test('what was published stays in sight while the next order begins anew', async () => {
  const publisher = await start()
  void publisher.goOn()
  await settle()
  await asked[0]?.answer()
  // Taken from the recorded call, so the confirm logic starts with just what the publisher handed
  // over.
  const [[, args]] = navigator.push.mock.calls as unknown as [[string, InviteOrderConfirmLogic['args']]]
  const logic = new InviteOrderConfirmLogic(args, publisher)
  void publisher.chooseConfirmCoupon('ten')
  await settle()
  // The reply names no balance, and the whole 40 count as missing.
  await asked[1]?.answer({ priceOption: { id: 'p' }, totalDiamondAmount: 40, couponPreview: coupons })
  expect([logic.couponText, logic.missingDiamonds]).toEqual(['立减十钻', 40])
  expect((await logic.publish())?.orderId).toBe('7')
  // Publishing has reset the publisher's draft, but the confirm logic holds on to the price of 40.
  expect([logic.preview.totalDiamondAmount, publisher.draft]).toEqual([40, { quantity: 1, remark: '' }])
  // The new draft has no skill, so a second tap sends nothing.
  expect(await logic.publish()).toBeUndefined()
  expect(toasts.at(-1)).toBe('请选择你感兴趣的技能')
  expect(created.length).toBe(1)
})

test('who has gone back to the form while the list was on its way publishes nothing', async () => {
  const publisher = await start()
  create = () => {
    throw new HttpError('receiveTimeout')
  }
  await publisher.submit().catch(() => {})
  // The wish now differs from the lost one, so the next publish asks for the list first, and the
  // page closes during that wait.
  publisher.changeQuantity(2)
  let answer = (_: unknown) => {}
  http.on('GET /api/v1/service-orders', () => new Promise((done) => (answer = done)))
  const logic = new InviteOrderConfirmLogic({} as InviteOrderConfirmLogic['args'], publisher)
  const published = logic.publish()
  await settle()
  logic.close()
  answer({ items: [] })
  expect([await published, created.length, publisher.draft.quantity]).toEqual([undefined, 1, 2])
})

test('coupons can be chosen once, as soon as it is known which still fit', async () => {
  const publisher = await start()
  void publisher.preview()
  await settle()
  await asked[0]?.answer()
  const close = vi.fn()
  const args = { preview: publisher.confirmPreview } as InviteOrderCouponLogic['args']
  const logic = new InviteOrderCouponLogic(args, publisher, { close })
  logic.open()
  await settle()
  // Ignored because the refresh is still running, although the coupons from before are on show.
  logic.selectCoupon('ten')
  expect([logic.state, close.mock.calls.length]).toEqual(['idle', 0])
  // A failed refresh leaves the earlier coupons in place and lets the user choose again.
  await asked[1]?.answer(refused)
  expect([logic.state, toasts]).toEqual(['idle', ['优惠券已不可用']])
  // From here closing ends the logic, so the second tap finds it no longer alive and 'ten' stands.
  close.mockImplementation(() => logic.close())
  logic.selectCoupon('ten')
  logic.selectCoupon('two')
  expect([publisher.selectedCouponId, close.mock.calls]).toEqual(['ten', [[true]]])
})
