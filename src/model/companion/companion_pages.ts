/*
 * Adds the companion paths, from onboarding to skill management, to the pages that can be opened
 * by name. Most take no arguments and give nothing back. The skill pages for level and service
 * take arguments and return an edited draft.
 */
import type { CompanionSkillContentDraft } from './companion_skill_content_draft'
import type {
  CompanionSkillDetailArgs,
  CompanionSkillIntroLevelArgs,
  CompanionSkillServiceSettingArgs,
} from './companion_skill_route_args'
import type { CompanionSkillServiceItemDraft } from './companion_skill_service_item_draft'

/**
 * This merges with the interface that open_page already declares, so the relative path must keep
 * pointing at that module.
 */
declare module '../../lib_base/routers/open_page' {
  // A key is the path, the parameter is what the opener must pass, and the return type is what the
  // page gives back.
  interface NamedPages {
    '/companion/recent-orders': () => void
    '/companion/score': () => void
    '/companion/invite-note': () => void
    '/companion/onboarding': () => void
    '/companion/onboarding/intro': () => void
    '/companion/onboarding/quiz': () => void
    '/companion/onboarding/real-person-auth': () => void
    '/companion/onboarding/profile/basic': () => void
    '/companion/onboarding/profile': () => void
    '/companion/onboarding/pending': () => void
    '/companion/onboarding/approved': () => void
    '/companion/skill-management': () => void
    '/companion/skill-management/add-skill': () => void
    '/companion/skill-management/detail': (args: CompanionSkillDetailArgs) => void
    /** The pages that edit a part of a skill give it back; only the skill's own page saves it. */
    '/companion/skill-management/detail/intro-level': (
      args: CompanionSkillIntroLevelArgs,
    ) => CompanionSkillContentDraft
    '/companion/skill-management/detail/service-setting': (
      args: CompanionSkillServiceSettingArgs,
    ) => CompanionSkillServiceItemDraft
    '/companion/skill-management/detail/promotion': () => void
  }
}
