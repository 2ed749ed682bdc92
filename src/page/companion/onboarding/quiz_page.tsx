/*
 * Runs the quiz as one page: it makes sure of an attempt, shows its questions and returns to the
 * steps once it is completed. The attempt belongs to logic.quiz, and one that is still alive is
 * used further instead of beginning another.
 */
import { useEffect } from 'preact/hooks'
import { StateBusyWidget, StateErrorWidget } from '../../../lib_base/widgets/state/view_state_widget'
import { defineOnboardingPage, type OnboardingPageProps, returnToStepsPage } from './define_onboarding_page'
import { CompanionOnboardingRouteScaffold } from './onboarding_scaffold'
import { CompanionOnboardingQuizView } from './quiz_view'

export const companionOnboardingQuizPage = defineOnboardingPage((props) => (
  <CompanionOnboardingRouteScaffold title="入门测试">
    <QuizBody {...props} />
  </CompanionOnboardingRouteScaffold>
))

/** Back leads through the questions, and from the first one out of the quiz. */
function QuizBody({ logic: { quiz }, route }: OnboardingPageProps) {
  useEffect(() => {
    if (!quiz.attempt?.isAlive) void quiz.beginQuiz()
    // Looks the attempt up when it runs, so one begun later by a retry is closed too.
    route.own(() => quiz.attempt?.close())
    return route.interceptBack(() => {
      // On the first question, or without an attempt, there is no step back and the quiz is left.
      if (!quiz.attempt?.goToPreviousQuizQuestion()) returnToStepsPage(route)
      return true
    })
  }, [])
  if (quiz.attempt)
    return <CompanionOnboardingQuizView attempt={quiz.attempt} onCompleted={() => returnToStepsPage(route)} />
  return quiz.isPreparingQuiz ? (
    <StateBusyWidget />
  ) : (
    <StateErrorWidget message="题目加载失败" onPressed={() => void quiz.beginQuiz()} />
  )
}
