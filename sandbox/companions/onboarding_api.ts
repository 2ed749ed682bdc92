/*
 * Registers the routes that lead a user towards being a companion: the state, the quiz with its
 * answer check, and the application, with IntroQuiz and Applications doing the work.
 */
import type { Sandbox } from '../core/sandbox'
import { Applications } from './applications'
import { IntroQuiz } from './intro_quiz'

/** The way to become a companion. */
export function addOnboardingApi(sandbox: Sandbox): void {
  const { api } = sandbox
  const applications = sandbox.service(Applications)
  const quiz = sandbox.service(IntroQuiz)
  const onboarding = '/api/v1/companions/onboarding'

  api.user('GET', `${onboarding}/state`, ({ userId }) => applications.showState(userId))
  api.user('GET', `${onboarding}/questions`, ({ userId }) => quiz.show(userId))
  api.user('POST', `${onboarding}/questions/:id/check`, ({ userId, params: { id = '' }, body }) =>
    quiz.check(userId, id, body),
  )
  api.user('GET', '/api/v1/companions/application', ({ userId }) => applications.show(userId))
  api.user('POST', '/api/v1/companions/application', ({ userId, body }) => {
    // Comes before show, so the reply is read after the submit; if this throws, the caller gets
    // the error instead.
    applications.submit(userId, body)
    return applications.show(userId)
  })
}
