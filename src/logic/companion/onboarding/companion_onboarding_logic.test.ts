/*
 * Checks how the onboarding logic follows the applicant's state and how its profile and skill
 * forms are filled. `fakeApplicant` supplies the logic together with the fake back end and the
 * user manager, so a test can change what the server or the user's record says and then load
 * again. Two ways of loading are compared: `loadInitial`, whose failure shows, and the silent
 * reload, whose failure leaves the page standing.
 */
import { expect, test } from 'vitest'
import { ApiResult } from '../../../lib_base/net/api_result'
import { fakeApplicant } from './fake_applicant'

const statePath = 'GET /api/v1/companions/onboarding/state'
const busy = () => new ApiResult(500, null, '忙')

test('what is loaded follows the state, and the user’s record learns of it', async () => {
  const { logic, http, userManager } = fakeApplicant({ entryState: 'PROFILE' })
  await logic.loadInitial()
  expect([logic.state, !!logic.application, !!logic.skillConfig]).toEqual(['idle', true, true])
  const pending = { entryState: 'PENDING', applicationStatus: 'PENDING_APPROVAL', canSwitchPanel: true }
  http.on(statePath, () => pending)
  await logic.reloadOnboardingStateAndContextSilently()
  // In the pending state the application is still there, but the skill config is dropped and the
  // unit options with it.
  expect([!!logic.application, logic.skillConfig, logic.unitTemplateOptions]).toEqual([true, undefined, []])
  // The state's answer carries no accept-order status, and the summary has 'unknown' for it.
  expect(userManager.user.companionSummary).toMatchObject({
    applicationStatus: 'pendingApproval',
    canSwitchPanel: true,
    acceptOrderStatus: 'unknown',
  })
  // A failed `loadInitial` shows the error even though an earlier load succeeded.
  http.on(statePath, busy)
  await logic.loadInitial()
  expect([logic.state, logic.viewStateError?.message]).toEqual(['error', '忙'])
})

test('an accepted step stays accepted when what follows can’t be loaded', async () => {
  const { logic, http } = fakeApplicant({ entryState: 'PROFILE' })
  await logic.loadInitial()
  http.on(statePath, busy)
  await logic.reloadOnboardingStateAndContextSilently()
  // The silent reload fails without leaving 'idle'; `isStale` alone records that what shows may be
  // old, until a load succeeds.
  expect([logic.state, logic.isStale]).toEqual(['idle', true])
  http.on(statePath, () => ({ entryState: 'PENDING' }))
  await logic.loadInitial()
  expect([logic.onboardingState?.entryState, logic.isStale]).toEqual(['pending', false])
})

test('an old answer never replaces a newer one, and nobody else gets it', async () => {
  const { logic, http, userManager } = fakeApplicant()
  const arrive = http.late(statePath, () => ({ entryState: 'PROFILE' }))
  const loading = logic.loadInitial()
  const reloading = logic.reloadOnboardingStateAndContextSilently()
  // The state turns to PENDING only once the application has been asked for. Ending on 'pending'
  // therefore takes a state request sent after that, not the held PROFILE answer.
  http.on('GET /api/v1/companions/application', () => {
    http.on(statePath, () => ({ entryState: 'PENDING' }))
    return {}
  })
  arrive()
  await Promise.all([loading, reloading])
  expect(logic.onboardingState?.entryState).toBe('pending')

  const arriveLate = http.late(statePath, () => ({ entryState: 'APPROVED', canSwitchPanel: true }))
  const reload = logic.reloadOnboardingStateAndContextSilently()
  // The login ends while the answer is on its way. The late APPROVED must neither replace the
  // state nor bring the user back.
  await userManager.clearLogin()
  arriveLate()
  await reload
  expect([logic.onboardingState?.entryState, userManager.isLogin]).toEqual(['pending', false])
})

test('the forms begin with what is known, and keep what was entered until it is accepted', async () => {
  const user = {
    nickname: ' 小北 ',
    birthDate: '2000-02-03',
    introduction: '你好',
    voiceSignatureUrl: 'v.m4a',
  }
  const { logic, userManager } = fakeApplicant({ entryState: 'PROFILE' }, user)
  const { profile, skill } = logic
  await logic.loadInitial()
  // The nickname is trimmed. Months count from zero in `Date`, so 1 is February, and the birth
  // date is read as a local day.
  expect([profile.nicknameController.text, profile.selectedGender, profile.selectedBirthDate]).toEqual([
    '小北',
    'female',
    new Date(2000, 1, 3),
  ])
  const chosen = () => [
    skill.selectedSkillLevel?.id,
    skill.selectedUnitTemplate?.id,
    skill.selectedSkillPriceOption?.id,
  ]
  expect(chosen()).toEqual(['sweet', 'hour', 'tier-19'])
  expect([skill.skillIntroductionController.text, skill.voice.draft?.remoteUrl]).toEqual(['你好', 'v.m4a'])

  // One field is edited by hand and the other left alone. After the reload the edited nickname
  // stays, while the untouched introduction follows the changed record.
  profile.nicknameController.text = '北北'
  await userManager.session.change({ mobile: '13900000000', introduction: '再见' })
  await logic.reloadOnboardingStateAndContextSilently()
  expect([profile.nicknameController.text, skill.skillIntroductionController.text]).toEqual(['北北', '再见'])
  // Once the profile is accepted its entries are no longer protected, so the next reload fills in
  // the record's nickname again.
  profile.accepted()
  await logic.reloadOnboardingStateAndContextSilently()
  expect(profile.nicknameController.text).toBe('小北')
})

test('a refused application comes back, without what isn’t offered any more', async () => {
  const { logic, http } = fakeApplicant({ entryState: 'REJECTED' })
  const { skill } = logic
  const show = (level: string, unit: string, price: string) =>
    http.on('GET /api/v1/companions/application', () => ({
      defaultSkillSnapshot: {
        serviceItems: [{ skillPriceOptionId: price, unitTemplateId: unit }],
        content: {
          skillLevelId: level,
          description: '旧的',
          voiceIntroUrl: 'old.m4a',
          voiceDurationSeconds: 9,
        },
      },
    }))
  const chosen = () => [
    skill.selectedSkillLevel?.id,
    skill.selectedUnitTemplate?.id,
    skill.selectedSkillPriceOption?.id,
  ]
  // None of these are the defaults sweet, hour and tier-19, so finding them chosen shows that they
  // come from the snapshot.
  show('plain', 'half-hour', 'tier-6')
  await logic.loadInitial()
  expect(chosen()).toEqual(['plain', 'half-hour', 'tier-6'])
  expect([skill.skillIntroductionController.text, skill.voice.draft?.durationSeconds]).toEqual(['旧的', 9])
  // Choices that can't be matched to an offer end up undefined instead of falling back to the
  // defaults, so the applicant has to choose anew.
  show('deep', 'song', 'tier-7')
  await logic.loadInitial()
  expect(chosen()).toEqual([undefined, undefined, undefined])
})
