import { beforeAll, expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { RealPeople } from '../verification/real_people'
import { quizQuestions } from './quiz_questions'

let aheadMs = 0
const backEnd = useBackEnd({ now: () => Date.now() + aheadMs })
let me = ''
beforeAll(() => {
  me = backEnd.sandbox
    .service(Accounts)
    .create({ nickname: '小北', gender: 'MALE', mobile: '13900000001' }).userId
})

const onboarding = '/api/v1/companions/onboarding'
const stateOf = async (as = me) => (await backEnd.call('GET', `${onboarding}/state`, { as })).data
const apply = (changes = {}) =>
  backEnd.call('POST', '/api/v1/companions/application', { as: me, body: { ...form, ...changes } })
const form = {
  agreedToTerms: true,
  skillPriceOptionId: 'tier-29',
  unitPrice: 1,
  unitTemplateId: 'hour',
  skillLevelId: 'male-voice-1',
  skillIntroduction: '驳回：陪你聊聊今天发生的事，'.repeat(3),
  voiceIntroUrl: '/uploads/voice.m4a',
  voiceDurationSeconds: 8,
}

test('the quiz wants each right answer before the next question, and its tokens are one person’s', async () => {
  const { questions, quizFlowToken } = (await backEnd.call('GET', `${onboarding}/questions`, { as: me })).data
  const answer = async (at: number, flowToken: string, places = quizQuestions[at]?.right ?? [], as = me) => {
    const { id, options } = questions[at]
    const selectedOptionIds = places.map((place) => options[place].id).reverse()
    return backEnd.call('POST', `${onboarding}/questions/${id}/check`, {
      as,
      body: { flowToken, selectedOptionIds },
    })
  }
  expect((await answer(0, quizFlowToken, [0])).data).toMatchObject({ correct: false })
  expect((await answer(1, quizFlowToken)).code).toBe(409)
  expect((await answer(0, quizFlowToken, undefined, 'nobody')).code).toBe(409)
  let token = quizFlowToken
  for (const at of questions.keys()) {
    expect((await stateOf()).entryState).toBe('QUIZ')
    const { data } = await answer(at, token)
    expect(data).toMatchObject({ correct: true, quizCompleted: at === questions.length - 1 })
    token = data.nextFlowToken
  }
  expect((await answer(0, quizFlowToken)).data.correct).toBe(true)
  expect(await stateOf()).toMatchObject({ entryState: 'REAL_PERSON_AUTH', introQuizPassed: true })
})

test('only who is known and complete may apply; what is refused can be mended, and is then for sale', async () => {
  expect((await apply()).msg).toBe('请先完成实名认证')
  backEnd.sandbox.service(RealPeople).prove(me)
  expect((await stateOf()).entryState).toBe('PROFILE')
  expect((await apply()).msg).toBe('请先完善个人资料')
  backEnd.sandbox.service(Accounts).update(me, { avatar: '/media/faces/2.webp', birthDate: '2000-01-01' })
  for (const wrong of [
    { agreedToTerms: false },
    { skillLevelId: 'female-voice-1' },
    { skillPriceOptionId: 'tier-1' },
    { skillIntroduction: '太短' },
    { voiceDurationSeconds: 6 },
  ])
    expect((await apply(wrong)).code, JSON.stringify(wrong)).toBe(400)

  expect((await apply()).data.applicationStatus).toBe('PENDING_APPROVAL')
  expect((await apply()).code).toBe(409)
  expect(await stateOf()).toMatchObject({ entryState: 'PENDING', canSwitchPanel: false })
  aheadMs += 10_000
  const refused = await stateOf()
  expect(refused).toMatchObject({ entryState: 'REJECTED', canSwitchPanel: false })
  expect(refused.auditRemark).not.toBe('')
  const { defaultSkillSnapshot } = (await backEnd.call('GET', '/api/v1/companions/application', { as: me }))
    .data
  expect(defaultSkillSnapshot).toMatchObject({
    content: { description: form.skillIntroduction, voiceDurationSeconds: 8 },
    serviceItems: [{ skillPriceOptionId: 'tier-29', unitPrice: 29, unitTemplateId: 'hour' }],
  })

  await apply({ skillIntroduction: '陪你聊聊今天发生的事，'.repeat(3) })
  aheadMs += 10_000
  expect(await stateOf()).toMatchObject({ entryState: 'APPROVED', canSwitchPanel: true, auditRemark: '' })
  const space = await backEnd.call('GET', `/api/v1/users/${me}/space/skills`, { as: 'buyer' })
  expect(space.data.companion.skills).toMatchObject([{ serviceItems: [{ unitPrice: 29 }] }])
  const panel = { as: me, body: { targetIdentity: 'COMPANION' } }
  expect((await backEnd.call('POST', '/api/v1/users/switch-identity', panel)).data.currentIdentity).toBe(
    'COMPANION',
  )
})
