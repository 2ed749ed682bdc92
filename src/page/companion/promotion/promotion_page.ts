import type { BaseLogic } from '../../../lib_base/controller/base_logic'
import { defineCompanionPage } from '../define_companion_page'

/** Promotions are edited in sheets of the skill's own page: whoever comes here by its name is sent back. */
export const companionSkillPromotionPage = defineCompanionPage({
  create: (): BaseLogic | undefined => undefined,
  view: () => null,
  invalidArgs: '优惠参数无效',
})
