/*
 * Each function reads the present state of the publish logic, opens the matching sheet, waits for
 * the answer and hands a choice back to the logic, which holds the draft. Price depends on skill,
 * because the price options belong to the second level chosen along with it.
 */
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { InviteOrderPublishLogic } from '../../logic/invite_order/invite_order_publish_logic'
import { showInviteRemarkSheet } from './sheets/invite_remark_sheet'
import { showInviteSkillSheet } from './sheets/invite_skill_sheet'
import { showInviteGenderSheet, showInvitePriceSheet } from './sheets/invite_wheel_sheet'

/** What happens when one of the publish page's fields is tapped. A sheet that is left changes nothing. */

export async function chooseSkill(logic: InviteOrderPublishLogic): Promise<void> {
  // The defaults cover a config that hasn't loaded as well as one without skills; the toast then
  // falls back to the fixed text when there is no reason to show.
  const { skills = [], blockReason } = logic.formConfig ?? {}
  if (skills.length === 0) return AppToast.show(blockReason || '当前暂无可用技能')
  const chosen = await showInviteSkillSheet({ skills, chosen: logic.draft })
  if (chosen) logic.selectHierarchy(chosen.skill, chosen.levelOne, chosen.levelTwo)
}

export async function choosePrice(logic: InviteOrderPublishLogic): Promise<void> {
  const { skill, levelOne, levelTwo, priceOption } = logic.draft
  // Checked from the outside in, so the toast names the first step still to be done. The next
  // message also needs the skill for its two labels.
  if (!skill) return AppToast.show('请先选择技能')
  if (!levelOne || !levelTwo) return AppToast.show(`请先选择${skill.levelOneLabel}和${skill.levelTwoLabel}`)
  if (levelTwo.priceOptions.length === 0) return AppToast.show('当前配置暂无可用价格档位')
  const chosen = await showInvitePriceSheet(levelTwo.priceOptions, priceOption)
  if (chosen) logic.selectPriceOption(chosen)
}

export async function chooseGender(logic: InviteOrderPublishLogic): Promise<void> {
  const chosen = await showInviteGenderSheet(logic.genderRequirement)
  if (chosen) logic.selectGenderRequirement(chosen)
}

export async function writeRemark(logic: InviteOrderPublishLogic): Promise<void> {
  const { draft, ruleConfig } = logic
  const remark = await showInviteRemarkSheet({ remark: draft.remark, maxLength: ruleConfig.maxRemarkLength })
  // Compared with `undefined` because an empty string is a real answer: it clears the remark.
  if (remark !== undefined) logic.updateRemark(remark)
}
