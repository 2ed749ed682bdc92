import type { Page } from 'playwright-core'
import { test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { at, onTop } from './support/find'
import { openPage } from './support/inside'
import { KilledPhone } from './support/killed_phone'
import { signIn } from './support/sign_in'
import { useTown } from './support/town'

const town = useTown()

async function signOut(phone: Page): Promise<void> {
  await phone.waitForSelector(onTop('/home'))
  await openPage(phone, '/settings')
  await phone.tap(at('settings_logout_button'))
  await phone.getByRole('button', { name: '退出登录' }).tap()
  await phone.waitForSelector(onTop('/auth'))
}

test('an app that is killed right after somebody else has signed in, or out, knows it at its next start', async () => {
  const phone = new KilledPhone(`http://localhost:${town.port}/`)
  await signIn(town, await phone.start(), '13800000001')
  await phone.close()

  const before = await phone.start()
  await signOut(before)
  await signIn(town, before, '13800000002')
  await phone.kill()

  const after = await phone.start()
  await after.tap(at('bottom_tab_我的'))
  const { nickname } = town.sandbox.service(Accounts).findBy('mobile', '13800000002')!
  await after.getByText(nickname).first().waitFor()
  await signOut(after)
  await phone.kill()

  await (await phone.start()).waitForSelector(onTop('/auth'))
})
