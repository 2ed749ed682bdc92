/*
 * Shows the four steps of the application and what can be done in each. The loaded onboarding
 * state decides which steps count as done, which have a button and what the review step says. It
 * is loaded when the page is mounted, and again when the page is on top with stale data, so
 * changes made on other pages show up on return. The actions only lead to other pages, where the
 * work of each step is done.
 */
import { useEffect } from 'preact/hooks'
import { openPage } from '../../../lib_base/routers/open_page'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import type { CompanionOnboardingStateResp } from '../../../model/companion/companion_onboarding_state_resp'
import { defineOnboardingPage, type OnboardingPageProps } from './define_onboarding_page'
import { CompanionOnboardingGuideStepCard } from './guide_step_card'
import { CompanionOnboardingRouteScaffold, OnboardingBody } from './onboarding_scaffold'
import css from './steps_page.module.css'

export const companionOnboardingPage = defineOnboardingPage(({ logic, route }: OnboardingPageProps) => {
  // Beneath another page, stale data waits until this page is on top again. The flag is the
  // effect's dependency, so a load starts when it turns true and not at each render.
  const mustLoadAgain = route.isOnTop && logic.isStale
  // An effect may return only a cleanup function or nothing, so void drops the promise.
  useEffect(() => void logic.loadInitial(), [])
  useEffect(() => {
    if (mustLoadAgain) void logic.loadInitial()
  }, [mustLoadAgain])
  return (
    <CompanionOnboardingRouteScaffold title="成为陪玩师">
      {getPageStateView(
        logic,
        () =>
          logic.onboardingState && <StepsView logic={logic} route={route} state={logic.onboardingState} />,
        { errorActionLabel: '重新加载', errorOnPressed: () => void logic.loadInitial() },
      )}
    </CompanionOnboardingRouteScaffold>
  )
})

interface StepsViewProps extends OnboardingPageProps {
  readonly state: CompanionOnboardingStateResp
}

/**
 * Serves step three, and step four as long as the review has nothing to tell.
 */
const showYourself = '展现最有特色的你，丰富有趣的内容可以更好的吸引用户，并获得曝光~'

/** The four steps, and where the applicant stands. */
const StepsView = ({ logic, route, state }: StepsViewProps) => (
  <OnboardingBody dataKey="companion_onboarding_steps_page">
    <header class={css.hero}>
      <LoadImage url="assets/companion/onboarding/intro_cat.webp" width={84} height={84} />
      <p>完成四步认证与资料填写，就可成为陪玩师</p>
    </header>
    <div class={css.steps}>
      <CompanionOnboardingGuideStepCard
        step={1}
        title="入门测试"
        description="让你快速了解平台，要认真阅读并完成测试，才能继续下一步哦~"
        name="quiz"
        action={{
          label: state.hasCompletedQuizStep ? '已完成' : '开始测试',
          enabled: !state.hasCompletedQuizStep,
          isBusy: logic.quiz.isPreparingQuiz,
          // Beginning the quiz here means that its page finds a live attempt and need not begin
          // one. When that fails, the applicant stays on the steps.
          run: async () => {
            // A call may have covered the page meanwhile.
            if ((await logic.quiz.beginQuiz()) && route.isOnTop) void openPage('/companion/onboarding/quiz')
          },
        }}
      />
      <CompanionOnboardingGuideStepCard
        step={2}
        title="实名认证"
        description="完成基础实名认证和金融级实人认证后，才能继续填写技能资料哦~"
        name="real_person_auth"
        action={
          state.canOpenRealPersonStep && {
            label: state.hasCompletedRealPersonStep ? '已完成' : '立即认证',
            enabled: !state.hasCompletedRealPersonStep,
            isBusy: logic.verification.isStartingRealPersonAuth,
            // Nothing is prepared here, unlike for the quiz, as that page loads its own status.
            run: () => void openPage('/companion/onboarding/real-person-auth'),
          }
        }
      />
      <CompanionOnboardingGuideStepCard
        step={3}
        title="技能资料"
        description={showYourself}
        name="profile"
        action={profileActionOf(state)}
      />
      <CompanionOnboardingGuideStepCard step={4} title="资料审核" description={reviewTextOf(state)} />
    </div>
  </OnboardingBody>
)

function profileActionOf(state: CompanionOnboardingStateResp) {
  const { hasCompletedProfileStep, shouldHighlightRejected, canEditProfileStep } = state
  // A step that is neither completed, rejected nor editable gets no action at all, instead of a
  // disabled one. Otherwise 已完成 comes before the other labels: a rejected step that isn't
  // completed but can be edited gives an enabled 重新填写, and a completed one that can't be edited a
  // disabled 已完成.
  if (!hasCompletedProfileStep && !shouldHighlightRejected && !canEditProfileStep) return undefined
  const openLabel = shouldHighlightRejected ? '重新填写' : '立即填写'
  return {
    label: hasCompletedProfileStep ? '已完成' : openLabel,
    enabled: canEditProfileStep,
    run: () => void openPage('/companion/onboarding/profile/basic'),
  }
}

function reviewTextOf(state: CompanionOnboardingStateResp): string {
  const { reviewSlaText, auditRemark } = state
  // The first match wins, so approval outranks a pending review, and that outranks a rejection,
  // should several flags be set.
  if (state.isApproved) return '审核已通过，已经开通陪玩师资格'
  if (state.isPendingAudit)
    return reviewSlaText ? `审核中，请等待，预计 ${reviewSlaText} 完成` : '审核中，请等待'
  // The remark is optional; without one, the text asks for changes and another submission.
  if (state.shouldHighlightRejected)
    return auditRemark ? `审核未通过：${auditRemark}` : '审核未通过，请修改资料后重新提交'
  return showYourself
}
