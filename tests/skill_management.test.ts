import { beforeAll, expect, test } from 'vitest'
import { at, onTop } from './support/find'
import { fingersOn } from './support/fingers'
import { openLink, openPage } from './support/inside'
import { readToast } from './support/toasts'
import { type Resident, useTown } from './support/town'

const town = useTown()
let ann: Resident
let bo: Resident
beforeAll(async () => {
  ;[ann, bo] = await Promise.all([town.resident(), town.resident()])
  await ann.tap(at('bottom_tab_我的'))
  await ann.tap(at('profile_switch_button'))
  await ann.getByRole('dialog').getByRole('button', { name: '切换' }).tap()
  await ann.waitForSelector(at('profile_menu_技能'))
})

test('what a companion sorts, hides and pauses, a buyer sees', async () => {
  await openPage(ann, '/companion/skill-management')
  const names = ann.locator('[data-key^=skill_name_]')
  await expect.poll(() => names.count()).toBeGreaterThan(1)
  const before = await names.allTextContents()

  const fingers = await fingersOn(ann)
  const first = await ann.locator('[data-key^=skill_item_]').first().boundingBox()
  const [x, y, height] = [100, (first?.y ?? 0) + 40, first?.height ?? 0]
  await fingers.drag([x, y], [x, y + height + 20])
  const after = [before[1], before[0], ...before.slice(2)]
  await expect.poll(() => names.allTextContents()).toEqual(after)
  const seenByBo = async () => {
    await openLink(bo, `/companion/space?userId=${ann.userId}`)
    const tabs = bo.locator(`${onTop('/companion/space')} [data-key^=companion_space_tab_skill]`)
    await tabs.first().waitFor()
    return tabs.allTextContents()
  }
  expect(await seenByBo()).toEqual(after)
  await bo.goBack()

  await ann.locator('[data-key^=skill_visibility_switch_]').first().tap()
  await readToast(ann, '技能已隐藏')
  await ann.tap(at('companion_accept_order_switch'))
  await ann.getByText('已暂停', { exact: true }).waitFor()
  expect(await seenByBo()).toEqual(after.slice(1))
  for (const key of ['tab_skill', 'order'])
    await bo.locator(`${onTop('/companion/space')} ${at(`companion_space_${key}`)}`).tap()
  await readToast(bo, '暂无可下单服务')
})
