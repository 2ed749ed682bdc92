/*
 * Takes two newcomers, each with a phone of their own in the same town, through visits, follows
 * and a block, and checks on the pages of one what the other has done. The steps build on each
 * other: the counts and lists that a page must show follow from all the taps before, so a step
 * can't be moved or left out alone.
 */
import { expect, test } from 'vitest'
import { Blacklist } from '../sandbox/im/blacklist'
import { atRest } from './support/at_rest'
import { at } from './support/find'
import { openPage } from './support/inside'
import { takesTapsAtOnce } from './support/takes_taps_at_once'
import { readToast } from './support/toasts'
import { useTown } from './support/town'

const town = useTown()

test('who comes by and follows is seen by the other, who looks back, follows back, and may think again', async () => {
  const ann = await town.newcomer({ nickname: '小北' })
  const bo = await town.newcomer({ nickname: '阿南' })
  await openPage(ann, '/companion/space', { userId: bo.userId })
  await ann.tap(at('companion_space_follow'))
  await ann.getByText('已关注').waitFor()

  // Opening the space above is what left this record; it had no other step of its own.
  await openPage(bo, '/social/visit-records', { initialTab: 'visitors' })
  await bo.getByText('刚刚 Ta看过你').waitFor()
  await bo.goBack()
  await openPage(bo, '/social/follows', { initialTab: 'followers' })
  await bo.getByText('我的粉丝（1）').waitFor()
  const fans = bo.locator(at('follow_relation_easy_refresh_followers'))
  // The pattern fits both texts of the button, 关注 and 取消关注, so the same locator still finds it
  // after a tap has changed it.
  const change = fans.getByRole('button', { name: /^(取消)?关注$/ })
  await change.tap()
  await bo.getByText('我关注的人（1）').waitFor()
  await expect.poll(() => change.textContent()).toBe('取消关注')
  await bo.tap(at('follow_relation_tab_following'))
  await bo.locator(at('follow_relation_easy_refresh_following')).getByText('小北').waitFor()
  await bo.tap(at('follow_relation_tab_followers'))
  await atRest(bo)
  // A change made in the other's space shows in both lists afterwards.
  await fans.getByText('小北').tap()
  await bo.tap(at('companion_space_follow'))
  await bo.getByRole('button', { name: '确认' }).tap()
  // Without exact, 已关注 would match as well, since it contains 关注, and the wait could end before
  // the change has shown.
  await bo.locator(at('companion_space_follow')).getByText('关注', { exact: true }).waitFor()
  await bo.goBack()
  await bo.getByText('我关注的人（0）').waitFor()
  await expect.poll(() => change.textContent()).toBe('关注')
  await bo.tap(at('follow_relation_tab_following'))
  await bo.getByText('暂无我关注的人').waitFor()

  await ann.goBack()
  await openPage(ann, '/social/visit-records')
  await ann.getByText('刚刚 你看过Ta').waitFor()
  await ann.tap(at('visit_record_tab_visitors'))
  await ann.getByText('刚刚 Ta看过你').waitFor()
  await ann.goBack()
  await openPage(ann, '/social/follows')
  // This tap waits until the page is at rest: playwright would turn the lists of one that still slides.
  await ann.tap(at('follow_relation_tab_following'))
  // The other's change of mind has not touched this side, so there is still one follow to take
  // back.
  await ann.getByRole('button', { name: '取消关注' }).tap()
  await ann.getByRole('button', { name: '确认' }).tap()
  await ann.getByText('暂无我关注的人').waitFor()
  await ann.getByText('我关注的人（0）').waitFor()
})

test('who is blocked can’t follow until they are taken off the blacklist', async () => {
  const ann = await town.newcomer({ nickname: '小北' })
  const bo = await town.newcomer({ nickname: '阿南' })
  // A second entry, set in the service itself, so that one row is left to move up when the first
  // is removed.
  town.sandbox.service(Blacklist).set(bo.userId, '10001', true)
  await openPage(bo, '/companion/space', { userId: ann.userId })
  await bo.tap(at('companion_space_more'))
  await bo.getByText('拉黑', { exact: true }).tap()
  await bo.getByText('已拉黑').waitFor()
  await openPage(bo, '/settings/blacklist')
  await bo.locator(at('blacklist_page')).getByText('小北').waitFor()

  town.expectErrors(/action=follow/)
  await openPage(ann, '/companion/space', { userId: bo.userId })
  await ann.tap(at('companion_space_follow'))
  await readToast(ann, '暂时无法关注对方')
  // Who is next moves up under the finger.
  const next = at('blacklist_remove_button_10001')
  // Begun before the row above is removed and awaited only after that tap, so that it covers the
  // moment in which the rows move. The button must not take taps at once then; the tap that
  // follows is the one that counts.
  const atOnce = takesTapsAtOnce(bo, next)
  await bo.tap(at(`blacklist_remove_button_${ann.userId}`))
  expect(await atOnce).toBe(false)
  await bo.tap(next)
  await bo.getByText('暂无黑名单用户').waitFor()
  // This page has stayed open since the refusal: the same button works now, without a reload.
  await ann.tap(at('companion_space_follow'))
  await ann.getByText('已关注').waitFor()
})
