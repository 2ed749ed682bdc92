import { useEffect } from 'preact/hooks'
import { openPageInstead } from '../../../lib_base/routers/open_page'
import { definePage } from '../../../lib_base/routers/page_entry'

/** Where notices of a review lead: the steps page shows its result. */
export const companionOnboardingRedirectPage = definePage({
  view: ({ route }) => {
    const { isOnTop } = route
    useEffect(() => {
      if (isOnTop) void openPageInstead('/companion/onboarding', undefined, route)
    }, [isOnTop])
    return null
  },
})
