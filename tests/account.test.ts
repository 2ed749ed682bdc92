/*
 * Signs people in by SMS, through other apps and with the phone's own number, and checks which
 * page they land on. Every test takes phones of its own from one town, and the sandbox behind them
 * is shared. Where a sign-in or its end has to last, the page is reloaded and the route looked at
 * once more.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { PageName } from '../src/lib_base/routers/open_page'
import { at, onTop } from './support/find'
import { signIn } from './support/sign_in'
import { readToast } from './support/toasts'
import { useTown } from './support/town'

const town = useTown()

const route = (phone: Page, name: PageName) => phone.waitForSelector(onTop(name))
test('two people sign in by SMS, land where they belong, and stay signed in', async () => {
  const [resident, newcomer] = await Promise.all([town.phone('a'), town.phone('b')])
  await signIn(town, resident, '13800000001')
  await signIn(town, newcomer, '13900000001')
  // Used before and after the reload: the resident belongs on the home, the newcomer in the setup
  // of a profile, and neither may be asked to sign in again.
  const isThere = () => Promise.all([route(resident, '/home'), route(newcomer, '/auth/profile-setup')])
  await isThere()
  await Promise.all([resident.reload(), newcomer.reload()])
  await isThere()
  // The pattern finds a token that is stored in plain JSON, with a letter, digit or underscore
  // right after the quote. The reload above has shown that both are still signed in, so the
  // session was kept in some other form.
  expect(await resident.evaluate(() => Object.values(localStorage).join())).not.toMatch(/"token":"\w/)
})

test('a sign-in on a second device throws the first one out, once, and leaves nothing of the user there', async () => {
  const [first, second] = await Promise.all([town.phone('a'), town.phone('b')])
  await signIn(town, first, '13800000002')
  await route(first, '/home')
  // The second phone comes in by another way than SMS. The person picked in the other app has to
  // be the one of the number above, or the first phone would not be thrown out.
  await second.getByRole('button', { name: '同意', exact: true }).tap()
  await second.tap(at('auth_wechat_button'))
  await second.tap(at('auth_agreement_confirm'))
  await second
    .frameLocator(`${at('outside_app')} iframe`)
    .getByText('阿泽')
    .tap()
  // Requests that the first phone has on their way are refused, too.
  town.expectErrors(/ApiUnauthorizedHandledException/)
  await route(second, '/home')

  await first.getByText('当前登录账号已过期或在其他设备登录').waitFor()
  // Several requests may be refused at about the same time, but there must be one dialog for them
  // together.
  expect(await first.locator(at('x_alert_dialog')).count()).toBe(1)
  await first.getByRole('button', { name: '确定' }).tap()
  await route(first, '/auth')
  expect(await first.evaluate(() => Object.keys(localStorage))).not.toContain('veltrano_user_resp_v1')
  // Reloading both shows that the outcome lasts: the first phone doesn't come back by itself, and
  // the second keeps its session.
  await first.reload()
  await route(first, '/auth')
  await second.reload()
  await route(second, '/home')
})

test('another app lets in; who comes back without an answer is where they were', async () => {
  const phone = await town.phone()
  // The page of another app that closes may still be seen while the next one opens.
  const outside = phone
    .locator(`${at('outside_app')} iframe`)
    .last()
    .contentFrame()
  await phone.getByRole('button', { name: '同意', exact: true }).tap()
  await phone.tap(at('auth_wechat_button'))
  await phone.tap(at('auth_agreement_confirm'))
  // A refusal and a plain way back both have to lead to the page with the sign-in buttons; the
  // next tap on it would otherwise find nothing.
  await outside.getByText('拒绝').tap()
  await phone.tap(at('auth_qq_button'))
  await outside.getByText('QQ授权登录').waitFor()
  await phone.goBack()
  await phone.tap(at('auth_douyin_button'))
  await outside.getByText('晚晚').tap()
  await route(phone, '/home')
})

test('the phone’s own number lets in with one tap, and its page leads to the other ways too', async () => {
  const phone = await town.phone('b')
  await phone.getByRole('button', { name: '同意', exact: true }).tap()
  await phone.tap(at('auth_one_click_button'))
  // Leaves the operator's page for another app and comes back without an answer. The one-tap
  // button must then be there again and lead to the same page.
  await phone.tap(at('operator_wechat_icon'))
  await phone.tap(at('outside_app_back'))
  await phone.tap(at('auth_one_click_button'))
  await phone.getByText('138****0004').waitFor()
  // Declared before the network goes, since the failures follow from the next tap.
  town.expectErrors(/ERR_INTERNET_DISCONNECTED|connectionError/)
  await phone.context().setOffline(true)
  await phone.tap(at('operator_confirm'))
  await readToast(phone, '网络异常，请检查网络后重试')
  await phone.context().setOffline(false)
  // Starts over from a fresh page, now online, so the one-tap way is walked through from its
  // beginning.
  await phone.reload()
  await phone.tap(at('auth_one_click_button'))
  await phone.tap(at('operator_confirm'))
  await route(phone, '/home')
})
