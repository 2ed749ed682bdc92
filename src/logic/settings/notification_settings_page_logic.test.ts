import { expect, test } from 'vitest'
import { toasts } from '../../lib_base/testing/toasts'
import { memoryPreferences } from '../../platform/preferences/preferences'
import type { AppPermissionRequestResult } from '../../service/permission/app_permission_service'
import { NotificationSettingsPageLogic } from './notification_settings_page_logic'

const key = 'veltrano_notification_settings_snapshot_v1'

function phone(stored: Readonly<Record<string, string>> = {}) {
  const preferences = memoryPreferences(stored)
  let answer: AppPermissionRequestResult = 'granted'
  return {
    preferences,
    refuse: () => {
      answer = 'denied'
    },
    /** The page as this user finds it. */
    open: (userId: string) =>
      new NotificationSettingsPageLogic({
        users: { userId },
        permissions: { request: async () => answer },
        preferences,
      }),
  }
}

const valuesOf = ({ snapshot }: NotificationSettingsPageLogic) => [
  snapshot.chatMessageEnabled,
  snapshot.liveStartNotificationEnabled,
]

test.each([
  ['nothing', undefined, [true, false]],
  ['damaged', '{"chatMessageEnabled', [true, false]],
  ['no object', '[0]', [true, false]],
  ['the older name', '{"receiveLiveStartNotice":" 1 "}', [true, true]],
  ['words', '{"chatMessageEnabled":"maybe","liveStartNotificationEnabled":2}', [true, true]],
  ['texts', '{"chatMessageEnabled":"0","liveStartNotificationEnabled":"False"}', [false, false]],
])('what is stored: %s', (_, text, values) => {
  expect(valuesOf(phone(text === undefined ? {} : { [`${key}:ann`]: text }).open('ann'))).toEqual(values)
})

test('each user of the phone has their own, and what needs a permission stays off without it', async () => {
  const { open, refuse, preferences } = phone()
  const logic = open('ann')
  await logic.set('liveStartNotificationEnabled', true)
  await logic.set('chatMessageEnabled', false)
  expect([valuesOf(open('ann')), valuesOf(open('bo')), valuesOf(open(''))]).toEqual([
    [false, true],
    [true, false],
    [true, false],
  ])
  const stored = preferences.get(`${key}:ann`)
  refuse()
  await logic.set('chatMessageEnabled', true)
  expect([valuesOf(logic), preferences.get(`${key}:ann`)]).toEqual([[false, true], stored])
})

test('a change that can’t be stored is taken back', async () => {
  const { open, preferences } = phone()
  const logic = open('ann')
  preferences.set = () => {
    throw new Error('full')
  }
  await logic.set('chatMessageEnabled', false)
  expect([valuesOf(logic), toasts.at(-1)]).toEqual([[true, false], '保存通知设置失败，请稍后重试'])
})
