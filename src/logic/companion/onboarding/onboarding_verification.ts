import { reactive } from '../../../lib_base/controller/reactive'
import type { CompanionOnboardingStateResp } from '../../../model/companion/companion_onboarding_state_resp'
import type { CompanionOnboardingLogic } from './companion_onboarding_logic'

/** Proves who the applicant is: first the name, then the face. */
export class OnboardingVerification {
  @reactive accessor isStartingRealPersonAuth = false

  constructor(readonly onboarding: CompanionOnboardingLogic) {}

  /** Follows a new state of the onboarding, which doesn't depend on whether this succeeds. */
  async refresh(_state: CompanionOnboardingStateResp): Promise<void> {}
}
