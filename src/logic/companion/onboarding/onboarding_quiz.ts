import { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import { UserAction } from '../../../lib_base/controller/user_action'
import { logger } from '../../../lib_base/log/x_log'
import { nextMicros } from '../../../platform/clock/clock'
import { tellingAction } from './action_failure'
import type { OnboardingContext } from './onboarding_context'
import { QuizAttempt } from './quiz_attempt'

/** The quiz about the platform's rules. Who leaves it begins again with a new attempt. */
export class OnboardingQuiz extends Lifetime {
  @reactive accessor attempt: QuizAttempt | undefined
  readonly #preparing = new UserAction(this, { fallback: '加载题目失败', ...tellingAction })

  constructor(private readonly onboarding: OnboardingContext) {
    super()
  }

  get isPreparingQuiz(): boolean {
    return this.#preparing.isRunning
  }

  /** False when there is nothing to answer. */
  beginQuiz = async (): Promise<boolean> => {
    if (this.isPreparingQuiz) {
      logger.info('陪玩入驻答题开始已忽略: 当前正在准备题目')
      return false
    }
    const traceId = `companion_quiz_begin_${nextMicros()}`
    logger.info(`陪玩入驻答题开始: traceId=${traceId}`)
    if (!this.attempt?.isAlive) this.attempt = undefined
    const log = `陪玩入驻答题准备失败: traceId=${traceId}`
    const isReady = await this.#preparing.runWith({ log }, async () => {
      const { quizFlowToken, questions } = await this.onboarding.service.fetchQuestions()
      if (!this.isAlive) return false
      if (quizFlowToken === '') throw new Error('答题流 token 缺失')
      this.disown(this.attempt)
      this.attempt = this.own(new QuizAttempt(this.onboarding, questions, quizFlowToken))
      logger.info(`陪玩入驻答题准备成功: traceId=${traceId} questionCount=${questions.length}`)
      return true
    })
    return isReady ?? false
  }
}
