import { expect, test } from 'vitest'
import { Coupons } from '../sandbox/coupons/coupons'
import { Gifts } from '../sandbox/gifts/gifts'
import { at, onTop } from './support/find'
import { openPage } from './support/inside'
import { useTown } from './support/town'

const town = useTown()

test('a gift stands in both people’s records, and makes the giver’s member level rise', async () => {
  const [ann, bo] = await Promise.all([town.resident(), town.resident()])
  const gifts = town.sandbox.service(Gifts)
  for (let time = 1; time <= 60; time++) {
    gifts.give(ann.userId, {
      giftId: 'rose',
      receiverId: bo.userId,
      quantity: 1,
      giftScene: 'OUTSIDE_ROOM',
      sourceScene: 'CHAT',
      sourceId: '',
      clientRequestId: `${time}`,
    })
  }

  await openPage(ann, '/wallet/diamond')
  await ann.tap(at('diamond_wallet_record_entry'))
  await ann.waitForSelector(onTop('/wallet/diamond/records'))
  const gone = ann.locator('[data-key^=diamond_record_item_]').filter({ hasText: '赠送玫瑰' })
  await gone.first().getByText('-19').waitFor()
  // The savings are the oldest, on the second page.
  const list = ann.locator(at('diamond_record_list'))
  const reachesSavings = async () => {
    await list.evaluate((element) => element.parentElement!.scrollTo(0, element.scrollHeight))
    return ann.getByText('平台赠送').isVisible()
  }
  await expect.poll(reachesSavings).toBe(true)
  await openPage(ann, '/member/level')
  await ann.locator(at('member_level_progress_text')).getByText('1,140').waitFor()
  expect(await ann.textContent('td[data-current]')).toBe('VIP4')

  await openPage(bo, '/wallet/income')
  await bo.tap(at('income_wallet_record_entry'))
  const came = bo.locator('[data-key^=income_record_item_]')
  await came.first().getByText('+1.33元').waitFor()
  await bo.tap(at('income_record_filter_WITHDRAW'))
  await bo.getByText('暂无提现记录').waitFor()
  await bo.tap(at('income_record_filter_ALL'))
  await bo.tap(at('income_record_month_button'))
  await bo
    .locator(`${at('income_record_month_sheet')} [role=radio]`)
    .nth(2)
    .tap()
  await bo.getByText('暂无收支记录').first().waitFor()
  expect(await came.count()).toBe(0)
})

test('a coupon that an order took stands in the history, and nowhere else', async () => {
  const ann = await town.newcomer()
  const coupons = town.sandbox.service(Coupons)
  const [used] = coupons.of(ann.userId)
  coupons.use(used!.id, 'order')
  await openPage(ann, '/coupon')
  const page = ann.locator(at('coupon_page'))
  await page.getByText('畅玩满减券').waitFor()
  expect(await page.getByText(used!.title).count()).toBe(0)
  await ann.tap(at('coupon_history_entry_button'))
  const item = ann.locator(at(`coupon_history_item_${used!.id}`))
  await item.getByText('使用时间：').waitFor()
  await ann.tap(at('coupon_history_filter_expired'))
  await item.waitFor({ state: 'detached' })
  await ann.tap(at('coupon_history_filter_used'))
  await item.getByText('已使用').waitFor()
})
