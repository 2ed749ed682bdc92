/*
 * Runs the entry quiz without storing how far an applicant has got. The questions go out with the
 * token for the first one, each right answer before the last returns the token for the next, and
 * the last right answer stores a pass. Tokens are keyed hashes of position and user, so they are
 * computed anew at each request and compared. The key and the passes live in the sandbox's world.
 */
import { createHmac, randomBytes } from 'node:crypto'
import { readText, readTextList } from '../../src/lib_base/util/record_reader'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import type { Value } from '../core/world'
import { quizQuestions } from './quiz_questions'

interface Pass {
  /** Epoch milliseconds. */
  readonly passedAt: number
}

const idOf = (at: number) => `quiz-${at + 1}`

/** Applicants answer one question after the other: a right answer gives the token that opens the next one. */
export class IntroQuiz {
  readonly #passes: Table<Pass>
  readonly #now: () => number
  readonly #key: Value<string>

  constructor(sandbox: Sandbox) {
    this.#passes = sandbox.world.table('quiz_passes')
    this.#key = sandbox.world.value('quiz_key', () => randomBytes(32).toString('hex'))
    this.#now = sandbox.now
  }

  hasPassed(userId: string): boolean {
    return this.#passes.has(userId)
  }

  pass(userId: string): void {
    // A second pass changes nothing, so the time of the first one stays.
    if (!this.hasPassed(userId)) this.#passes.set(userId, { passedAt: this.#now() })
  }

  /** The questions without their right answers, which stay in the back end. */
  show(userId: string): object {
    return {
      quizFlowToken: this.#tokenFor(userId, 0),
      quizConfigVersion: 1,
      questions: quizQuestions.map(({ title, type, hint, options }, at) => ({
        id: idOf(at),
        title,
        questionType: type,
        hintText: hint,
        sort: at + 1,
        required: true,
        options: options.map((content, place) => ({ id: `${idOf(at)}-${place}`, content, sort: place + 1 })),
      })),
    }
  }

  /** An old token stays good, for who goes back to its question. */
  check(userId: string, id: string, body: Readonly<Record<string, unknown>>): object {
    // An unknown id gives -1, and the entry at -1 is undefined, which leads to the 404.
    const at = quizQuestions.findIndex((_, each) => idOf(each) === id)
    const question = quizQuestions[at]
    if (!question) throw new ApiError(404, '题目不存在')
    if (readText(body.flowToken) !== this.#tokenFor(userId, at))
      throw new ApiError(409, '答题状态已失效，请重新开始测试')
    const right = question.right.map((place) => `${id}-${place}`)
    const chosen = new Set(readTextList(body.selectedOptionIds))
    // Both sets must be equal. If quiz-1-0 and quiz-1-2 were right, quiz-1-0 alone would fail on
    // the size, and quiz-1-0 with quiz-1-1 on the second test. Repeated ids in the request
    // collapse in the set.
    if (chosen.size !== right.length || !right.every((option) => chosen.has(option)))
      return { correct: false, message: '回答不正确，再想一想吧' }
    const quizCompleted = at === quizQuestions.length - 1
    if (quizCompleted) this.pass(userId)
    return {
      correct: true,
      quizCompleted,
      nextFlowToken: quizCompleted ? '' : this.#tokenFor(userId, at + 1),
    }
  }

  #tokenFor(userId: string, at: number): string {
    // The hash covers user and position, so a token fits neither another user nor another
    // question.
    return createHmac('sha256', this.#key.value).update(`${at} ${userId}`).digest('hex')
  }
}
