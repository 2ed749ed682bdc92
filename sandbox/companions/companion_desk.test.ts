import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { RealPeople } from '../verification/real_people'
import { IntroQuiz } from './intro_quiz'

const backEnd = useBackEnd({ now: () => Date.UTC(2026, 0, 1) })

test('whoever runs the sandbox decides on companions by hand, and the applicant reads why', async () => {
  const { sandbox } = backEnd
  const profile = { nickname: '小北', gender: 'MALE', avatar: '/media/faces/2.webp', birthDate: '2000-01-01' }
  const me = sandbox.service(Accounts).create({ ...profile, mobile: '13900000001' }).userId
  sandbox.service(IntroQuiz).pass(me)
  sandbox.service(RealPeople).prove(me)
  const decide = (kind: string, id: string, action: string, reason?: string) =>
    backEnd.call('POST', '/api/sandbox/companion-reviews', { body: { kind, id, action, reason } })
  const ask = (method: 'GET' | 'POST', path: string, body = {}) =>
    backEnd.ask(me, method, `/api/v1/companions/${path}`, body).data
  const form = {
    agreedToTerms: true,
    skillPriceOptionId: 'tier-29',
    unitTemplateId: 'hour',
    skillLevelId: 'male-voice-1',
    skillIntroduction: '陪你聊聊今天发生的事，'.repeat(3),
    voiceIntroUrl: '/uploads/voice.m4a',
    voiceDurationSeconds: 8,
  }

  ask('POST', 'application', form)
  await decide('application', me, 'refuse', '语音里有杂音')
  expect(ask('GET', 'onboarding/state')).toMatchObject({
    entryState: 'REJECTED',
    auditRemark: '语音里有杂音',
  })
  ask('POST', 'application', form)
  await decide('application', me, 'accept')
  expect(ask('GET', 'onboarding/state').entryState).toBe('APPROVED')
  expect((await decide('application', me, 'refuse')).code).toBe(404)

  const { id, ...skill } = ask('GET', 'manage').skills[0]
  const { content, serviceItems } = ask('GET', `manage/skills/${id}`)
  ask('POST', `manage/skills/${id}/submit`, { ...skill, ...content, serviceItems })
  await decide('skill', id, 'refuse', '价格写错了')
  expect(ask('GET', `manage/skills/${id}`).lastReviewRemark).toBe('价格写错了')

  ask('POST', 'manage/invite-note', { content: '来玩？', autoSendEnabled: true })
  await decide('note', me, 'refuse')
  expect(ask('GET', 'manage/invite-note').reviewStatus).toBe('MANUAL_REJECTED')
})
