/*
 * Builds a signed-in applicant on memory stores, a fake clock and canned replies, and opens the
 * onboarding logic on them. The caller gets the http fake back and can register other replies on
 * it before the next call. Tests that need the state and the defaults in place call loadInitial
 * themselves.
 */
import { ApiClient } from '../../../lib_base/net/api_client'
import { FakeClock } from '../../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../../lib_base/testing/fake_http'
import { UserManager } from '../../../manager/user/user_manager'
import { UserStore } from '../../../manager/user/user_store'
import { CompanionUnitTemplateOption } from '../../../model/companion/companion_unit_template_option'
import { UserResp } from '../../../model/user/user_resp'
import { memoryPreferences } from '../../../platform/preferences/preferences'
import { memorySecureStore } from '../../../platform/secure_store/secure_store'
import { CompanionOnboardingLogic, type CompanionOnboardingOptions } from './companion_onboarding_logic'

/**
 * Has one skill level for each gender scope, and asks for all four profile fields, so a test that
 * wants less must answer with a config of its own.
 */
const skillConfig = {
  skillLevelOptions: [
    { id: 'sweet', genderScope: 'FEMALE' },
    { id: 'deep', genderScope: 'MALE' },
    { id: 'plain', genderScope: 'ALL' },
  ],
  skillPriceOptions: [{ id: 'tier-6' }, { id: 'tier-19', diamondAmount: 19, isDefault: true }],
  allowedUnitTemplateIds: ['hour', 'half-hour'],
  defaultUnitTemplateId: 'hour',
  defaultSkillName: '语音聊天',
  personalProfileRequiredFields: ['AVATAR', 'GENDER', 'BIRTH_DATE', 'MOBILE'],
}

/** For tests: somebody on the way to become a companion, and a back end that says where they stand. */
export function fakeApplicant(state: object = {}, user: object = {}, parts: CompanionOnboardingOptions = {}) {
  const http = new FakeHttp()
    .on('GET /api/v1/companions/onboarding/state', () => state)
    .on('GET /api/v1/companions/application', () => ({}))
    .on('GET /api/v1/companions/onboarding/skill-config', () => skillConfig)
  // Months count from zero, so it is 10 March 2026, local time; the age tests reckon from that
  // day.
  const clock = new FakeClock(new Date(2026, 2, 10).getTime())
  const api = new ApiClient(http, clock)
  const userManager = new UserManager({
    api,
    store: new UserStore({ preferences: memoryPreferences(), secrets: memorySecureStore() }),
  })
  // Set before the logic is made, because its constructor reads the user id for the drafts.
  userManager.user = UserResp.fromJson({ userId: 'u', token: 't', gender: 'FEMALE', ...user })
  // Holds both allowed ids, so no second fetch is needed, and 'song' besides, which the config
  // doesn't allow.
  const units = ['song', 'half-hour', 'hour'].map((id) => CompanionUnitTemplateOption.fromJson({ id }))
  const logic = new CompanionOnboardingLogic({
    api,
    clock,
    userManager,
    preferences: memoryPreferences(),
    unitTemplates: { fetchIfNeeded: async () => units, refresh: async () => units, getAll: () => units },
    ...parts,
  })
  logic.open()
  return { logic, http, userManager, clock }
}
