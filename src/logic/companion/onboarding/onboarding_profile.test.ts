/*
 * Tests the profile form from its checks to the saved record, against a back end that notes each
 * body it is sent. The cases cover what blocks a save, what is sent when little has changed, a
 * save refused halfway, and an answer that arrives after the logout. They look at the toasts, the
 * noted bodies and the user's record together, since a save touches all three.
 */
import { expect, test, vi } from 'vitest'
import { ApiResult } from '../../../lib_base/net/api_result'
import type { Route } from '../../../lib_base/routers/route'
import { toasts } from '../../../lib_base/testing/toasts'
import { fakeApplicant } from './fake_applicant'

/**
 * Passes every check together with the default gender, so each case below needs to spoil one
 * field.
 */
const known = {
  nickname: '小北',
  avatar: 'old.webp',
  birthDate: '2000-02-03',
  mobile: '13900000000',
  photos: ['1.webp'],
}
const avatarPath = 'POST /api/v1/users/update-avatar'
const basicInfoPath = 'POST /api/v1/users/update-basic-info'

/** Somebody at the form, and a back end that notes what is saved. */
async function applicant(user: object = known) {
  // Skips picking and cropping and answers with the same new picture each time.
  const upload = { run: vi.fn(async () => ({ url: 'new.webp', isCompressed: false })) }
  const it = fakeApplicant({ entryState: 'PROFILE' }, user, { avatarUpload: upload })
  const saved: unknown[] = []
  for (const path of [avatarPath, basicInfoPath])
    it.http.on(path, ({ body }) => {
      saved.push(body)
      // Unless the body says otherwise, the answer has an unknown gender and no photos, which must
      // not wipe what the user's record holds.
      return { userId: 'u', gender: 'UNKNOWN', photos: [], ...body }
    })
  await it.logic.loadInitial()
  return { ...it, saved, profile: it.logic.profile }
}

type Profile = Awaited<ReturnType<typeof applicant>>['profile']

// Each row gives the expected toast, the change to the stored user, and the edit made in the form.
// The birthday row is 11 March 2008, one day short of eighteen on the fake clock; the nickname row
// has thirteen emoji where twelve are allowed.
test.each<[string, object, (profile: Profile) => void]>([
  ['请输入昵称', {}, (profile) => Object.assign(profile.nicknameController, { text: '   ' })],
  ['昵称最多12个字', { nickname: '👨‍👩‍👧'.repeat(13) }, () => {}],
  ['请上传头像', { avatar: '' }, () => {}],
  ['请选择性别', { gender: 'UNKNOWN' }, () => {}],
  ['请选择生日', { birthDate: '' }, () => {}],
  ['暂未对未成年用户开放服务', {}, (profile) => profile.selectProfileBirthDate(new Date(2008, 2, 11))],
  ['请先绑定手机号', { mobile: '' }, () => {}],
])('“%s” stands in the way', async (message, user, edit) => {
  const { profile, saved } = await applicant({ ...known, ...user })
  edit(profile)
  expect(await profile.savePersonalProfile()).toBe(false)
  // One toast and no request: the check comes before anything is sent.
  expect([toasts, saved]).toEqual([[message], []])
})

test('a gender that is on record can’t be chosen away', async () => {
  const { profile, userManager } = await applicant()
  expect([profile.canSelectGender('female'), profile.canSelectGender('male')]).toEqual([true, false])
  expect(toasts).toContain('注册成功后性别不可修改')
  // With no gender on record the choice is open again.
  userManager.user = userManager.user.copyWith({ gender: 'unknown' })
  expect(profile.canSelectGender('male')).toBe(true)
})

test('the back end may want less than everything', async () => {
  const { logic, http, profile, saved } = await applicant({ gender: 'UNKNOWN' })
  // Replaces the config, so the second load lifts the demand for avatar, gender, birthday and
  // mobile.
  http.on('GET /api/v1/companions/onboarding/skill-config', () => ({ personalProfileRequiredFields: [] }))
  await logic.loadInitial()
  profile.nicknameController.text = '北北'
  // Gender and birthday were not chosen and are missing from the body.
  expect([await profile.savePersonalProfile(), saved]).toEqual([true, [{ nickname: '北北' }]])
})

test('only what has changed is sent, and the rest of the user’s record stays', async () => {
  const { logic, profile, saved, userManager } = await applicant()
  // An unfinished text in the other form, which must outlast the reloads that the saves below set
  // off.
  logic.skill.skillIntroductionController.text = '写了一半'
  expect(await profile.savePersonalProfile()).toBe(true)
  // Nothing was changed, so saving succeeds without a request.
  expect(saved).toEqual([])

  await profile.pickProfileAvatarFromGallery({} as Route)
  // The form shows the new picture while the user's record keeps the old one until the save.
  expect([profile.displayAvatarUrl, userManager.user.avatar]).toEqual(['new.webp', 'old.webp'])
  expect(await profile.savePersonalProfile()).toBe(true)
  expect(saved).toEqual([{ avatar: 'new.webp' }])

  // Eighteen today.
  profile.selectProfileBirthDate(new Date(2008, 2, 10, 17))
  // Born on 10 March 2008 and seen on 10 March 2026, which also passes the check for adults.
  expect(profile.ageText).toBe('18')
  expect(await profile.savePersonalProfile()).toBe(true)
  // Nickname and gender go along although only the birthday changed, since the three share a
  // request.
  expect(saved[1]).toEqual({ nickname: '小北', gender: 'FEMALE', birthDate: '2008-03-10' })
  expect(userManager.user).toMatchObject({
    avatar: 'new.webp',
    birthDate: '2008-03-10',
    gender: 'female',
    mobile: '13900000000',
  })
  expect(userManager.user.photos).toEqual(['1.webp'])
  expect(logic.skill.skillIntroductionController.text).toBe('写了一半')
})

test('what was saved before a refusal stays, and what the back end has counts as saved', async () => {
  const { logic, profile, http, userManager } = await applicant()
  await profile.pickProfileAvatarFromGallery({} as Route)
  profile.nicknameController.text = '官方客服'
  http.on(basicInfoPath, () => new ApiResult(400, null, '昵称不能冒充工作人员'))
  // The avatar goes first and is accepted; the refusal concerns the second request.
  expect(await profile.savePersonalProfile()).toBe(false)
  expect([userManager.user.avatar, profile.nicknameController.text]).toEqual(['new.webp', '官方客服'])
  expect(toasts.at(-1)).toBe('保存个人资料失败，请稍后重试：昵称不能冒充工作人员')

  http.on(basicInfoPath, ({ body }) => body)
  // Makes the reload after the save fail, which shows in isStale and not in the result.
  http.on('GET /api/v1/companions/onboarding/state', () => new ApiResult(500, null, '忙'))
  expect(await profile.savePersonalProfile()).toBe(true)
  expect([userManager.user.nickname, logic.isStale]).toEqual(['官方客服', true])
})

test('an answer that comes after the logout signs nobody in again', async () => {
  const { profile, http, userManager } = await applicant()
  // Holds the answer back until arrive is called, so the logout can come in between.
  const arrive = http.late(basicInfoPath, ({ body }) => ({ userId: 'u', token: 't', ...body }))
  profile.nicknameController.text = '北北'
  const saving = profile.savePersonalProfile()
  // The first save is still running, so this one is turned away without a toast.
  expect(await profile.savePersonalProfile()).toBe(false)
  await userManager.clearLogin()
  arrive()
  expect([await saving, userManager.isLogin, toasts]).toEqual([false, false, []])
})
