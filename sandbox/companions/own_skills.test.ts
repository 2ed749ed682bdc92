import { beforeAll, expect, test } from 'vitest'
import { CompanionSkillDetailResp } from '../../src/model/companion/companion_skill_detail_resp'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import type { Method } from '../core/api'

let aheadMs = 0
const backEnd = useBackEnd({ now: () => Date.now() + aheadMs })
let me = ''
let buyer = ''
beforeAll(() => {
  ;[me = '', buyer = ''] = residentIds(backEnd.sandbox.service(Accounts))
})

const skills = '/api/v1/companions/manage/skills'
const ask = (method: Method, path: string, body?: unknown, as = me) =>
  backEnd.call(method, path, { as, body })
/** Begins the first skill that can still be added. */
async function begin() {
  const [skill] = (await ask('GET', '/api/v1/companions/manage/addable-skills')).data
  const template = (await ask('GET', `${skills}/template?catalogSkillId=${skill.id}`)).data
  const { id } = (await ask('POST', skills, { catalogSkillId: skill.id })).data
  const item = {
    id: 'local-1',
    name: '轻松开黑',
    description: '',
    skillPriceOptionId: 'tier-19',
    unitPrice: 1,
    unitTemplateId: template.unitTemplateOptions[0].id,
  }
  const form = {
    skillLevelId: template.skillLevelOptions[0].id,
    description: '陪你开心玩每一局，'.repeat(4),
    levelScreenshotUrls: ['/uploads/level.png'],
    voiceIntroUrl: '/uploads/voice.m4a',
    voiceDurationSeconds: 8,
    serviceItems: [item],
    promotionConfig: { firstOrderDiscountAmount: 10, bonusRules: [{ reachCount: 3, giftCount: 1 }] },
  }
  return {
    id,
    catalogSkillId: skill.id,
    item,
    form,
    submit: (body: object) => ask('POST', `${skills}/${id}/submit`, body),
  }
}
const soldTo = async (companionSkillId: string) =>
  (await ask('GET', `/api/v1/users/${me}/space/skills`, undefined, buyer)).data.companion.skills.find(
    (skill: { companionSkillId: string }) => skill.companionSkillId === companionSkillId,
  )

test('a new skill is begun once, reviewed, and then sold at the platform’s price', async () => {
  const { id, catalogSkillId, form, submit } = await begin()
  expect((await ask('POST', skills, { catalogSkillId })).data.id).toBe(id)
  const first = (await submit(form)).data
  expect(first).toMatchObject({ contentReviewStatus: 'PENDING_APPROVAL', visibilityStatus: 'OFF_SHELF' })
  expect(first.serviceItems[0].id).not.toMatch(/^local-/)
  // The answer was lost, so the phone sends it again under the name that it gave the service.
  expect((await submit(form)).data.serviceItems).toEqual(first.serviceItems)
  expect(await soldTo(id)).toBeUndefined()

  aheadMs += 10_000
  expect((await ask('GET', `${skills}/${id}`)).data).toMatchObject({
    contentReviewStatus: 'NONE',
    visibilityStatus: 'ON_SHELF',
    promotionConfig: form.promotionConfig,
  })
  expect((await soldTo(id)).serviceItems).toMatchObject([{ id: first.serviceItems[0].id, unitPrice: 19 }])
  expect((await ask('POST', skills, { catalogSkillId })).code).toBe(409)
})

test('what residents sell from the start could be sent for review as it is', () => {
  for (const resident of residentIds(backEnd.sandbox.service(Accounts))) {
    for (const { id } of backEnd.ask(resident, 'GET', '/api/v1/companions/manage').data.skills) {
      const { data } = backEnd.ask(resident, 'GET', `${skills}/${id}`)
      const { content, serviceItems, promotionConfig } = CompanionSkillDetailResp.fromJson(data)
      expect(content.isValid, content.description).toBe(true)
      const form = { ...content.toSubmitJson(), serviceItems, promotionConfig }
      expect(backEnd.ask(resident, 'POST', `${skills}/${id}/submit`, form)).toMatchObject({ code: 0 })
    }
  }
})

test('what is refused tells why, and buyers keep what they had', async () => {
  const { id, form, submit } = await begin()
  await submit(form)
  aheadMs += 10_000
  const { serviceItems } = (await ask('GET', `${skills}/${id}`)).data
  const dearer = { ...serviceItems[0], name: '请驳回', skillPriceOptionId: 'tier-129' }
  await submit({ ...form, serviceItems: [dearer] })
  aheadMs += 10_000
  const refused = (await ask('GET', `${skills}/${id}`)).data
  expect(refused).toMatchObject({
    contentReviewStatus: 'REJECTED',
    serviceItems: [{ name: '请驳回', unitPrice: 129 }],
  })
  const overview = (await ask('GET', '/api/v1/companions/manage')).data.skills
  expect(overview.find((skill: { id: string }) => skill.id === id).minUnitPrice).toBe(19)
  expect(refused.lastReviewRemark).not.toBe('')
  expect((await soldTo(id)).serviceItems).toMatchObject([{ name: '轻松开黑' }])
})

test('nobody offers what the platform doesn’t allow, or somebody else’s skill', async () => {
  const { id, item, form, submit } = await begin()
  const rule = { reachCount: 3, giftCount: 1 }
  const wrong = [
    { skillLevelId: 'female-voice-9' },
    { description: '太短' },
    { levelScreenshotUrls: ['https://elsewhere.example/a.png'] },
    { voiceDurationSeconds: 16 },
    { serviceItems: [] },
    { serviceItems: [{ ...item, skillPriceOptionId: 'tier-1' }] },
    { serviceItems: [{ ...item, unitTemplateId: 'song' }] },
    { serviceItems: [{ ...item, id: 'another' }] },
    { serviceItems: [item, item] },
    { promotionConfig: { firstOrderDiscountAmount: 15 } },
    // The discount would make the first order free.
    { promotionConfig: { firstOrderDiscountAmount: 20 } },
    { serviceItems: [item, { ...item, id: 'local-2', skillPriceOptionId: 'tier-9' }] },
    { promotionConfig: { bonusRules: [{ reachCount: 3, giftCount: 3 }] } },
    { promotionConfig: { bonusRules: [rule, rule] } },
  ]
  for (const change of wrong)
    expect((await submit({ ...form, ...change })).code, JSON.stringify(change)).toBe(400)
  expect((await ask('GET', `${skills}/${id}`, undefined, buyer)).code).toBe(404)
  expect((await ask('POST', `${skills}/${id}/submit`, form, buyer)).code).toBe(404)
  expect((await ask('POST', skills, { catalogSkillId: 'talk' }, 'nobody')).code).toBe(403)
})

test('an applicant sees levels for everybody, one usual price, and units that exist', async () => {
  const config = (await ask('GET', '/api/v1/companions/onboarding/skill-config', undefined, 'nobody')).data
  const units = (await ask('GET', '/api/v1/config/unit-template-options')).data
  const scopes = config.skillLevelOptions.map(({ genderScope }: { genderScope: string }) => genderScope)
  expect(new Set(scopes)).toEqual(new Set(['MALE', 'FEMALE', 'ALL']))
  expect(config.skillPriceOptions.filter(({ isDefault }: { isDefault: boolean }) => isDefault)).toHaveLength(
    1,
  )
  const ids = units.map(({ id }: { id: string }) => id)
  expect(ids).toEqual(expect.arrayContaining(config.allowedUnitTemplateIds))
})
