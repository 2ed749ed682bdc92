import { reactive } from '../../../lib_base/controller/reactive'
import { TextController } from '../../../lib_base/controller/text_controller'
import { ProfileVoiceDraft } from '../../../model/auth/profile_voice_draft'
import type { CompanionSkillLevelOption } from '../../../model/companion/companion_skill_content_draft'
import {
  type CompanionSkillPriceOption,
  findSkillPriceOption,
} from '../../../model/companion/companion_skill_service_item_draft'
import type { CompanionUnitTemplateOption } from '../../../model/companion/companion_unit_template_option'
import { VoiceIntroduction } from '../../common/voice/voice_introduction'
import type { CompanionOnboardingLogic } from './companion_onboarding_logic'
import { OnboardingForm } from './onboarding_form'

/**
 * The first skill, which the application is about. An old application may name a level, a unit or a price that isn't
 * offered any more: its id stays here, but nothing is selected.
 */
export class OnboardingSkill extends OnboardingForm {
  @reactive accessor selectedSkillLevelId = ''
  @reactive accessor selectedUnitTemplateId = ''
  @reactive accessor selectedSkillPriceOptionId = ''
  readonly skillIntroductionController = new TextController()
  readonly voice = this.own(new VoiceIntroduction())

  constructor(private readonly onboarding: CompanionOnboardingLogic) {
    super()
  }

  /** Those that fit the gender on record. */
  get availableSkillLevelOptions(): readonly CompanionSkillLevelOption[] {
    const { gender } = this.onboarding.userManager.user
    const options = this.onboarding.skillConfig?.skillLevelOptions ?? []
    return options.filter(({ genderScope }) => genderScope === 'all' || genderScope === gender)
  }

  get availableUnitTemplates(): readonly CompanionUnitTemplateOption[] {
    const allowed = this.onboarding.skillConfig?.allowedUnitTemplateIds ?? []
    return this.onboarding.unitTemplateOptions.filter(({ id }) => allowed.includes(id))
  }

  get availableSkillPriceOptions(): readonly CompanionSkillPriceOption[] {
    return this.onboarding.skillConfig?.skillPriceOptions ?? []
  }

  get selectedSkillLevel(): CompanionSkillLevelOption | undefined {
    return this.availableSkillLevelOptions.find(({ id }) => id === this.selectedSkillLevelId)
  }

  get selectedUnitTemplate(): CompanionUnitTemplateOption | undefined {
    return this.availableUnitTemplates.find(({ id }) => id === this.selectedUnitTemplateId)
  }

  get selectedSkillPriceOption(): CompanionSkillPriceOption | undefined {
    return findSkillPriceOption(this.availableSkillPriceOptions, this.selectedSkillPriceOptionId)
  }

  protected get entries() {
    return [
      this.selectedSkillLevelId,
      this.selectedUnitTemplateId,
      this.selectedSkillPriceOptionId,
      this.skillIntroductionController.text,
      this.voice.draft?.signature,
    ]
  }

  protected fillIn(): void {
    const { application, skillConfig, userManager } = this.onboarding
    const { introduction, voiceSignatureUrl } = userManager.user
    const snapshot = application?.defaultSkillSnapshot
    const prices = this.availableSkillPriceOptions.filter(({ id }) => id !== '')
    const usualPrice = prices.find(({ isDefault }) => isDefault) ?? prices[0]
    this.selectedSkillLevelId = snapshot?.skillLevelId || (skillConfig?.skillLevelOptions[0]?.id ?? '')
    this.selectedUnitTemplateId =
      snapshot?.unitTemplateId ||
      skillConfig?.defaultUnitTemplateId ||
      (this.availableUnitTemplates[0]?.id ?? '')
    this.selectedSkillPriceOptionId = snapshot?.skillPriceOptionId || (usualPrice?.id ?? '')
    this.skillIntroductionController.text = snapshot?.description || introduction.trim()
    const voiceUrl = snapshot?.voiceIntroUrl || voiceSignatureUrl.trim()
    const durationMs = (snapshot?.voiceDurationSeconds ?? 0) * 1000
    this.voice.apply(voiceUrl ? ProfileVoiceDraft.remote(voiceUrl, { durationMs }) : undefined)
  }
}
