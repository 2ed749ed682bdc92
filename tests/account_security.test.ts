/*
 * Changes how an account can be entered, then closes one and signs out of it, through the settings
 * as a user would. The SMS code comes from what the sandbox prints, and the first test ends by
 * looking at the account in the sandbox itself, not just at the page. Each test has a resident of
 * its own, because both change the account for good.
 */
import { expect, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { at, onTop } from './support/find'
import { openPage } from './support/inside'
import { signIn } from './support/sign_in'
import { readToast } from './support/toasts'
import { useTown } from './support/town'

const town = useTown()

test('a new number and another platform let one in', async () => {
  const ann = await town.resident()
  // Made from the user's id, so that no two residents ask for the same number. It is typed with `
  // - ` after its first 139, yet the SMS is awaited for the plain digits: the field has to drop
  // what isn't a digit.
  const mobile = `139000${ann.userId}`
  await openPage(ann, '/settings')
  await ann.tap(at('settings_account_security'))
  await ann.tap(at('account_security_mobile'))
  await ann.tap(at('account_security_mobile_current_field'))
  // All of the old number is selected.
  await ann.keyboard.type(mobile.replace('139', '139 - '))
  await ann.tap(at('account_security_mobile_send_code_button'))
  // The number is part of the pattern, so a code sent to somebody else isn't taken; the group
  // picks out the four digits.
  const [code = ''] = await town.printed(new RegExp(`短信 ${mobile}：验证码 (\\d{4})`))
  await ann.fill(at('account_security_mobile_code_input'), code)
  await ann.tap(at('account_security_mobile_confirm'))
  await ann.getByText(`139****${mobile.slice(-4)}`).waitFor()

  await ann.tap(at('account_security_wechat'))
  await ann
    .frameLocator(`${at('outside_app')} iframe`)
    .getByText('首次登录')
    .first()
    .tap()
  await ann.locator(at('account_security_wechat')).getByText('已绑定').waitFor()
  const account = town.sandbox.service(Accounts).find(ann.userId)
  expect(account).toMatchObject({ mobile, wechatUnionId: expect.stringMatching(/^wechat-/) })
})

test('who closes the account can’t leave before it is done, is out then, and back with a sign-in', async () => {
  const ann = await town.resident()
  const isStillThere: boolean[] = []
  // Holds the request back while the user tries to leave. It goes on to the server after the look
  // at the page, so that look surely falls into the time in which nothing is decided yet.
  await ann.route('**/user/logoff/apply', async (request) => {
    await ann.goBack()
    isStillThere.push(await ann.isVisible('[data-route=account_security_logoff][data-at=here]'))
    await request.continue()
  })
  await openPage(ann, '/settings/account-security')
  await ann.tap(at('account_security_logoff'))
  await ann.tap(at('account_security_logoff_primary_button'))
  await readToast(ann, '注销申请已提交')
  await ann.waitForSelector(onTop('/auth'))
  // One entry, and a true one: the page stayed, and the application was sent exactly once.
  expect(isStillThere).toEqual([true])
  await signIn(town, ann, town.sandbox.service(Accounts).find(ann.userId)?.mobile ?? '')
  await ann.waitForSelector(onTop('/home'))

  await openPage(ann, '/settings')
  // Cancelled first: the button must still be there for a second tap, which then signs out.
  await ann.tap(at('settings_logout_button'))
  await ann.getByRole('button', { name: '取消' }).tap()
  await ann.tap(at('settings_logout_button'))
  await ann.getByRole('button', { name: '退出登录' }).tap()
  await ann.waitForSelector(onTop('/auth'))
  await ann.reload()
  await ann.waitForSelector(onTop('/auth'))
})
