export {}

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/companion/recent-orders': () => void
    '/companion/score': () => void
    '/companion/invite-note': () => void
    '/companion/onboarding': () => void
    '/companion/onboarding/intro': () => void
    '/companion/onboarding/quiz': () => void
    '/companion/onboarding/real-person-auth': () => void
    '/companion/onboarding/profile/basic': () => void
    '/companion/onboarding/profile': () => void
    '/companion/onboarding/pending': () => void
    '/companion/onboarding/approved': () => void
    '/companion/skill-management': () => void
    '/companion/skill-management/add-skill': () => void
    /** Those that nobody can open yet get their arguments with their pages. */
    '/companion/skill-management/detail': (args: never) => void
    '/companion/skill-management/detail/intro-level': (args: never) => void
    '/companion/skill-management/detail/service-setting': (args: never) => void
    '/companion/skill-management/detail/promotion': () => void
  }
}
