import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { Diamonds } from '../sandbox/wallet/diamonds'
import { Income } from '../sandbox/wallet/income'
import { Recharges } from '../sandbox/wallet/recharges'
import { Withdrawals } from '../sandbox/wallet/withdrawals'
import { at, onTop } from './support/find'
import { openPage } from './support/inside'
import { useLines } from './support/line'
import { readToast, untilToastIsGone } from './support/toasts'
import { useTown } from './support/town'

const town = useTown()
const newLine = useLines(town)

async function pay(phone: Page, how: '支付' | '取消' | '不返回' | '已支付，返回') {
  // The payment app's last page may still be on its way out.
  await phone.waitForSelector(at('outside_app'), { state: 'detached' })
  await untilToastIsGone(phone)
  await phone.tap(at('diamond_wallet_submit_button'))
  await phone.frameLocator('iframe').getByRole('button', { name: how, exact: true }).tap()
}

test('diamonds are bought, cancelled and left behind unseen; each payment counts once, everywhere', async () => {
  const ann = await town.newcomer()
  const diamonds = town.sandbox.service(Diamonds)
  const balance = ann.locator(at('diamond_wallet_balance_text'))
  await openPage(ann, '/wallet/diamond')
  await pay(ann, '取消')
  await readToast(ann, '已取消微信支付')
  town.expectErrors(/ERR_FAILED/)
  await ann.route('**/api/outside/*', (route) => route.abort(), { times: 1 })
  await pay(ann, '支付')
  const app = ann.frameLocator('iframe')
  await app.getByText('网络异常，请重试').waitFor()
  await app.getByRole('button', { name: '支付', exact: true }).tap()
  await readToast(ann, '充值成功')
  await balance.getByText('90', { exact: true }).waitFor()
  expect(diamonds.balance(ann.userId)).toBe(90)

  await ann.tap(at('diamond_wallet_pay_type_ALIPAY_APP'))
  // The payment app's notice comes when the app has given up waiting, however long that takes.
  const recharges = town.sandbox.service(Recharges)
  const { takeNotices } = recharges
  recharges.takeNotices = () => {}
  await pay(ann, '不返回')
  await readToast(ann, '支付结果确认中，请稍后在收支记录查看')
  expect(diamonds.balance(ann.userId)).toBe(90)
  // The same order again: it is paid already.
  await pay(ann, '已支付，返回')
  recharges.takeNotices = takeNotices
  await balance.getByText('150').waitFor()
  expect(diamonds.entriesOf(ann.userId).map(({ amount }) => amount)).toEqual([90, 60])

  await ann.goBack()
  await ann.waitForSelector(onTop('/home'))
  await ann.tap(at('bottom_tab_我的'))
  await ann.locator(at('profile_stats_card')).getByText('150').waitFor()
})

test('a question that got lost on a dead line doesn’t hold up the next one', async () => {
  const line = await newLine()
  const ann = await town.resident(line.port)
  const visit = async () => {
    await openPage(ann, '/wallet/diamond')
    return ann.locator(`${onTop('/wallet/diamond')} ${at('diamond_wallet_balance_text')}`)
  }
  const leave = async () => {
    await ann.goBack()
    await ann.waitForSelector(onTop('/home'))
  }
  await (await visit()).waitFor()
  await leave()
  // What the home fetches ahead would hold all of the browser's connections.
  await ann.waitForLoadState('networkidle')
  line.set('deaf')
  await Promise.all([ann.waitForRequest('**/wallet/diamond/info'), visit()])
  await leave()
  line.set('open')
  await (await visit()).waitFor({ timeout: 15_000 })
})

const photo = {
  name: 'card.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
}

test('income goes to an account that was signed for, and comes back when it is refused', async () => {
  const ann = await town.resident()
  const income = town.sandbox.service(Income)
  income.earn(ann.userId, 2000, { scene: 'GIFT', title: '收到礼物', bizId: 'gift' })
  await openPage(ann, '/wallet/withdraw')

  await ann.tap(at('withdraw_add_account_button'))
  await ann.fill(at('withdraw_account_no_input'), 'ann@mail.cn')
  await ann.fill(at('withdraw_account_real_name_input'), '安然')
  await ann.fill(at('withdraw_account_id_card_input'), '11010119900307123x')
  const chooser = ann.waitForEvent('filechooser')
  for (const side of ['front', 'back']) {
    await ann.tap(at(`withdraw_id_card_${side}_picker`))
    if (side === 'front') await (await chooser).setFiles(photo)
    else await ann.tap(at('media_sheet_select'))
    await ann.tap(at('media_sheet_confirm_button'))
    await ann.waitForSelector(at(`withdraw_id_card_${side}_picker_caption`))
  }
  await ann.tap(at('withdraw_account_sheet_submit'))
  await ann.frameLocator('iframe').getByRole('button', { name: '同意并签约' }).tap()
  await ann.frameLocator('iframe').getByText('签约成功').waitFor()
  await ann.goBack()
  await readToast(ann, '提现账户已添加')

  await ann.fill(at('withdraw_amount_input'), '1x00')
  await ann.tap(at('withdraw_agreement_toggle'))
  await ann.tap(at('withdraw_submit_button'))
  await ann.waitForSelector(onTop('/home'))
  expect(income.balance(ann.userId)).toBe(4_000)

  const desk = await ann.context().newPage()
  await desk.goto(`http://localhost:${town.port}/desk/withdrawals`)
  await desk.getByRole('button', { name: '拒绝' }).click()
  await desk.getByText('没有等待处理的提现').waitFor()
  expect(town.sandbox.service(Withdrawals).of(ann.userId)[0]?.status).toBe('REJECTED')
  await ann.tap(at('bottom_tab_聊天'))
  await ann.getByText('你提现的¥100.00未能打款').waitFor()
  await openPage(ann, '/wallet/withdraw')
  await ann.locator(at('withdraw_available_amount')).getByText('¥140.00').waitFor()
})
