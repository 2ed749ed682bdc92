/*
 * Publishes wishes through the app's form and compares what the screens promise with the orders
 * and diamonds that the sandbox holds. The first test fills in the whole form and tops up halfway,
 * the second repeats a withdrawn wish from the order center, and the third loses the back end's
 * answer and tries again after a restart. The first and the last insist that a wish becomes one
 * order and is paid for once, despite a double click or a second attempt.
 */
import { expect, test } from 'vitest'
import { Coupons } from '../sandbox/coupons/coupons'
import { InviteOrders } from '../sandbox/invite_orders/invite_orders'
import { Diamonds } from '../sandbox/wallet/diamonds'
import { at, onTop } from './support/find'
import { openLink, openPage } from './support/inside'
import { wishFor } from './support/invite_wish'
import { loseAnswers } from './support/lose_answers'
import { readToast } from './support/toasts'
import { useTown } from './support/town'

const town = useTown()

test('somebody says what they look for, fills up on the way, and freezes what the page says, once', async () => {
  const ann = await town.newcomer()
  const [diamonds, orders] = [town.sandbox.service(Diamonds), town.sandbox.service(InviteOrders)]
  // Issued before the form is opened; its discount of 10 is the `-10钻` that the confirmation has
  // to show later.
  town.sandbox.service(Coupons).issue(ann.userId, {
    templateId: 'best',
    title: '今日特惠',
    couponType: 'NEW_USER',
    discount: 10,
  })
  const button = (name: string) => ann.getByRole('button', { name, exact: true })

  await ann.getByText('极速约单').tap()
  await ann.tap(at('invite_order_skill_entry'))
  await ann.locator(at('invite_order_skill_sheet')).getByText('云峡争锋').tap()
  await ann.getByRole('radio', { name: '铂金', exact: true }).tap()
  await ann.getByText('轻松开黑').tap()
  await ann.tap(at('invite_order_option_sheet_confirm_button'))
  await ann.tap(at('invite_order_gender_entry'))
  await ann.getByRole('option', { name: '女生' }).tap()
  await ann.tap(at('invite_order_gender_sheet_confirm_button'))
  await ann.tap(at('invite_order_remark_entry'))
  await ann.fill(at('invite_order_remark_sheet_input'), '今晚八点')
  await ann.tap(at('invite_order_remark_sheet_confirm_button'))
  // The app won't start anew without a question.
  await ann.locator('[data-unsaved]', { hasText: '今晚八点' }).waitFor()
  await ann.tap(at('invite_order_quantity_increase'))
  await ann.tap(at('invite_order_publish_button'))

  await ann.tap(at('invite_order_confirm_coupon_row'))
  await ann.getByText('今日特惠').tap()
  await ann.getByText('-10钻').waitFor()
  // Reads the leading digits, so a text like `90钻` gives 90. A missing total gives NaN, which
  // fails the `price > 0` check below.
  const price = Number.parseInt((await ann.textContent(at('invite_order_confirm_total'))) ?? '', 10)
  await button('确认发布').tap()
  await button('立即充值').tap()
  await ann.waitForSelector(onTop('/wallet/diamond'))
  // The diamonds are added in the sandbox, without a purchase on the wallet page, so the app has
  // to notice the new balance when one comes back.
  diamonds.add(ann.userId, 1000)
  await ann.goBack()
  // Waits until the confirmation knows the new balance; before that, confirming could lead to the
  // top-up once more.
  await ann.getByText('1000钻').waitFor()
  // Two quick clicks must give one order: the list below has to match in length, too.
  await ann.locator(at('invite_order_confirm_button')).dblclick()
  await button('好的，我知道了').tap()
  await ann.waitForSelector(onTop('/invite-order/detail'))

  expect(orders.of(ann.userId)).toMatchObject([
    { skillId: 'canyon', genderRequirement: 'FEMALE', quantity: 2, remark: '今晚八点' },
  ])
  // With a price of 90 the balance has to be 910. A second charge would leave 820.
  expect([price > 0, diamonds.balance(ann.userId)]).toEqual([true, 1000 - price])
  await ann.goBack()
  await ann.locator(at('invite_order_skill_entry')).getByText('选择你感兴趣的技能').waitFor()
})

test('a wish that came to nothing is published again from the order center, whose lists have the new one, too', async () => {
  const bo = await town.resident()
  const orders = town.sandbox.service(InviteOrders)
  // Publishing and withdrawing directly in the sandbox leaves a finished wish to repeat, without a
  // walk through the form.
  orders.withdraw(orders.publish(bo.userId, wishFor('canyon'), '').id, bo.userId)
  await openLink(bo, '/orders/center')
  await bo.getByText('进行中的订单').tap()
  // The list of ongoing orders is opened while it is empty, so that it has to catch up by the end
  // of the test and can't just load for the first time.
  await bo.getByText('暂无订单').waitFor()
  await bo.getByText('全部订单').tap()
  // A tap would first scroll to the button, while its list is still moving.
  await bo.getByText('再次下单').dispatchEvent('click')
  await bo.locator(at('invite_order_skill_entry')).getByText('云峡争锋 / ').waitFor()
  await bo.tap(at('invite_order_publish_button'))
  await bo.tap(at('invite_order_confirm_button'))
  await bo.getByText('好的，我知道了').tap()
  await bo.waitForSelector(onTop('/invite-order/detail'))
  await bo.goBack()
  await bo.waitForSelector(onTop('/invite-order/create'))
  await bo.goBack()
  // Looks inside one filter's list, so that a card in the other list can't satisfy the wait.
  const cards = (filter: string) => bo.locator(at(`order_center_list_mine_${filter}`)).getByText('待抢单')
  await cards('all').waitFor()
  await bo.getByText('进行中的订单').tap()
  await cards('ongoing').waitFor()
})

test('whose wish was never answered is led to it, also after a restart, and freezes diamonds for one', async () => {
  const ann = await town.newcomer()
  const [diamonds, orders] = [town.sandbox.service(Diamonds), town.sandbox.service(InviteOrders)]
  diamonds.add(ann.userId, 1000)
  town.expectErrors(/ERR_FAILED|API 请求异常|邀约单服务请求失败|订单中心列表加载失败/)
  const { skillId: initialSkillId, levelTwoId: initialLevelTwoId } = wishFor('canyon')
  const publish = async (quantity: number) => {
    await openPage(ann, '/invite-order/create', { initialSkillId, initialLevelTwoId })
    // The form starts at one, so a quantity of 1 needs no tap and 2 needs one.
    for (let more = 1; more < quantity; more++) await ann.tap(at('invite_order_quantity_increase'))
    await ann.tap(at('invite_order_publish_button'))
    await ann.tap(at('invite_order_confirm_button'))
  }
  await loseAnswers(ann, 'POST /api/v1/invite-orders', 'GET /api/v1/service-orders')
  await publish(1)
  await readToast(ann, '网络异常')
  // Lets requests through again, and the reload drops what the page had in memory. The app has to
  // find the unanswered wish regardless.
  await ann.unrouteAll()
  await ann.reload()
  await ann.waitForSelector(onTop('/home'))
  // Asks for 2 so that the attempts can be told apart: the sandbox must still hold a single order,
  // with the quantity 1 of the first.
  await publish(2)
  await readToast(ann, '这次没有重复发布')
  await ann.getByText('好的，我知道了').tap()
  await ann.waitForSelector(onTop('/invite-order/detail'))
  const [wish] = orders.of(ann.userId)
  expect(orders.of(ann.userId)).toMatchObject([{ quantity: 1 }])
  expect(diamonds.balance(ann.userId)).toBe(1000 - (wish?.terms.payable ?? 0))
})
