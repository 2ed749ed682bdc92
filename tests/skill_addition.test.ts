/*
 * Follows a skill from the companion who adds it to the buyer who orders it. Ann fills in level,
 * introduction, price and promotions, with describe and pick doing the repeated work, and hands it
 * in. The reviewer's delay is set through its rules, first long enough to see the waiting state
 * and then zero. Bo then finds the skill in her space and orders it.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { OwnSkills } from '../sandbox/companions/own_skills'
import { Reviewer } from '../sandbox/companions/reviewer'
import { at, onTop } from './support/find'
import { openPage } from './support/inside'
import { pickPhotos, recordVoice } from './support/own_media'
import { readToast, untilToastIsGone } from './support/toasts'
import { useTown } from './support/town'

const town = useTown()
const description = '从新手到大师都带过，不催不骂，边打边讲思路，输了也能笑着再来一局。'

async function describe(ann: Page): Promise<void> {
  // Starts on the detail page of the skill and ends there again, with the recording shown in the
  // summary.
  await ann.tap(at('companion_skill_intro_level_card'))
  await ann.waitForSelector(onTop('/companion/skill-management/detail/intro-level'))
  await ann.locator('[data-key^=companion_skill_level_option_]', { hasText: '大师' }).tap()
  await pickPhotos(ann, 'companion_skill_level_screenshot_upload_card', ['levels/rank-4'], { isFirst: true })
  // The button must be enabled first, or the tap would come before the picture can be cropped.
  await ann.tap(`${at('common_image_crop_confirm_button')}:enabled`)
  await ann.waitForSelector(at('companion_skill_level_screenshot_preview_0'))
  await ann.getByLabel('技能介绍').fill(description)
  await recordVoice(ann, 'companion_skill_intro_record_card')
  // Accepts 7 to 15 seconds, as does the summary below, since a recording does not last exactly
  // the same each time.
  await ann.getByText(/录制完成，([789]|1[0-5])秒/).waitFor()
  await ann.tap(at('companion_skill_intro_level_save_button'))
  await ann.waitForSelector(onTop('/companion/skill-management/detail'))
  await ann
    .locator(at('companion_skill_voice_summary'))
    .getByText(/([789]|1[0-5])''/)
    .waitFor()
}

async function pick(ann: Page, row: string, wheel: string, text: string): Promise<void> {
  await ann.tap(at(row))
  await ann.locator(at(wheel)).getByText(text, { exact: true }).tap()
  // The wheel has to have settled on the choice before a caller confirms. Confirming is left to
  // the caller, as the buttons have different keys.
  await ann.locator(at(wheel)).locator('[aria-selected=true]', { hasText: text }).waitFor()
}

test('a companion adds a skill, describes and prices it; once it is reviewed, a buyer orders it', async () => {
  const ownSkills = town.sandbox.service(OwnSkills)
  const { rules } = town.sandbox.service(Reviewer)
  // An hour is longer than the test takes, so the skill surely stays in review until the delay is
  // changed below.
  rules.value = { reviewAfterSeconds: 3600 }
  const [ann, bo] = await Promise.all([town.resident(), town.resident()])
  await ann.tap(at('bottom_tab_我的'))
  await ann.tap(at('profile_switch_button'))
  await ann.getByRole('dialog').getByRole('button', { name: '切换' }).tap()
  await ann.tap(at('profile_menu_技能'))
  await ann.tap(at('companion_add_skill_card'))

  await ann.fill(at('companion_skill_add_search_input'), '派对')
  const tile = ann.locator('[data-key^=companion_skill_add_tile_]', { hasText: '派对' }).first()
  // The tile also carries a tag, which is cut off so that the name alone can be found in later
  // lists.
  const skill = (await tile.textContent())!.replace('手游', '')
  await tile.tap()
  await ann.tap(at('companion_skill_add_next_button'))
  await ann.waitForSelector(onTop('/companion/skill-management/detail'))
  const submit = at('companion_skill_detail_save_button')
  // Handed in too early on purpose: the app has to refuse and say what is lacking.
  await ann.tap(submit)
  await readToast(ann, '请完善技能等级和介绍')
  await describe(ann)

  await ann.tap(at('companion_skill_add_service_item'))
  await ann.fill(at('companion_skill_service_name_field'), '快乐开黑')
  await pick(ann, 'companion_skill_service_unit_dropdown', 'companion_skill_service_unit_picker', '局')
  await ann.tap(at('companion_skill_service_unit_picker_confirm'))
  await ann.tap(at('companion_skill_service_setting_save_button'))
  // The app won't start anew without a question.
  for (const written of [description, '快乐开黑'])
    await ann.locator('[data-unsaved]', { hasText: written }).waitFor()
  const firstOrder = 'companion_skill_first_order'
  await pick(ann, `${firstOrder}_promotion_row`, `${firstOrder}_picker`, '- 10钻')
  await ann.tap(at(`${firstOrder}_picker_confirm`))
  await pick(ann, 'companion_skill_bonus_promotion_row', 'companion_skill_bonus_reach_picker', '满5')
  await ann.tap(at('companion_skill_bonus_picker_confirm'))
  await ann.getByText('满5单赠1单').waitFor()

  // The toast of an earlier step has to be gone, so that the next one read belongs to this
  // submission.
  await untilToastIsGone(ann)
  await ann.tap(submit)
  await readToast(ann, '已提交审核')
  await ann.waitForSelector(onTop('/companion/skill-management'))
  await ann.locator('[data-key^=skill_item_]', { hasText: skill }).getByText('审核中').waitFor()
  rules.value = { reviewAfterSeconds: 0 }

  // The newest skill is the last in the list. Bo may look only when its review is over.
  await expect.poll(() => ownSkills.of(ann.userId).at(-1)?.reviewStatus).toBe('NONE')
  await openPage(bo, '/companion/space', { userId: ann.userId, initialTab: 'skill' })
  await bo.locator('[data-key^=companion_space_tab_skill]', { hasText: skill }).tap()
  await bo.getByText(description).waitFor()
  await bo.tap(at('companion_space_order'))
  // An exact match, so that a longer amount such as 19 is not taken for 9.
  await bo.locator(at('order_confirm_pay_amount')).getByText('9', { exact: true }).waitFor()
  await bo.tap(at('order_confirm_primary_button'))
  await bo.locator(onTop('/orders/detail')).getByText('快乐开黑').waitFor()
})
