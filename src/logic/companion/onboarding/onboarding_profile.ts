import { reactive } from '../../../lib_base/controller/reactive'
import { TextController } from '../../../lib_base/controller/text_controller'
import { parseBirthDate } from '../../../model/user/birth_date'
import type { Gender } from '../../../model/user/user_enums'
import type { CompanionOnboardingLogic } from './companion_onboarding_logic'
import { OnboardingForm } from './onboarding_form'

/** Who the applicant is to others. */
export class OnboardingProfile extends OnboardingForm {
  readonly nicknameController = new TextController()
  /** A picture that isn't saved yet; '' when there is none. */
  @reactive accessor uploadedAvatarUrl = ''
  @reactive accessor selectedGender: Gender | undefined
  /** A local day. */
  @reactive accessor selectedBirthDate: Date | undefined

  constructor(private readonly onboarding: CompanionOnboardingLogic) {
    super()
  }

  protected get entries() {
    const { nicknameController, uploadedAvatarUrl, selectedGender, selectedBirthDate } = this
    return [nicknameController.text, uploadedAvatarUrl, selectedGender, selectedBirthDate]
  }

  protected fillIn(): void {
    const { nickname, gender, birthDate } = this.onboarding.userManager.user
    this.nicknameController.text = nickname.trim()
    this.uploadedAvatarUrl = ''
    this.selectedGender = gender === 'unknown' ? undefined : gender
    this.selectedBirthDate = parseBirthDate(birthDate)
  }
}
