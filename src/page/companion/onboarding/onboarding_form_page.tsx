import type { ComponentChild } from 'preact'
import { useEffect } from 'preact/hooks'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { defineOnboardingPage, type OnboardingPageProps, returnToStepsPage } from './define_onboarding_page'
import css from './onboarding_form_page.module.css'
import { CompanionOnboardingRouteScaffold } from './onboarding_scaffold'

/**
 * A page with one of the applicant's forms. The steps page has loaded what it begins with, unless a link led here. It
 * leaves when there is nothing to fill in: the application is under review, or another step comes first.
 */
export const defineOnboardingFormPage = (
  title: string,
  view: (props: OnboardingPageProps) => ComponentChild,
) =>
  defineOnboardingPage((props) => {
    const { logic, route } = props
    const { onboardingState, profile, skill } = logic
    const isSending = profile.savingPersonalProfile || skill.submittingApplication
    const isOver = route.isOnTop && !isSending && onboardingState?.canEditProfileStep === false
    useEffect(() => {
      if (!logic.onboardingState) void logic.loadInitial()
    }, [])
    useEffect(() => {
      if (isOver) returnToStepsPage(route)
    }, [isOver])
    return (
      <CompanionOnboardingRouteScaffold title={title}>
        {getPageStateView(logic, () => view(props), {
          errorActionLabel: '重新加载',
          errorOnPressed: () => void logic.loadInitial(),
        })}
      </CompanionOnboardingRouteScaffold>
    )
  })

interface GuideHeaderProps {
  readonly picture: string
  readonly size: number
  readonly title: string
  readonly subtitle?: string
}

export const GuideHeader = ({ picture, size, title, subtitle }: GuideHeaderProps) => (
  <header class={css.guide}>
    <LoadImage url={`assets/companion/onboarding/${picture}.webp`} width={size} height={size} />
    <div>
      <h2>{title}</h2>
      {subtitle && <p>{subtitle}</p>}
    </div>
  </header>
)

/** What the reviewer had against the application; nothing when there was none. */
export const RejectReasonCard = ({ logic }: Pick<OnboardingPageProps, 'logic'>) => {
  const remark = logic.onboardingState?.auditRemark
  return remark ? <p class={css.reason}>驳回原因：{remark}</p> : null
}
