/*
 * Walks through the settings: a switch for reminders, the check for a newer version, the privacy
 * policy and the customer service chat. One resident does all of it in a single test.
 */
import { expect, test } from 'vitest'
import { AppVersions } from '../sandbox/system/app_versions'
import { at, onTop } from './support/find'
import { openPage } from './support/inside'
import { useTown } from './support/town'

const town = useTown()

test('reminders stay as they were set, a newer version is offered, and customer service is there', async () => {
  const ann = await town.resident()
  await openPage(ann, '/settings')
  await ann.tap(at('settings_notice'))
  // A locator looks for its element anew on each use, so it still works after the reload.
  const reminder = ann.locator(at('notification_settings_chat_message_switch'))
  await ann.getByText('接收聊天会话中的新消息提醒').tap()
  await expect.poll(() => reminder.getAttribute('aria-checked')).toBe('false')
  await ann.reload()
  await ann.waitForSelector(onTop('/home'))
  await openPage(ann, '/settings/notification-settings')
  // The page was loaded anew in between, so the choice must have been kept outside its memory.
  await expect.poll(() => reminder.getAttribute('aria-checked')).toBe('false')
  // This browser allows no site to notify.
  await reminder.tap()
  await ann.getByRole('dialog').getByText('取消').tap()
  // Without the browser's permission the switch must not turn on, even though it was tapped.
  expect(await reminder.getAttribute('aria-checked')).toBe('false')

  town.sandbox.service(AppVersions).publish({ latestVersionCode: 99, latestVersionName: '2.0.0' })
  await openPage(ann, '/settings/about-us')
  await ann.tap(at('about_us_check_update'))
  await ann.getByText('v2.0.0').waitFor()
  await ann.getByText('稍后再说').tap()
  await ann.tap(at('about_us_privacy_policy'))
  await ann.waitForSelector(onTop('/webViewPage'))

  await openPage(ann, '/settings/customer-service')
  await ann.tap(at('customer_service_contact_button'))
  await ann.locator('iframe').last().contentFrame().getByText('你好，有什么可以帮你？').waitFor()
})
