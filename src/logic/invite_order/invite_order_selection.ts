/*
 * Turns the ids a page was opened with into a selection, checks that a selection is complete and
 * flattens it for the next page. Restoring goes from skill to price and stops at the first id that
 * isn't found, keeping what came before. Completing throws a message for the first gap, and the
 * snapshot relies on that check.
 */
import { logger } from '../../lib_base/log/x_log'
import {
  type InviteOrderLevelOneOption,
  type InviteOrderLevelTwoOption,
  InviteOrderSelectionSnapshot,
  type InviteOrderSkillOption,
  type InvitePriceOption,
} from '../../model/invite_order/invite_order_publish_models'
import type { InviteOrderRouteArgs } from '../../model/invite_order/invite_order_route_args'

/** What a publisher has chosen so far. Each choice belongs to the one before it. */
export interface InviteOrderSelection {
  readonly skill?: InviteOrderSkillOption
  readonly levelOne?: InviteOrderLevelOneOption
  readonly levelTwo?: InviteOrderLevelTwoOption
  readonly priceOption?: InvitePriceOption
}

/**
 * Undefined only if there are no options at all.
 */
export const defaultPriceOf = ({ priceOptions }: InviteOrderLevelTwoOption): InvitePriceOption | undefined =>
  priceOptions.find(({ isDefault }) => isDefault) ?? priceOptions[0]

/** Chooses what the page was opened with, as far as that can still be asked for. */
export function restoreSelection(
  skills: readonly InviteOrderSkillOption[],
  { initialSkillId, initialLevelOneId, initialLevelTwoId }: InviteOrderRouteArgs,
): InviteOrderSelection {
  if (!initialSkillId) return {}
  const skill = skills.find(({ skillId }) => skillId === initialSkillId)
  if (!skill) {
    logger.warning(`发约单初始技能恢复失败: skillId=${initialSkillId}`)
    return {}
  }
  const isWanted = ({ levelTwoId }: InviteOrderLevelTwoOption) => levelTwoId === initialLevelTwoId
  // A given level one decides alone. Otherwise the first one that holds the wanted level two is
  // taken; with neither id nothing matches and the skill stands by itself.
  const levelOne = skill.levelOneOptions.find(({ levelOneId, levelTwoOptions }) =>
    initialLevelOneId ? levelOneId === initialLevelOneId : levelTwoOptions.some(isWanted),
  )
  if (!levelOne) {
    // Logged only if an id was asked for; a route without one is an ordinary case.
    if (initialLevelOneId) logger.warning(`发约单初始一级分类恢复失败: levelOneId=${initialLevelOneId}`)
    return { skill }
  }
  const levelTwo = levelOne.levelTwoOptions.find(isWanted)
  if (levelTwo) return { skill, levelOne, levelTwo, priceOption: defaultPriceOf(levelTwo) }
  if (initialLevelTwoId) logger.warning(`发约单初始二级分类恢复失败: levelTwoId=${initialLevelTwoId}`)
  return { skill, levelOne }
}

/** Fails with what is still to be chosen. */
export function completeSelection(selection: InviteOrderSelection): Required<InviteOrderSelection> {
  const { skill, levelOne, levelTwo, priceOption } = selection
  if (!skill) throw new Error('请选择你感兴趣的技能')
  // Skipped for a skill without level ones, which goes straight to the label of level two below.
  if (!levelOne && skill.levelOneOptions.length > 0) throw new Error(`请选择${skill.levelOneLabel}`)
  if (!levelOne || !levelTwo) throw new Error(`请选择${skill.levelTwoLabel}`)
  if (!priceOption) throw new Error('请选择约单出价')
  return { skill, levelOne, levelTwo, priceOption }
}

export function snapshotOf(selection: InviteOrderSelection): InviteOrderSelectionSnapshot {
  const { skill, levelOne, levelTwo, priceOption } = completeSelection(selection)
  // Later spreads win, so where names clash the skill's value beats that of level one, and that
  // beats level two.
  const names = { ...levelTwo, ...levelOne, ...skill, skillDisplayName: skill.displayName }
  return InviteOrderSelectionSnapshot.fromJson({ ...names, priceOption })
}
