/*
 * Maps the paths of the way to become a companion to the pages behind them. An entry's `load`
 * imports its page's module only when it runs and resolves to the page object, so listing the
 * routes loads no page code. The entries are written without a duration, and the exported list
 * copies each one with the shared value added.
 */
import type { NamedPageEntry } from '../../lib_base/routers/open_page'

/**
 * Both paths at the end of the list use this one loader, so they open the same page.
 */
const redirect = async () => (await import('./onboarding/redirect_page')).companionOnboardingRedirectPage

const steps: readonly NamedPageEntry[] = [
  {
    name: '/companion/onboarding',
    load: async () => (await import('./onboarding/steps_page')).companionOnboardingPage,
  },
  {
    name: '/companion/onboarding/intro',
    load: async () => (await import('./onboarding/intro_page')).companionOnboardingIntroPage,
  },
  {
    name: '/companion/onboarding/quiz',
    load: async () => (await import('./onboarding/quiz_page')).companionOnboardingQuizPage,
  },
  {
    name: '/companion/onboarding/real-person-auth',
    load: async () => (await import('./onboarding/verification_page')).companionOnboardingRealPersonAuthPage,
  },
  {
    name: '/companion/onboarding/profile/basic',
    load: async () =>
      (await import('./onboarding/personal_profile_page')).companionOnboardingPersonalProfilePage,
  },
  {
    name: '/companion/onboarding/profile',
    // The shorter path is the skill profile; the personal profile is the one under `/basic`.
    load: async () => (await import('./onboarding/skill_profile_page')).companionOnboardingProfilePage,
  },
  { name: '/companion/onboarding/pending', load: redirect },
  { name: '/companion/onboarding/approved', load: redirect },
]

/** The way to become a companion. Its steps follow one another a little faster than other pages. */
export const routes = steps.map((step) => ({ ...step, durationMs: 240 }))
