import { test } from 'vitest'
import { quizQuestions } from '../sandbox/companions/quiz_questions'
import { at, onTop } from './support/find'
import { openPage } from './support/inside'
import { readToast } from './support/toasts'
import { useTown } from './support/town'

const town = useTown()

test('somebody agrees to the rules, passes the quiz, and finds the next step open', async () => {
  const ann = await town.newcomer()
  const next = at('companion_onboarding_quiz_submit_button')
  const answer = async (question: number, places: readonly number[]) => {
    for (const place of places)
      await ann.tap(at(`companion_onboarding_quiz_option_quiz-${question + 1}-${place}`))
    await ann.tap(next)
  }
  await ann.tap(at('bottom_tab_我的'))
  await ann.getByRole('button', { name: '成为陪玩师', exact: true }).tap()
  await ann.tap(at('companion_onboarding_intro_primary_button'))
  await readToast(ann, '请先阅读并同意《陪玩师行为守则》')
  await ann.tap(at('companion_onboarding_intro_agreement'))
  await ann.tap(at('companion_onboarding_intro_primary_button'))
  await ann.waitForSelector(onTop('/companion/onboarding'))

  // The quiz covers nothing that came while it was being loaded.
  await ann.route('**/onboarding/questions', async (request) => {
    await openPage(ann, '/settings')
    await request.continue()
  })
  const loaded = ann.waitForResponse('**/onboarding/questions')
  await ann.tap(at('companion_onboarding_steps_quiz_entry'))
  await loaded
  // When the button is enabled, the app has looked at what lies on top.
  await ann.waitForSelector(`${at('companion_onboarding_quiz_start_button')}:enabled`, { state: 'attached' })
  await ann.goBack()
  await ann.waitForSelector(onTop('/companion/onboarding'))
  await ann.unrouteAll()

  await ann.tap(at('companion_onboarding_steps_quiz_entry'))
  await answer(0, [0])
  await ann.getByText('回答不正确').waitFor()
  await answer(0, quizQuestions[0]?.right ?? [])
  await ann.getByText('2：').waitFor()
  await ann.goBack()
  await ann.getByText('1：').waitFor()
  await ann.tap(next)
  for (const [question, { right }] of quizQuestions.entries()) {
    if (question === 0) continue
    await ann.getByText(`${question + 1}：`).waitFor()
    await answer(question, right)
  }
  await ann.waitForSelector(onTop('/companion/onboarding'))
  await ann.locator(at('companion_onboarding_quiz_start_button')).getByText('已完成').waitFor()
  await ann.waitForSelector(`${at('companion_onboarding_real_person_auth_start_button')}:enabled`)

  // Who has agreed once goes straight to the steps, and from there back to where they were.
  await ann.goBack()
  await ann.waitForSelector(onTop('/home'))
  await ann.getByRole('button', { name: '成为陪玩师', exact: true }).tap()
  await ann.waitForSelector(onTop('/companion/onboarding'))
})
