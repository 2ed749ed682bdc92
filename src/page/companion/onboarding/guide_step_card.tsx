import pieces from '../pieces/pieces.module.css'
import css from './guide_step_card.module.css'
import { CompanionOnboardingStepActionPill } from './onboarding_pieces'

interface StepAction {
  readonly label: string
  readonly enabled: boolean
  readonly isBusy?: boolean
  readonly run: () => void
}

interface GuideStepCardProps {
  readonly step: number
  readonly title: string
  readonly description: string
  /** The step's name in the keys of its card and its button. */
  readonly name?: string
  /** What the step offers now, if anything. */
  readonly action?: StepAction | false
}

/** One step on the way to become a companion. Its button takes a tap anywhere on the card. */
export const CompanionOnboardingGuideStepCard = ({
  step,
  title,
  description,
  name,
  action,
}: GuideStepCardProps) => (
  <section class={`${pieces.card} ${css.card}`} data-key={name && `companion_onboarding_steps_${name}_entry`}>
    <h2>
      <i>{step}</i>
      {title}
    </h2>
    <p>{description}</p>
    {action && (
      <CompanionOnboardingStepActionPill
        label={action.label}
        dataKey={`companion_onboarding_${name}_start_button`}
        enabled={action.enabled && !action.isBusy}
        onTap={action.run}
      />
    )}
  </section>
)
