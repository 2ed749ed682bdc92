import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { Rooms } from '../sandbox/rooms/rooms'
import type * as Pages from './inside/pages'
import { atRest } from './support/at_rest'
import { enterRoom } from './support/enter_room'
import { at, onTop } from './support/find'
import { inside, openLink, openPage } from './support/inside'
import { loseAnswers } from './support/lose_answers'
import { secondWindow } from './support/second_window'
import { readToast } from './support/toasts'
import { useTown } from './support/town'

const town = useTown()
const on = inside<typeof Pages>('pages')
const lock = onTop('/settings/youth-mode')

async function type(phone: Page, title: string, digits: string): Promise<void> {
  const sheet = phone.getByRole('dialog').filter({ hasText: title })
  await sheet.waitFor()
  await atRest(phone)
  for (const digit of digits) await sheet.locator(at(`youth_mode_key_${digit}`)).tap()
  await sheet.waitFor({ state: 'detached' })
}

test('youth mode ends what goes on, and nothing but its password leads out again', async () => {
  const [ann, bo] = await Promise.all([town.resident(), town.resident()])
  const rooms = town.sandbox.service(Rooms)
  const { id } = rooms.all()[0]!
  const isInRoom = () => rooms.find(id)?.members.some(({ userId }) => userId === ann.userId)
  await enterRoom(ann, id)
  await expect.poll(isInRoom).toBe(true)
  await ann.goBack()
  await ann.waitForSelector(at('live_room_mini_overlay'))

  await openPage(ann, '/settings')
  await ann.tap(at('settings_youth_mode'))
  await ann.tap(at('youth_mode_primary_button'))
  await type(ann, '设置青少年模式密码', '1234')
  await type(ann, '请再次输入一次', '1234')
  const pageCount = () => ann.locator('[data-route]').count()
  await expect.poll(pageCount).toBe(1)
  await ann.getByText('当前已开启青少年模式').waitFor()
  await ann.waitForSelector(at('live_room_mini_overlay'), { state: 'detached' })
  await expect.poll(isInRoom).toBe(false)

  await ann.goBack()
  await ann.tap('[aria-label="返回"]')
  await on(ann, ({ openLink }) => openLink('/wallet/diamond'))
  await openLink(bo, `/chat/detail?targetUserId=${ann.userId}`)
  await bo.tap(at('chat_detail_shortcut_语音/视频'))
  await bo.getByRole('dialog').getByText('语音通话', { exact: true }).tap()
  await readToast(bo, '对方忙线中')
  expect(await pageCount()).toBe(1)
  await ann.reload()
  await ann.waitForSelector(lock)

  await ann.tap(at('youth_mode_primary_button'))
  await type(ann, '请输入密码', '1243')
  await readToast(ann, '密码错误，请重新输入')
  await ann.tap(at('youth_mode_primary_button'))
  await type(ann, '请输入密码', '1234')
  await ann.waitForSelector(onTop('/home'))
  await ann.reload()
  await ann.waitForSelector(onTop('/home'))
})

test('who restarts the app before the lock was confirmed finds it on', async () => {
  const ann = await town.resident()
  await openPage(ann, '/settings/youth-mode')
  await loseAnswers(ann, 'POST /api/v1/users/youth-mode')
  town.expectErrors(/ERR_FAILED|connectionError/)
  await ann.tap(at('youth_mode_primary_button'))
  await type(ann, '设置青少年模式密码', '1234')
  await type(ann, '请再次输入一次', '1234')
  await expect.poll(() => town.sandbox.service(Accounts).find(ann.userId)?.youthModePassword).not.toBe('')
  await ann.reload()
  await ann.waitForSelector(lock)
})

test('a lock or a sign-out in one window counts in all', async () => {
  const ann = await town.resident()
  const second = await secondWindow(ann)
  await second.waitForSelector(onTop('/home'))
  await openPage(ann, '/settings/youth-mode')
  await ann.tap(at('youth_mode_primary_button'))
  await type(ann, '设置青少年模式密码', '1234')
  await type(ann, '请再次输入一次', '1234')
  await second.waitForSelector(lock)
  await ann.tap(at('youth_mode_primary_button'))
  await type(ann, '请输入密码', '1234')
  await second.waitForSelector(onTop('/home'))
  await openPage(second, '/settings')
  await second.tap(at('settings_logout_button'))
  // Without a line the other window can't begin anew yet, nor this one load what it hasn't.
  town.expectErrors(/ERR_INTERNET_DISCONNECTED|connectionError|页面加载失败/)
  await ann.context().setOffline(true)
  const asked = ann.waitForEvent('requestfailed', (request) => request.method() === 'HEAD')
  await second.getByRole('dialog').getByText('退出登录', { exact: true }).last().tap()
  await asked
  await ann.context().setOffline(false)
  await ann.waitForSelector(onTop('/auth'))
})
