/*
 * Draws small parts that the onboarding pages share: a card around its children, a round mark for
 * a choice, and a pill button. None of them holds state; what they show, and what a tap does,
 * comes in through the props.
 */
import type { ComponentChild } from 'preact'
import pieces from '../pieces/pieces.module.css'
import css from './onboarding_pieces.module.css'

/** The surface that everything of the onboarding stands on. */
export const CompanionOnboardingInfoCard = ({ children }: { readonly children: ComponentChild }) => (
  <section class={`${pieces.card} ${css.card}`}>{children}</section>
)

/** Whether something is chosen. */
export const CompanionOnboardingSelectCircle = ({ selected }: { readonly selected: boolean }) => (
  <svg class={css.circle} data-selected={selected || undefined} viewBox="0 0 20 20" aria-hidden="true">
    <circle cx="10" cy="10" r="9" />
    {selected && <path d="m6 10.3 2.8 2.8L14.2 7.4" />}
  </svg>
)

interface ActionPillProps {
  readonly label: string
  readonly dataKey: string
  /**
   * False disables the button itself, so onTap does not run on a click.
   */
  readonly enabled: boolean
  readonly onTap: () => void
}

export const CompanionOnboardingStepActionPill = ({ label, dataKey, enabled, onTap }: ActionPillProps) => (
  <button type="button" class={css.pill} data-ink="" data-key={dataKey} disabled={!enabled} onClick={onTap}>
    {label}
  </button>
)
