import { expect, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { at, onTop } from './support/find'
import { openPage } from './support/inside'
import { signIn } from './support/sign_in'
import { useTown } from './support/town'

const town = useTown()

test('a new number and another platform let one in; who closes the account is out, and back with a sign-in', async () => {
  const ann = await town.resident()
  const account = () => town.sandbox.service(Accounts).find(ann.userId)
  await openPage(ann, '/settings')
  await ann.tap(at('settings_account_security'))

  await ann.tap(at('account_security_mobile'))
  await ann.tap(at('account_security_mobile_current_field'))
  // All of the old number is selected.
  await ann.keyboard.type('139 0000-0009')
  const [code = ''] = await Promise.all([
    town.printed(/短信 13900000009：验证码 (\d{4})/).then(([digits]) => digits),
    ann.tap(at('account_security_mobile_send_code_button')),
  ])
  await ann.fill(at('account_security_mobile_code_input'), code)
  await ann.tap(at('account_security_mobile_confirm'))
  await ann.getByText('139****0009').waitFor()

  await ann.tap(at('account_security_wechat'))
  await ann
    .frameLocator(`${at('outside_app')} iframe`)
    .getByText('山野来信')
    .tap()
  await ann.locator(at('account_security_wechat')).getByText('已绑定').waitFor()
  expect(account()).toMatchObject({ mobile: '13900000009', wechatUnionId: 'wechat-4' })

  await ann.tap(at('account_security_logoff'))
  await ann.tap(at('account_security_logoff_primary_button'))
  await ann.waitForSelector(onTop('/auth'))
  await ann.getByText('注销申请已提交').waitFor()
  await signIn(town, ann, '13900000009')
  await ann.waitForSelector(onTop('/home'))

  await openPage(ann, '/settings')
  await ann.tap(at('settings_logout_button'))
  await ann.getByRole('button', { name: '取消' }).tap()
  await ann.tap(at('settings_logout_button'))
  await ann.getByRole('button', { name: '退出登录' }).tap()
  await ann.waitForSelector(onTop('/auth'))
  await ann.reload()
  await ann.waitForSelector(onTop('/auth'))
})
