import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { Diamonds } from '../sandbox/wallet/diamonds'
import { at, onTop } from './support/find'
import { openPage } from './support/inside'
import { useTown } from './support/town'

const town = useTown()

async function pay(phone: Page, how: '支付' | '取消' | '不返回' | '已支付，返回') {
  await phone.tap(at('diamond_wallet_submit_button'))
  await phone.frameLocator('iframe').getByRole('button', { name: how, exact: true }).tap()
}

test('diamonds are bought, cancelled and left behind unseen; each payment counts once, everywhere', async () => {
  const ann = await town.newcomer()
  const diamonds = town.sandbox.service(Diamonds)
  const balance = ann.locator(at('diamond_wallet_balance_text'))
  await openPage(ann, '/wallet/diamond')
  await pay(ann, '取消')
  await ann.getByText('已取消微信支付').waitFor()
  await pay(ann, '支付')
  await ann.getByText('充值成功').waitFor()
  expect([diamonds.balance(ann.userId), await balance.textContent()]).toEqual([90, '90'])

  await ann.tap(at('diamond_wallet_pay_type_ALIPAY_APP'))
  await pay(ann, '不返回')
  await ann.getByText('支付结果确认中，请稍后在收支记录查看').waitFor()
  expect(diamonds.balance(ann.userId)).toBe(90)
  // The same order again: it is paid already.
  await pay(ann, '已支付，返回')
  await balance.getByText('150').waitFor()
  expect(diamonds.entriesOf(ann.userId).map(({ amount }) => amount)).toEqual([90, 60])

  await ann.goBack()
  await ann.waitForSelector(onTop('/home'))
  await ann.tap(at('bottom_tab_我的'))
  await ann.locator(at('profile_stats_card')).getByText('150').waitFor()
})
