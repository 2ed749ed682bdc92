import { expect, test } from 'vitest'
import { Companions } from '../sandbox/companions/companions'
import { Coupons } from '../sandbox/coupons/coupons'
import { Orders } from '../sandbox/orders/orders'
import { Diamonds } from '../sandbox/wallet/diamonds'
import { at, onTop } from './support/find'
import { openLink, openPage } from './support/inside'
import { loseAnswers } from './support/lose_answers'
import { readToast } from './support/toasts'
import { useTown } from './support/town'

const town = useTown()

test('somebody orders a companion’s service, fills up on the way, pays what the button says, and lands on the order', async () => {
  const [ann, bo] = await Promise.all([town.newcomer(), town.resident()])
  const diamonds = town.sandbox.service(Diamonds)
  const [skill] = town.sandbox.service(Companions).publishedSkillsOf(bo.userId)
  const [item] = skill?.published.serviceItems ?? []
  if (!skill || !item) throw new Error('there is nothing to order')
  town.sandbox.service(Coupons).issue(ann.userId, {
    templateId: 'best',
    title: '今日特惠',
    couponType: 'NEW_USER',
    discount: skill.published.firstOrderDiscount + 1,
  })

  const order = at('order_confirm_primary_button')
  await openPage(ann, '/orders/confirm', {
    companionUserId: bo.userId,
    companionSkillId: skill.id,
    serviceItemId: item.id,
    quantity: 1,
  } as never)
  await ann.tap(order)
  await ann.getByRole('button', { name: '立即充值' }).tap()
  await ann.waitForSelector(onTop('/wallet/diamond'))
  diamonds.add(ann.userId, 1000)
  await ann.goBack()

  await ann.tap(at('order_confirm_quantity_plus'))
  await ann.locator(at('order_confirm_quantity_value')).getByText('2').waitFor()
  await ann.tap(at('order_confirm_coupon_row'))
  await ann.getByRole('radio', { name: '今日特惠' }).tap()
  await ann.tap(at('order_confirm_优惠券_confirm_button'))
  await ann.getByText('优惠券已抵扣').waitFor()
  const price = Number(await ann.textContent(at('order_confirm_pay_amount')))
  await ann.locator(order).dblclick()
  await ann.waitForSelector(onTop('/orders/detail'))
  expect([price > 0, diamonds.balance(ann.userId)]).toEqual([true, 1000 - price])

  await openLink(bo, '/chat/detail?targetUserId=VT_SYS_001')
  await bo.getByRole('article').filter({ hasText: '预约了你的' }).waitFor()
})

test('whose order was never answered is led to it, also after a restart, and pays for one', async () => {
  const [ann, bo] = await Promise.all([town.newcomer(), town.resident()])
  const [diamonds, orders] = [town.sandbox.service(Diamonds), town.sandbox.service(Orders)]
  const [skill] = town.sandbox.service(Companions).publishedSkillsOf(bo.userId)
  diamonds.add(ann.userId, 1000)
  const confirm = () =>
    openPage(ann, '/orders/confirm', {
      companionUserId: bo.userId,
      companionSkillId: skill?.id,
      serviceItemId: skill?.published.serviceItems[0]?.id,
      quantity: 1,
    } as never)
  town.expectErrors(/ERR_FAILED|API 请求异常|订单创建失败|订单中心列表加载失败/)
  const order = at('order_confirm_primary_button')

  await confirm()
  await loseAnswers(ann, 'POST /api/v1/service-orders', 'GET /api/v1/service-orders')
  await ann.tap(order)
  await readToast(ann, '网络异常')
  await ann.unrouteAll()
  await ann.reload()
  await ann.waitForSelector(onTop('/home'))
  await confirm()
  await ann.tap(at('order_confirm_quantity_plus'))
  await ann.locator(at('order_confirm_quantity_value')).getByText('2').waitFor()
  await ann.tap(order)
  await readToast(ann, '这次没有重复下单')
  await ann.waitForSelector(onTop('/orders/detail'))
  expect(orders.of(ann.userId, 'buyer')).toMatchObject([{ quantity: 1 }])

  await ann.goBack()
  await confirm()
  await loseAnswers(ann, 'POST /api/v1/service-orders')
  await ann.tap(order)
  await ann.waitForSelector(onTop('/orders/detail'))
  const prices = orders.of(ann.userId, 'buyer').map(({ payable }) => payable)
  expect(prices).toHaveLength(2)
  expect(diamonds.balance(ann.userId)).toBe(1000 - prices.reduce((sum, price) => sum + price, 0))
})

test('a sheet with many coupons is laid out a few times, not anew for each amount', async () => {
  const ann = await town.newcomer()
  const [skill] = town.sandbox.service(Companions).publishedSkills()
  for (let count = 0; count < 100; count++)
    town.sandbox.service(Coupons).issue(ann.userId, {
      templateId: 'again',
      title: '回头客专享',
      couponType: 'NEW_USER',
      // Every second one has no room, and gets smaller.
      discount: count % 2 === 0 ? 30 : 12_345,
    })
  await openPage(ann, '/orders/confirm', {
    companionUserId: skill!.userId,
    companionSkillId: skill!.id,
    serviceItemId: skill!.published.serviceItems[0]?.id,
    quantity: 1,
  } as never)
  const tools = await ann.context().newCDPSession(ann)
  await tools.send('Performance.enable')
  const layouts = async () => {
    const { metrics } = await tools.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'LayoutCount')!.value
  }
  const row = ann.locator(at('order_confirm_coupon_row'))
  await row.getByText('张可用').waitFor()
  const before = await layouts()
  await row.tap()
  await ann.waitForSelector(at('order_confirm_coupon_list'))
  expect((await layouts()) - before).toBeLessThan(50)
})
