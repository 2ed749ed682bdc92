import { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import { logger } from '../../../lib_base/log/x_log'
import { Attempts } from '../../../lib_base/util/attempts'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type {
  CompanionQuizCheckResp,
  CompanionQuizOptionResp,
  CompanionQuizQuestionResp,
} from '../../../model/companion/companion_quiz_resp'
import { nextMicros } from '../../../platform/clock/clock'
import { toastActionFailure } from './action_failure'
import type { OnboardingContext } from './onboarding_context'

/** A question that was answered, for who goes back to it. */
interface QuizStep {
  readonly index: number
  readonly flowToken: string
  readonly selectedOptionIds: readonly string[]
}

/** One way through the quiz. It ends with its page; what is answered after that changes nothing here. */
export class QuizAttempt extends Lifetime {
  @reactive accessor currentQuizIndex = 0
  /** In the order in which they were chosen. */
  @reactive accessor selectedQuizOptionIds: readonly string[] = []
  /** What the back end says to a wrong answer. */
  @reactive accessor quizErrorMessage = ''
  @reactive accessor isChecking = false
  @reactive accessor expandedQuizHintIds: ReadonlySet<string> = new Set()
  /** Which way the user has moved last. */
  @reactive accessor direction: 'forward' | 'back' = 'forward'
  readonly #checks = new Attempts(this)
  #steps: readonly QuizStep[] = []

  constructor(
    private readonly onboarding: OnboardingContext,
    readonly quizQuestions: readonly CompanionQuizQuestionResp[],
    /** The back end checks an answer only with the token of its question. */
    private flowToken: string,
  ) {
    super()
  }

  get currentQuestion(): CompanionQuizQuestionResp | undefined {
    return this.quizQuestions[this.currentQuizIndex]
  }

  /** The answer that is being checked stays as it is. */
  toggleOption({ id }: CompanionQuizOptionResp): void {
    if (this.isChecking) return
    const chosen = this.selectedQuizOptionIds
    this.quizErrorMessage = ''
    if (this.currentQuestion?.questionType !== 'multiple') this.selectedQuizOptionIds = [id]
    else
      this.selectedQuizOptionIds = chosen.includes(id)
        ? chosen.filter((each) => each !== id)
        : [...chosen, id]
  }

  toggleQuizQuestionHint(questionId: string): void {
    const shown = new Set(this.expandedQuizHintIds)
    if (!shown.delete(questionId)) shown.add(questionId)
    this.expandedQuizHintIds = shown
  }

  /** Checks one answer at a time. True when it completes the quiz. */
  async submitCurrentQuizQuestion(): Promise<boolean> {
    const { currentQuestion: question, selectedQuizOptionIds, flowToken } = this
    if (!question || this.isChecking) {
      logger.warning(`陪玩入驻提交答题已拦截: ${question ? '正在校验' : '当前题目为空'}`)
      return false
    }
    if (selectedQuizOptionIds.length === 0) {
      logger.warning(`陪玩入驻提交答题已拦截: 未选择答案 questionId=${question.id}`)
      AppToast.show(question.questionType === 'multiple' ? '请至少选择一个答案' : '请选择答案')
      return false
    }
    const about = `traceId=companion_quiz_submit_${nextMicros()} questionId=${question.id}`
    logger.info(`陪玩入驻提交答题开始: ${about} selectedCount=${selectedQuizOptionIds.length}`)
    const check = this.#checks.begin()
    this.isChecking = true
    try {
      const answer = await this.onboarding.service.checkQuestion(
        question.id,
        flowToken,
        selectedQuizOptionIds,
      )
      const isCompleted = answer.correct && answer.quizCompleted
      // The quiz is passed, also when its page has gone meanwhile.
      if (isCompleted) await this.onboarding.reloadOnboardingStateAndContextSilently()
      if (!check.isCurrent) return false
      if (isCompleted) logger.info(`陪玩入驻提交答题完成全部题目: ${about}`)
      else this.#apply(answer, about)
      return isCompleted
    } catch (error) {
      logger.error(`陪玩入驻提交答题失败: ${about}`, { error })
      if (check.isCurrent) toastActionFailure(error, '提交答案失败')
      return false
    } finally {
      if (check.isCurrent) this.isChecking = false
    }
  }

  #apply({ correct, message, nextFlowToken }: CompanionQuizCheckResp, about: string): void {
    if (!correct) {
      this.quizErrorMessage = message || '选择错误，请重选'
      logger.info(`陪玩入驻提交答题未通过: ${about} message=${message}`)
      return
    }
    if (nextFlowToken === '') throw new Error('下一题答题状态缺失')
    const { currentQuizIndex: index, flowToken, selectedQuizOptionIds } = this
    this.#steps = [...this.#steps, { index, flowToken, selectedOptionIds: selectedQuizOptionIds }]
    this.#moveTo({ index: index + 1, flowToken: nextFlowToken, selectedOptionIds: [] }, 'forward')
    logger.info(`陪玩入驻提交答题成功进入下一题: ${about} nextIndex=${index + 1}`)
  }

  /** False on the first question. The answer that is being checked counts no more. */
  goToPreviousQuizQuestion(): boolean {
    const step = this.#steps.at(-1)
    if (!step) return false
    this.#checks.cancel()
    this.isChecking = false
    this.#steps = this.#steps.slice(0, -1)
    this.#moveTo(step, 'back')
    return true
  }

  #moveTo({ index, flowToken, selectedOptionIds }: QuizStep, direction: 'forward' | 'back'): void {
    this.direction = direction
    this.currentQuizIndex = index
    this.flowToken = flowToken
    this.selectedQuizOptionIds = selectedOptionIds
    this.quizErrorMessage = ''
  }
}
