import type { Page } from 'playwright-core'
import { at } from './find'
import type { Town } from './town'

/**
 * Signs in by SMS, from a fresh phone or its login page. The people who live in the sandbox have the numbers from
 * 13800000001 on and go straight home; any other number is new here.
 */
export async function signIn(town: Pick<Town, 'printed'>, phone: Page, mobile: string): Promise<void> {
  const consent = phone.getByRole('button', { name: '同意', exact: true })
  const mobileLogin = phone.locator(at('auth_mobile_login_button'))
  await consent.or(mobileLogin).first().waitFor()
  if (await consent.isVisible()) await consent.tap()
  await mobileLogin.tap()
  await phone.tap(at('auth_agreement_confirm'))
  await phone.fill(at('mobile_login_mobile_input'), mobile)
  await phone.tap(at('mobile_login_primary_button'))
  const [code = ''] = await town.printed(new RegExp(`${mobile}：验证码 (\\d{4})`))
  await phone.fill(at('mobile_login_code_input'), code)
  await phone.locator(at('mobile_login_page')).waitFor({ state: 'detached' })
}
