/*
 * Gives the onboarding pages their frame: an app bar with a title and a back action, and a body
 * beneath it. Within that body, a second component can split the space into scrolling content and
 * a footer.
 */
import type { ComponentChild } from 'preact'
import { appNavigator } from '../../../lib_base/routers/navigator'
import { openOnlyPage } from '../../../lib_base/routers/open_page'
import { useRoute } from '../../../lib_base/routers/route_context'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import pieces from '../pieces/pieces.module.css'
import css from './onboarding_scaffold.module.css'

interface ScaffoldProps {
  readonly title: string
  readonly children: ComponentChild
}

/** The bar of an onboarding page, and its body. Back from the only page leads home. */
export function CompanionOnboardingRouteScaffold({ title, children }: ScaffoldProps) {
  const route = useRoute()
  const goBack = () => {
    // With no page beneath, back would have nowhere to lead, so home is opened instead. A route
    // that intercepts back keeps that right even as the only page, as the quiz needs to step
    // through its questions.
    if (route && appNavigator.isOnlyPage(route) && !route.interceptsBack) void openOnlyPage('/home')
    else route?.back()
  }
  return (
    <main class={pieces.page}>
      <CommonAppBar title={title} onBack={goBack} />
      <div class={pieces.body}>{children}</div>
    </main>
  )
}

interface OnboardingBodyProps {
  readonly dataKey: string
  readonly children: ComponentChild
  /** Stays in sight below what scrolls. */
  readonly bottom?: ComponentChild
}

export const OnboardingBody = ({ dataKey, children, bottom }: OnboardingBodyProps) => (
  <div class={css.column} data-key={dataKey}>
    <div class={css.scroll}>{children}</div>
    {bottom && <footer class={css.bottom}>{bottom}</footer>}
  </div>
)
