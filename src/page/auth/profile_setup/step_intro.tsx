/*
 * Draws the heading of a setup step: an icon, then the title.
 */
import type { ComponentChild } from 'preact'
import css from './step_intro.module.css'

interface ProfileSetupStepIntroProps {
  readonly icon: ComponentChild
  readonly title: string
  readonly dataKey?: string
  /**
   * Without it the title gets the key `profile_setup_step_title`; the interest step passes its
   * own.
   */
  readonly titleKey?: string
}

/** What a step asks for. */
export const ProfileSetupStepIntro = (props: ProfileSetupStepIntroProps) => (
  <header class={css.intro} data-key={props.dataKey}>
    <span class={css.icon}>{props.icon}</span>
    <h1 data-key={props.titleKey ?? 'profile_setup_step_title'}>{props.title}</h1>
  </header>
)
