import type { UserManager } from '../../../manager/user/user_manager'
import type { CompanionApplicationResp } from '../../../model/companion/companion_application_resp'
import type { CompanionOnboardingStateResp } from '../../../model/companion/companion_onboarding_state_resp'
import type { CompanionSkillConfigResp } from '../../../model/companion/companion_skill_config_resp'
import type { CompanionUnitTemplateOption } from '../../../model/companion/companion_unit_template_option'
import type { CompanionOnboardingApiService } from '../../../service/companion/companion_onboarding_api_service'

/** What each step of becoming a companion (the quiz, the profile …) knows of the whole way. */
export interface OnboardingContext {
  readonly userManager: UserManager
  readonly service: CompanionOnboardingApiService
  /** Where the applicant stands; undefined until that is known. */
  readonly onboardingState?: CompanionOnboardingStateResp
  /** What was applied for before. */
  readonly application?: CompanionApplicationResp
  /** What the first skill can be; only while that is to be filled in. */
  readonly skillConfig?: CompanionSkillConfigResp
  readonly unitTemplateOptions: readonly CompanionUnitTemplateOption[]
  /**
   * Shows what follows from a step that the back end has accepted. That step has succeeded even if this fails: the
   * steps page then loads again.
   */
  reloadOnboardingStateAndContextSilently(): Promise<void>
}
