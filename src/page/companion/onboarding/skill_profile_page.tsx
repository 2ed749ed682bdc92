/*
 * Shows the form for the applicant's first skill: level, unit, price, an introduction and a voice
 * recording. The entries live in logic.skill; a tap on an option writes its id there, and the
 * selected option is read back from it. The config supplies the skill's name and the limits for
 * text and recording. The footer submits the application and, on success, returns to the steps
 * page.
 */
import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import { ProfileSetupPrimaryButton } from '../../common/buttons/profile_setup_primary_button'
import { LineIcon } from '../../common/icons/line_icon'
import pieces from '../pieces/pieces.module.css'
import { EditorTitle } from '../pieces/skill_editor_page'
import { VoiceRecordCard } from '../pieces/voice_record_card'
import { type OnboardingPageProps, returnToStepsPage } from './define_onboarding_page'
import { defineOnboardingFormPage, GuideHeader, RejectReasonCard } from './onboarding_form_page'
import { CompanionOnboardingInfoCard } from './onboarding_pieces'
import { OnboardingBody } from './onboarding_scaffold'
import css from './skill_profile_page.module.css'

/**
 * The wrapper leaves this page when the profile step can no longer be edited, but not while
 * submittingApplication is true, so the page isn't taken away in the middle of a submission.
 */
export const companionOnboardingProfilePage = defineOnboardingFormPage('技能资料', (props) => (
  <CompanionOnboardingSkillProfileView {...props} />
))

/** The first skill, and the application itself. */
function CompanionOnboardingSkillProfileView({ logic, route }: OnboardingPageProps) {
  const { skill, onboardingState } = logic
  const { config } = skill
  // The skill's name and the limits below come from config, so nothing is drawn without it, not
  // even the button.
  if (!config) return null
  const submit = async () => {
    // Leaves only when the submission reports success; otherwise the form stays open for another
    // try.
    if (await skill.submitSkillApplication()) returnToStepsPage(route)
  }
  // A rejected application gets 重新提交, any other 下一步, and both give way to 提交中... while it is being
  // sent. Whether the button can be pressed is a separate matter, decided by canSubmitApplication.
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
            // Only the id is written. The pill to mark comes back through selectedSkillLevel, and
            // the unit and the price below work the same way.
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
        <EditorTitle
          hint={`关于技能简单生动的介绍，更容易通过审核以及获得用户的青睐，请输入至少${config.skillIntroMinLength}个字`}
        >
          技能介绍
        </EditorTitle>
        <div class={`${pieces.card} ${css.introduction}`}>
          <XTextField
            controller={skill.skillIntroductionController}
            lines={5}
            label="技能介绍"
            isKept
            placeholder={`内容不少于${config.skillIntroMinLength}字`}
            maxLength={config.skillIntroMaxLength}
            counterKey="companion_onboarding_skill_intro_counter"
            dataKey="companion_onboarding_skill_intro_input"
          />
        </div>
        <EditorTitle hint={<span class={css.warning}>提示：严禁涉及色情，为规则者严重处罚</span>}>
          录音
        </EditorTitle>
        <VoiceRecordCard
          draft={skill.voice.draft}
          hint={`按住按钮开始录音，时长大于${config.voiceIntroMinSeconds}秒`}
          sign={soundWave}
          dataKey="companion_onboarding_voice_entry"
          onTap={() => void skill.voice.edit(route)}
        />
      </div>
    </OnboardingBody>
  )
}

interface ChoiceProps<Option> {
  readonly title: string
  readonly options: readonly Option[]
  /**
   * Lets options with different texts share one component: levels and units show their name,
   * prices their resolvedDisplayText.
   */
  readonly labelOf: (option: Option) => string
  /**
   * Compared by identity, so it must be the very object that is in options. An equal copy would
   * leave no pill marked, just as undefined does.
   */
  readonly selected: Option | undefined
  readonly onSelect: (option: Option) => void
}

/**
 * Asks of an option only a string id, which is the list key and so must be unique within options.
 * It keeps no selection of its own: a tap calls onSelect, and the mark moves only when the owner
 * passes another selected option.
 */
const Choice = <Option extends { readonly id: string }>(props: ChoiceProps<Option>) => (
  <>
    <EditorTitle>{props.title}</EditorTitle>
    <Radios class={css.pills} aria-label={props.title}>
      {props.options.map((option) => (
        <Radio
          key={option.id}
          class={css.pill}
          data-ink=""
          isSelected={option === props.selected}
          onClick={() => props.onSelect(option)}
        >
          {props.labelOf(option)}
        </Radio>
      ))}
    </Radios>
  </>
)

/**
 * Five upright strokes, 4 units apart and 4, 10, 16, 10 and 4 units high, each centred on y = 12.
 * It depends on no props, so one element made with the module is enough.
 */
const soundWave = <LineIcon path="M4 10v4M8 7v10M12 4v16M16 7v10M20 10v4" size={36} />
