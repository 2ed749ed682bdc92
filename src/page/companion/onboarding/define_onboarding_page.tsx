import type { ComponentChild } from 'preact'
import { backToPage } from '../../../lib_base/routers/open_page'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { CompanionOnboardingLogic } from '../../../logic/companion/onboarding/companion_onboarding_logic'

export interface OnboardingPageProps {
  readonly logic: CompanionOnboardingLogic
  readonly route: Route
}

/** One of the pages that share the application to become a companion. */
export const defineOnboardingPage = (view: (props: OnboardingPageProps) => ComponentChild) =>
  definePage({
    create: () => new CompanionOnboardingLogic(),
    share: () => ({ as: CompanionOnboardingLogic }),
    view,
  })

/** Leaves a step that is done, wherever it was opened from. */
export const returnToStepsPage = (route: Route): void => backToPage('/companion/onboarding', undefined, route)
