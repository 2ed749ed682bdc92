/*
 * Keeps the checkbox for the code of conduct and decides whether the user may go on. The toggle
 * flips the flag, and `acceptIntroAgreement` reads it, returning the answer to its caller instead
 * of navigating itself.
 */
import { AppApiConfig } from '../../../config/app_api_config'
import { BaseLogic } from '../../../lib_base/controller/base_logic'
import { reactive } from '../../../lib_base/controller/reactive'
import { openWebPage } from '../../../lib_base/routers/open_web_page'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { CompanionOnboardingIntroGateStore } from '../../../manager/companion/companion_onboarding_intro_gate_store'

/** What companions agree to before they begin. Every visit starts with the box unchecked. */
export class CompanionOnboardingIntroLogic extends BaseLogic {
  @reactive accessor introAgreementChecked = false

  constructor() {
    super({ viewState: 'idle' })
  }

  toggleIntroAgreement = (): void => {
    this.introAgreementChecked = !this.introAgreementChecked
  }

  /** False when the user hasn't agreed. */
  acceptIntroAgreement(): boolean {
    // Acceptance is stored only when the box is checked; otherwise a toast asks for it and nothing
    // is written.
    if (this.introAgreementChecked) new CompanionOnboardingIntroGateStore().persistAccepted()
    else AppToast.show('请先阅读并同意《陪玩师行为守则》')
    return this.introAgreementChecked
  }

  openCompanionCodeOfConduct = (): Promise<void> =>
    openWebPage(AppApiConfig.companionCodeOfConductUrl, '陪玩师行为守则')
}
