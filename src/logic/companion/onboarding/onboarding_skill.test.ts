import { expect, test, vi } from 'vitest'
import { ApiClient } from '../../../lib_base/net/api_client'
import { ApiResult } from '../../../lib_base/net/api_result'
import { settle } from '../../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../../lib_base/testing/fake_http'
import { toasts } from '../../../lib_base/testing/toasts'
import { UnitTemplateManager } from '../../../manager/unit_template/unit_template_manager'
import { ProfileVoiceDraft } from '../../../model/auth/profile_voice_draft'
import { memoryFileStore, temporaryDirectory } from '../../../platform/files/file_store'
import { memoryPreferences } from '../../../platform/preferences/preferences'
import { studio } from '../../common/voice/fake_studio'
import { VoiceIntroduction } from '../../common/voice/voice_introduction'
import { fakeApplicant } from './fake_applicant'
import type { OnboardingSkill } from './onboarding_skill'

const applicationPath = 'POST /api/v1/companions/application'
const statePath = 'GET /api/v1/companions/onboarding/state'

/** Somebody who has filled in everything. */
async function applicant(user: object = {}) {
  const room = studio()
  const files = { delete: async (path: string) => void room.files.delete(path) }
  const uploadLocalFile = vi.fn(async () => ({ accessUrl: ' voice.m4a ' }))
  const it = fakeApplicant(
    { entryState: 'PROFILE' },
    { mobile: '13900000000', ...user },
    {
      voice: new VoiceIntroduction({ createMedia: () => room.media, files }),
      uploads: { uploadLocalFile },
    },
  )
  const sent: unknown[] = []
  it.http.on(applicationPath, ({ body }) => {
    sent.push(body)
    return { applicationStatus: 'PENDING_APPROVAL' }
  })
  await it.logic.loadInitial()
  const { skill } = it.logic
  skill.skillIntroductionController.text = ` ${'聊'.repeat(30)} `
  room.files.add('/clip.m4a')
  skill.voice.apply(ProfileVoiceDraft.local('/clip.m4a', 8_000))
  return { ...it, skill, sent, room, uploadLocalFile }
}

const introduce = (text: string) => (skill: OnboardingSkill) => {
  skill.skillIntroductionController.text = text
}

test.each<[string, (skill: OnboardingSkill) => void, object?]>([
  ['请先绑定手机号', () => {}, { mobile: '' }],
  ['请选择技能等级', (skill) => Object.assign(skill, { selectedSkillLevelId: 'deep' })],
  ['请选择技能价档', (skill) => Object.assign(skill, { selectedSkillPriceOptionId: 'gone' })],
  ['请选择单位', (skill) => Object.assign(skill, { selectedUnitTemplateId: 'song' })],
  ['技能介绍不少于30字', introduce('聊'.repeat(29))],
  ['技能介绍不少于30字', introduce(' '.repeat(30))],
  ['技能介绍最多250字', introduce('聊'.repeat(251))],
  ['请先录制语音介绍', (skill) => skill.voice.apply(undefined)],
  [
    '提交申请失败，请稍后重试：录音时长需不少于7秒',
    (skill) => skill.voice.apply(ProfileVoiceDraft.local('/short.m4a', 6_900)),
  ],
  [
    '提交申请失败，请稍后重试：无法识别语音介绍时长，请重新录制',
    (skill) => skill.voice.apply(ProfileVoiceDraft.remote('old.m4a')),
  ],
])('“%s” stands in the way, and nothing is uploaded', async (message, edit, user) => {
  const { skill, sent, uploadLocalFile } = await applicant(user)
  edit(skill)
  expect(await skill.submitSkillApplication()).toBe(false)
  expect([toasts, sent, uploadLocalFile.mock.calls]).toEqual([[message], [], []])
  expect(skill.canSubmitApplication).toBe(true)
})

test('an application that was taken is a success, whatever can’t be loaded after it', async () => {
  const { logic, skill, http, sent, room } = await applicant()
  http.on(statePath, () => new ApiResult(500, null, '忙'))
  expect(await skill.submitSkillApplication()).toBe(true)
  expect(sent).toEqual([
    {
      agreedToTerms: true,
      skillPriceOptionId: 'tier-19',
      unitPrice: 19,
      unitTemplateId: 'hour',
      skillLevelId: 'sweet',
      skillIntroduction: '聊'.repeat(30),
      voiceIntroUrl: 'voice.m4a',
      voiceDurationSeconds: 8,
    },
  ])
  expect([toasts, logic.isStale]).toEqual([['申请已提交，请等待审核'], true])

  // Refused later: the form begins with what was sent, and needs the recording no more.
  http.on(statePath, () => ({ entryState: 'REJECTED', auditRemark: '太短' }))
  const content = { skillLevelId: 'plain', description: '聊聊', voiceIntroUrl: 'voice.m4a' }
  http.on('GET /api/v1/companions/application', () => ({ defaultSkillSnapshot: { content } }))
  await logic.loadInitial()
  expect([skill.skillIntroductionController.text, skill.voice.draft?.remoteUrl]).toEqual([
    '聊聊',
    'voice.m4a',
  ])
  expect([...room.files]).toEqual([])
})

test('a form stays filled in when it isn’t taken, and has been taken when the steps say so', async () => {
  const { skill, http, room } = await applicant()
  http.on(applicationPath, () => new ApiResult(409, null, '请先完成实名认证'))
  expect(await skill.submitSkillApplication()).toBe(false)
  expect(toasts.at(-1)).toBe('提交申请失败，请稍后重试：请先完成实名认证')
  expect([skill.isEdited, room.files.size]).toEqual([true, 1])

  http.on(applicationPath, () => {
    http.on(statePath, () => ({ entryState: 'PENDING' }))
    return new ApiResult(500, null, '忙')
  })
  expect(await skill.submitSkillApplication()).toBe(true)
  expect(toasts.at(-1)).toBe('申请已提交，请等待审核')
})

test('what was filled in is there again days after the app was closed, for whom it belongs to', async () => {
  const [preferences, files] = [memoryPreferences(), memoryFileStore()]
  const open = async (userId: string, nickname = '小北') => {
    const voice = new VoiceIntroduction({ createMedia: () => studio().media, files, keepsRecording: true })
    const parts = { preferences, files, voice }
    const { logic } = fakeApplicant({ entryState: 'PROFILE' }, { userId, nickname }, parts)
    await logic.loadInitial()
    await settle()
    const { profile, skill } = logic
    const texts = () => [profile.nicknameController.text, skill.skillIntroductionController.text]
    return { logic, profile, skill, texts }
  }
  const first = await open('ann')
  first.profile.nicknameController.text = '晚安小北'
  first.skill.skillIntroductionController.text = '聊到你困了为止'
  const recorded = `${temporaryDirectory}/clip.m4a`
  await files.write(recorded, 'voice')
  first.skill.voice.apply(ProfileVoiceDraft.local(recorded, 8_000))
  await settle()
  first.logic.close()
  await settle()
  expect(await files.list(temporaryDirectory)).toEqual([])

  expect((await open('bo')).texts()).toEqual(['小北', ''])
  const again = await open('ann')
  const clip = again.skill.voice.draft
  expect([...again.texts(), clip?.durationMs]).toEqual(['晚安小北', '聊到你困了为止', 8_000])
  expect(await (await files.read(clip?.localPath ?? ''))?.text()).toBe('voice')
  again.logic.close()

  // The phone has lost the recording, and the name has been changed elsewhere since.
  await files.delete(clip?.localPath ?? '')
  const later = await open('ann', '早安小北')
  expect([...later.texts(), later.skill.voice.draft]).toEqual(['早安小北', '聊到你困了为止', undefined])
  later.skill.accepted()
  later.logic.close()
  expect((await open('ann')).texts()).toEqual(['小北', ''])
})

test('a phone that knows the units of long ago offers those of today', async () => {
  const preferences = memoryPreferences({ veltrano_unit_template_options_v1: '[{"id":"song","name":"首"}]' })
  const http = new FakeHttp().on('GET /api/v1/config/unit-template-options', () => [
    { id: 'hour', name: '小时' },
  ])
  const unitTemplates = new UnitTemplateManager(new ApiClient(http), preferences)
  const { logic } = fakeApplicant({ entryState: 'PROFILE' }, {}, { unitTemplates })
  await logic.loadInitial()
  expect(logic.skill.selectedUnitTemplate?.name).toBe('小时')
  logic.close()
})
