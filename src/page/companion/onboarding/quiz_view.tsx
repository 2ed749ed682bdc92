/*
 * Draws one question of an attempt with its options, hint, error text and progress, and a button
 * that submits the answer. The attempt owns the state: which question is current, what is chosen,
 * which hints are open and whether a check is running. Taps call its methods, and the view draws
 * what it then holds.
 */
import { CrossFade } from '../../../lib_base/widgets/basic/cross_fade'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import type { QuizAttempt } from '../../../logic/companion/onboarding/quiz_attempt'
import type { CompanionQuizQuestionResp } from '../../../model/companion/companion_quiz_resp'
import pieces from '../pieces/pieces.module.css'
import { CompanionOnboardingSelectCircle } from './onboarding_pieces'
import { OnboardingBody } from './onboarding_scaffold'
import css from './quiz_view.module.css'

interface QuizViewProps {
  readonly attempt: QuizAttempt
  readonly onCompleted: () => void
}

/** One question of the quiz, and how far one is. */
export function CompanionOnboardingQuizView({ attempt, onCompleted }: QuizViewProps) {
  const { currentQuestion: question, currentQuizIndex: index, quizQuestions } = attempt
  // The header, the button and the body all rely on a question, so without one nothing is drawn
  // here.
  if (!question) return null
  const submit = async () => {
    // Only a submission that resolves to true ends the quiz. After any other result the view
    // stays, and what it shows next follows from the attempt's own state.
    if (await attempt.submitCurrentQuizQuestion()) onCompleted()
  }
  return (
    <OnboardingBody
      dataKey="companion_onboarding_quiz_page"
      bottom={
        <XButton
          variant="primaryGradient"
          width="100%"
          text={index + 1 === quizQuestions.length ? '完成测试' : '下一题'}
          dataKey="companion_onboarding_quiz_submit_button"
          disabled={attempt.selectedQuizOptionIds.length === 0}
          loading={attempt.isChecking}
          onPressed={() => void submit()}
        />
      }
    >
      <QuizProgressHeader current={index + 1} total={quizQuestions.length} />
      <CrossFade of={question.id} class={attempt.direction === 'back' ? css.back : css.forward}>
        <QuestionBody attempt={attempt} question={question} index={index} />
      </CrossFade>
    </OnboardingBody>
  )
}

/**
 * Current counts from 1, so question 3 of 10 fills 30% of the track, and the last question fills
 * it whole.
 */
const QuizProgressHeader = ({ current, total }: { readonly current: number; readonly total: number }) => (
  <header class={css.progress}>
    <span class={css.track}>
      <i style={{ width: `${(current / total) * 100}%` }} />
    </span>
    <span>
      <b>{current}</b>/{total}
    </span>
  </header>
)

interface QuestionBodyProps {
  readonly attempt: QuizAttempt
  readonly question: CompanionQuizQuestionResp
  /**
   * Counts from 0, unlike the number in the progress header; titleAt gets it unchanged.
   */
  readonly index: number
}

function QuestionBody({ attempt, question, index }: QuestionBodyProps) {
  // An empty or missing hintText hides both the hint button and the hint. Otherwise the hint shows
  // while this question's id is in expandedQuizHintIds, so each question opens and closes its own.
  const { id, hintText, options } = question
  // Decides only the role that assistive technology is told. Whether a tap adds to the choice or
  // replaces it is up to toggleOption.
  const isMultiple = question.questionType === 'multiple'
  return (
    <div class={css.question} data-key={`companion_onboarding_quiz_content_${id}`}>
      <h2 data-key="companion_onboarding_quiz_question_title">{question.titleAt(index)}</h2>
      {options.map((option) => {
        // One value feeds both aria-checked and the circle, so the two can't disagree.
        const isSelected = attempt.selectedQuizOptionIds.includes(option.id)
        return (
          <button
            key={option.id}
            type="button"
            role={isMultiple ? 'checkbox' : 'radio'}
            aria-checked={isSelected}
            class={`${pieces.card} ${css.option}`}
            data-ink=""
            data-key={`companion_onboarding_quiz_option_${option.id}`}
            onClick={() => attempt.toggleOption(option)}
          >
            {option.content}
            <CompanionOnboardingSelectCircle selected={isSelected} />
          </button>
        )
      })}
      <div class={css.verdict}>
        <p role="alert">{attempt.quizErrorMessage}</p>
        {hintText && (
          <button
            type="button"
            data-key="companion_onboarding_quiz_hint_toggle"
            onClick={() => attempt.toggleQuizQuestionHint(id)}
          >
            <i>!</i>
            查看提示
          </button>
        )}
      </div>
      {hintText && attempt.expandedQuizHintIds.has(id) && <p class={css.hint}>提示：{hintText}</p>}
    </div>
  )
}
