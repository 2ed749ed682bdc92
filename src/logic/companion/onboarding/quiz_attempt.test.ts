import { expect, test } from 'vitest'
import { ApiResult } from '../../../lib_base/net/api_result'
import { toasts } from '../../../lib_base/testing/toasts'
import { fakeApplicant } from './fake_applicant'

const path = '/api/v1/companions/onboarding/questions'
const question = (id: string, questionType: string) => ({
  id,
  questionType,
  options: ['a', 'b', 'c'].map((option) => ({ id: option })),
})

/** Three questions; "a" is always right. */
async function begin() {
  const applicant = fakeApplicant()
  const { logic, http } = applicant
  const sent: object[] = []
  const check = (next: string) => `POST ${path}/${next}/check`
  const questions = [question('q1', 'SINGLE'), question('q2', 'MULTIPLE'), question('q3', 'SINGLE')]
  http.on(`GET ${path}`, () => ({ quizFlowToken: 'for q1', questions }))
  for (const [at, { id }] of questions.entries())
    http.on(check(id), ({ body }) => {
      sent.push(body)
      const quizCompleted = at === 2
      if (!(body.selectedOptionIds as readonly string[]).includes('a')) return { correct: false }
      return { correct: true, quizCompleted, nextFlowToken: quizCompleted ? '' : `for q${at + 2}` }
    })
  expect(await logic.quiz.beginQuiz()).toBe(true)
  const attempt = logic.quiz.attempt!
  const choose = (...ids: string[]) => {
    for (const id of ids)
      attempt.toggleOption(attempt.currentQuestion!.options.find((each) => each.id === id)!)
  }
  return { ...applicant, attempt, choose, sent, check }
}

test('right answers lead through the quiz, and back finds them again', async () => {
  const { attempt, choose, sent, logic, http } = await begin()
  expect(await attempt.submitCurrentQuizQuestion()).toBe(false)
  expect(toasts).toContain('请选择答案')
  choose('a', 'b')
  await attempt.submitCurrentQuizQuestion()
  expect([attempt.currentQuizIndex, attempt.quizErrorMessage]).toEqual([0, '选择错误，请重选'])
  choose('a')
  expect(attempt.quizErrorMessage).toBe('')
  await attempt.submitCurrentQuizQuestion()
  choose('c', 'b', 'a', 'b')
  await attempt.submitCurrentQuizQuestion()
  expect(sent.at(-1)).toEqual({ flowToken: 'for q2', selectedOptionIds: ['c', 'a'] })

  expect(attempt.goToPreviousQuizQuestion()).toBe(true)
  expect([attempt.currentQuestion?.id, attempt.selectedQuizOptionIds]).toEqual(['q2', ['c', 'a']])
  await attempt.submitCurrentQuizQuestion()
  expect(sent.at(-1)).toEqual({ flowToken: 'for q2', selectedOptionIds: ['c', 'a'] })
  choose('a')
  // What follows from the pass can't be read now: it is a pass all the same.
  http.on('GET /api/v1/companions/onboarding/state', () => new ApiResult(500, null, '忙'))
  expect(await attempt.submitCurrentQuizQuestion()).toBe(true)
  expect([logic.isStale, toasts.length]).toEqual([true, 1])
})

test('two taps check one answer, and no question is skipped', async () => {
  const { attempt, choose } = await begin()
  choose('a')
  const checks = [attempt.submitCurrentQuizQuestion(), attempt.submitCurrentQuizQuestion()]
  choose('b')
  await Promise.all(checks)
  expect(attempt.currentQuizIndex).toBe(1)
  attempt.goToPreviousQuizQuestion()
  expect(attempt.selectedQuizOptionIds).toEqual(['a'])
})

test('an answer that comes after one went back, or left, moves nothing', async () => {
  const { attempt, choose, http, check, logic } = await begin()
  choose('a')
  await attempt.submitCurrentQuizQuestion()
  const arrive = http.late(check('q2'), () => ({ correct: true, nextFlowToken: 'for q3' }))
  choose('a')
  const late = attempt.submitCurrentQuizQuestion()
  attempt.goToPreviousQuizQuestion()
  arrive()
  expect([await late, attempt.currentQuizIndex, attempt.isChecking]).toEqual([false, 0, false])

  const complete = http.late(check('q1'), () => ({ correct: true, quizCompleted: true }))
  http.on('GET /api/v1/companions/onboarding/state', () => ({ introQuizPassed: true }))
  const last = attempt.submitCurrentQuizQuestion()
  attempt.close()
  await logic.quiz.beginQuiz()
  complete()
  expect(await last).toBe(false)
  expect([logic.quiz.attempt?.currentQuizIndex, logic.onboardingState?.introQuizPassed]).toEqual([0, true])
})

test('without questions or their token there is no quiz', async () => {
  const { logic, http } = fakeApplicant()
  http.on(`GET ${path}`, () => new ApiResult(500, null, '题库维护中'))
  expect(await logic.quiz.beginQuiz()).toBe(false)
  http.on(`GET ${path}`, () => ({ questions: [question('q1', 'SINGLE')] }))
  const both = await Promise.all([logic.quiz.beginQuiz(), logic.quiz.beginQuiz()])
  expect([both, logic.quiz.attempt, logic.quiz.isPreparingQuiz]).toEqual([[false, false], undefined, false])
  expect(toasts).toEqual([
    '加载题目失败，请稍后重试：题库维护中',
    '加载题目失败，请稍后重试：答题流 token 缺失',
  ])
})
