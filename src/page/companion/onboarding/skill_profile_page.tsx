import type { ComponentChildren } from 'preact'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import { ProfileSetupPrimaryButton } from '../../common/buttons/profile_setup_primary_button'
import { LineIcon, microphonePath } from '../../common/icons/line_icon'
import pieces from '../pieces/pieces.module.css'
import { type OnboardingPageProps, returnToStepsPage } from './define_onboarding_page'
import { defineOnboardingFormPage, GuideHeader, RejectReasonCard } from './onboarding_form_page'
import { CompanionOnboardingInfoCard } from './onboarding_pieces'
import { OnboardingBody } from './onboarding_scaffold'
import css from './skill_profile_page.module.css'

export const companionOnboardingProfilePage = defineOnboardingFormPage('技能资料', (props) => (
  <CompanionOnboardingSkillProfileView {...props} />
))

/** The first skill, and the application itself. */
function CompanionOnboardingSkillProfileView({ logic, route }: OnboardingPageProps) {
  const { skill, onboardingState } = logic
  const { config } = skill
  if (!config) return null
  const submit = async () => {
    if (await skill.submitSkillApplication()) returnToStepsPage(route)
  }
  const label = onboardingState?.shouldHighlightRejected ? '重新提交' : '下一步'
  return (
    <OnboardingBody
      dataKey="companion_onboarding_skill_profile_page"
      bottom={
        <ProfileSetupPrimaryButton
          dataKey="companion_onboarding_submit_button"
          label={skill.submittingApplication ? '提交中...' : label}
          enabled={skill.canSubmitApplication}
          onTap={() => void submit()}
        />
      }
    >
      <RejectReasonCard logic={logic} />
      <GuideHeader
        picture="intro_cat"
        size={72}
        title={`开通第一个技能：${config.defaultSkillName}`}
        subtitle="请选择技能等级、技能价档和单位"
      />
      <CompanionOnboardingInfoCard>
        价格设置
        <p class={css.warning}>该技能为默认必选，技能价档由平台统一配置，单位仍从技能允许的模板中选择。</p>
      </CompanionOnboardingInfoCard>
      {/* What would change while it is being sent would be lost. */}
      <div inert={skill.submittingApplication}>
        <Choice
          title="技能等级"
          options={skill.availableSkillLevelOptions}
          labelOf={({ name }) => name}
          selected={skill.selectedSkillLevel}
          onSelect={({ id }) => {
            skill.selectedSkillLevelId = id
          }}
        />
        <Choice
          title="单位模板"
          options={skill.availableUnitTemplates}
          labelOf={({ name }) => name}
          selected={skill.selectedUnitTemplate}
          onSelect={({ id }) => {
            skill.selectedUnitTemplateId = id
          }}
        />
        <Choice
          title="技能价档"
          options={skill.availableSkillPriceOptions}
          labelOf={({ resolvedDisplayText }) => resolvedDisplayText}
          selected={skill.selectedSkillPriceOption}
          onSelect={({ id }) => {
            skill.selectedSkillPriceOptionId = id
          }}
        />
        <SectionTitle>技能介绍</SectionTitle>
        <p class={css.hint}>
          关于技能简单生动的介绍，更容易通过审核以及获得用户的青睐，请输入至少{config.skillIntroMinLength}个字
        </p>
        <div class={`${pieces.card} ${css.introduction}`}>
          <XTextField
            controller={skill.skillIntroductionController}
            lines={5}
            label="技能介绍"
            placeholder={`内容不少于${config.skillIntroMinLength}字`}
            maxLength={config.skillIntroMaxLength}
            counterKey="companion_onboarding_skill_intro_counter"
            dataKey="companion_onboarding_skill_intro_input"
          />
        </div>
        <SectionTitle>录音</SectionTitle>
        <p class={css.warning}>提示：严禁涉及色情，为规则者严重处罚</p>
        <VoiceEntry logic={logic} route={route} />
      </div>
    </OnboardingBody>
  )
}

const SectionTitle = ({ children }: { readonly children: ComponentChildren }) => (
  <h3 class={css.title}>{children}</h3>
)

interface ChoiceProps<Option> {
  readonly title: string
  readonly options: readonly Option[]
  readonly labelOf: (option: Option) => string
  readonly selected: Option | undefined
  readonly onSelect: (option: Option) => void
}

const Choice = <Option extends { readonly id: string }>(props: ChoiceProps<Option>) => (
  <>
    <SectionTitle>{props.title}</SectionTitle>
    <div class={css.pills} role="radiogroup" aria-label={props.title}>
      {props.options.map((option) => (
        <button
          key={option.id}
          type="button"
          role="radio"
          class={css.pill}
          data-ink=""
          aria-checked={option === props.selected}
          onClick={() => props.onSelect(option)}
        >
          {props.labelOf(option)}
        </button>
      ))}
    </div>
  </>
)

const wavePath = 'M4 10v4M8 7v10M12 4v16M16 7v10M20 10v4'

function VoiceEntry({ logic: { skill }, route }: OnboardingPageProps) {
  const { draft, edit } = skill.voice
  return (
    <button
      type="button"
      class={css.voice}
      data-key="companion_onboarding_voice_entry"
      onClick={() => void edit(route)}
    >
      <i data-ink="">
        <LineIcon path={draft ? wavePath : microphonePath} size={36} />
      </i>
      {draft
        ? `录制完成，${draft.durationSeconds}秒`
        : `按住按钮开始录音，时长大于${skill.config?.voiceIntroMinSeconds}秒`}
    </button>
  )
}
