import { beforeEach, expect, test, vi } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { appNavigator } from '../../lib_base/routers/navigator'
import type { Route } from '../../lib_base/routers/route'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { leavesNothing } from '../../lib_base/testing/leaves_nothing'
import { toasts } from '../../lib_base/testing/toasts'
import { UserManager } from '../../manager/user/user_manager'
import { UserStore } from '../../manager/user/user_store'
import { resolveAuthenticatedEntryTarget } from '../../model/user/entry_target'
import { UserResp } from '../../model/user/user_resp'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { memorySecureStore } from '../../platform/secure_store/secure_store'
import type { AvatarUpload } from '../common/avatar/avatar_upload'
import { ProfileSetupLogic } from './profile_setup_logic'

const newcomer = { userId: 'u', token: 't', needCompleteProfile: true, newUser: true }
const known = { ...newcomer, gender: 'FEMALE', birthDate: '2000-01-02' }
const suggestion = (avatar: string, nickname: string) => ({ avatar, nickname })
const options = Array.from({ length: 15 }, (_, index) => ({ id: `${index}`, name: `游戏${index}` }))

/** The page with a back end that keeps what it is told. The day has just begun. */
function start(user: object = newcomer, clock = new FakeClock(new Date(2026, 2, 10).getTime())) {
  const http = new FakeHttp()
  const userManager = new UserManager({
    store: new UserStore({ preferences: memoryPreferences(), secrets: memorySecureStore() }),
  })
  userManager.user = UserResp.fromJson(user as never)
  let stored: object = { ...user, token: '' }
  const sent: unknown[] = []
  const keep = (call: { body: object }) => {
    sent.push(call.body)
    stored = { ...stored, ...call.body }
    return stored
  }
  http
    .on('GET /api/v1/auth/get-register-info', () => [suggestion('a', '小鹿'), suggestion('b', '小熊')])
    .on('GET /api/v1/categories/interest-options', () => [options[3], { name: '没有编号' }, ...options])
    .on('POST /api/v1/users/update-basic-info', keep)
    .on('POST /api/v1/users/update-avatar', keep)
    .on('POST /api/v1/users/update-interest-skills', keep)
  const avatarUpload = { run: vi.fn(async () => ({ url: 'own', isCompressed: false })) }
  const logic = new ProfileSetupLogic({
    api: new ApiClient(http, clock),
    clock,
    userManager,
    avatarUpload: avatarUpload as unknown as AvatarUpload,
  })
  logic.open()
  return { logic, http, userManager, sent, avatarUpload }
}

beforeEach(() => {
  void appNavigator.replaceAll('/auth/profile-setup')
})

test('three steps lead home, each stored before the next, and leave nothing behind', async () => {
  await leavesNothing(async (clock) => {
    const { logic, userManager, sent } = start(newcomer, clock)
    logic.selectGender('female')
    logic.selectBirthDate(new Date(1998, 2, 7, 15))
    await logic.submitBasicInfoStep()
    expect([logic.currentStep, logic.selectedAvatarUrl, logic.nicknameController.text]).toEqual([
      'avatarNickname',
      'a',
      '小鹿',
    ])
    await logic.pickAvatarFromGallery({} as Route)
    await logic.submitAvatarNicknameStep()
    expect([logic.currentStep, logic.interests.options.length]).toEqual(['interests', 12])
    for (const id of [2, 0, 5, 2]) logic.interests.toggleInterest(logic.interests.options[id]!)
    const first = logic.submitInterestStep()
    await Promise.all([first, logic.submitInterestStep()])
    expect(sent).toEqual([
      { gender: 'FEMALE', birthDate: '1998-03-07' },
      { avatar: 'own' },
      { nickname: '小鹿' },
      { interestSkillIds: ['3', '5'] },
    ])
    expect(appNavigator.topPage?.name).toBe('/home')
    expect(userManager.user).toMatchObject({ token: 't', needCompleteProfile: false, newUser: false })
    logic.close()
    const home = appNavigator.topPage
    home?.disown(home.comingIn)
  })
})

test('what is missing is said, and nothing is sent', async () => {
  const { logic, sent } = start()
  await logic.submitBasicInfoStep()
  logic.selectGender('male')
  await logic.submitBasicInfoStep()
  logic.selectBirthDate(new Date(2008, 2, 11))
  await logic.submitBasicInfoStep()
  await logic.submitAvatarNicknameStep()
  logic.nicknameController.text = ' 阿泽 '
  await logic.submitAvatarNicknameStep()
  expect(toasts).toEqual(['请选择性别', '请选择生日', '暂未对未成年用户开放服务', '请输入昵称', '请选择头像'])
  expect(sent).toEqual([])
  logic.selectBirthDate(new Date(2008, 2, 10))
  await logic.submitBasicInfoStep()
  expect(logic.currentStep).toBe('avatarNickname')
})

test('a refused nickname keeps the step and the stored avatar; the next try sends only the nickname', async () => {
  const { logic, http, sent } = start(known)
  await logic.ensureAvatarSuggestionsLoaded()
  http.on('POST /api/v1/users/update-basic-info', () => new ApiResult(400, undefined, '这个昵称已经有人用了'))
  await logic.submitAvatarNicknameStep()
  expect([logic.currentStep, logic.isActionBusy]).toEqual(['avatarNickname', false])
  expect(toasts).toContain('操作失败，请稍后重试：这个昵称已经有人用了')
  http.on('POST /api/v1/users/update-basic-info', ({ body }) => {
    sent.push(body)
    return { ...known, avatar: 'a', ...body }
  })
  await logic.submitAvatarNicknameStep()
  expect([sent, logic.currentStep]).toEqual([[{ avatar: 'a' }, { nickname: '小鹿' }], 'interests'])
})

test('nicknames go round: after the last one comes a new batch', async () => {
  const { logic, http } = start(known)
  const batch = [suggestion('A', 'N'), suggestion('A ', ' N'), suggestion('B', 'N'), suggestion(' ', '')]
  http.on('GET /api/v1/auth/get-register-info', () => batch)
  logic.onStepDisplayed('avatarNickname')
  await settle()
  expect(logic.suggestions.items).toHaveLength(2)
  http.on('GET /api/v1/auth/get-register-info', () => [suggestion('C', '新的')])
  await logic.refreshNicknameSuggestion()
  expect(logic.nicknameController.text).toBe('N')
  await logic.refreshNicknameSuggestion()
  expect(logic.nicknameController.text).toBe('新的')
  http.on('GET /api/v1/auth/get-register-info', () => null)
  await logic.refreshNicknameSuggestion()
  expect(toasts.at(-1)).toEqual('操作失败，请稍后重试：暂无可用昵称推荐')
})

test('what is under review can’t be changed', async () => {
  const profileReview = { avatar: { pending: true }, nickname: { pending: true } }
  const { logic, sent, avatarUpload } = start({ ...known, avatar: 'x', nickname: '旧名', profileReview })
  expect([logic.isAvatarReviewPending, logic.isNicknameReviewPending]).toEqual([true, true])
  logic.selectAvatarSuggestion('b')
  await logic.pickAvatarFromGallery({} as Route)
  await logic.refreshNicknameSuggestion()
  expect([logic.selectedAvatarUrl, avatarUpload.run.mock.calls]).toEqual(['x', []])
  await logic.submitAvatarNicknameStep()
  expect([sent, logic.currentStep]).toEqual([[], 'interests'])
})

test('whose first avatar or nickname is under review goes on, now and at the next start', async () => {
  const [avatar, nickname] = [{ status: 'PENDING' }, { status: 'PENDING' }]
  const now = start(known)
  await now.logic.ensureAvatarSuggestionsLoaded()
  now.http.on('POST /api/v1/users/update-avatar', () => ({ ...known, profileReview: { avatar } }))
  now.http.on('POST /api/v1/users/update-basic-info', () => new ApiResult(400, undefined, '已经有人用了'))
  await now.logic.submitAvatarNicknameStep()
  const later = start({ ...known, profileReview: { avatar } })
  later.logic.nicknameController.text = '阿泽'
  const afterRefusal = start({ ...known, profileReview: { nickname } })
  afterRefusal.logic.selectAvatarSuggestion('b')
  for (const { logic, http, userManager } of [now, later, afterRefusal]) {
    const answer = () => ({ ...known, profileReview: { avatar, nickname } })
    http.on('POST /api/v1/users/update-avatar', answer).on('POST /api/v1/users/update-basic-info', answer)
    expect(logic.currentStep).toBe('avatarNickname')
    await logic.submitAvatarNicknameStep()
    expect(logic.currentStep).toBe('interests')
    await logic.finishProfileSetup()
    expect(resolveAuthenticatedEntryTarget(userManager.user)).toBe('home')
  }
  expect(toasts).toEqual([expect.stringContaining('已经有人用了')])
})

test('interests that are no longer offered go; a failure can be tried again; skipping sends nothing', async () => {
  const complete = { ...known, avatar: 'x', nickname: '小鹿', interestSkillIds: ['14', '1'] }
  const { logic, http, sent } = start(complete)
  const { interests } = logic
  const path = 'GET /api/v1/categories/interest-options'
  http.on(path, () => new ApiResult(500, undefined, ' '))
  logic.onStepDisplayed(logic.currentStep)
  await settle()
  expect([interests.isError, interests.viewStateError?.message]).toEqual([true, '获取兴趣技能失败'])
  http.on(path, () => options)
  await interests.retryInterestOptionsLoad()
  expect([interests.isIdle, [...interests.selectedIds]]).toEqual([true, ['1']])
  await logic.finishProfileSetup()
  expect([sent, appNavigator.topPage?.name]).toEqual([[], '/home'])
})

test('an answer that comes after the page has closed leads nowhere', async () => {
  const { logic, http } = start({ ...known, avatar: 'x', nickname: '小鹿' })
  let answer = (_: unknown) => {}
  http.on('POST /api/v1/users/update-interest-skills', () => new Promise((done) => (answer = done)))
  const done = logic.submitInterestStep()
  await settle()
  logic.close()
  answer(known)
  await done
  expect([appNavigator.topPage?.name, toasts]).toEqual(['/auth/profile-setup', []])
})
