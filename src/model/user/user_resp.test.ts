/*
 * Pins down how a user is read from loose JSON, written back, copied, named and merged with a
 * later answer. Nearly every case builds its users through the same reader, so defaults for absent
 * fields are part of what is checked. The merge cases pass a current user, an answer and the name
 * of the caller, and the caller decides which fields of the answer count. Most expectations name
 * just the fields that matter and leave the rest open.
 */
import { expect, test } from 'vitest'
import { mergeUser } from './user_merge'
import { UserResp } from './user_resp'

const read = (json: Record<string, unknown>) => UserResp.fromJson(json)

// Each row pairs raw JSON with the fields it must give. Null under one key lets a later key speak,
// as with user_id and id, but a blank text doesn't: the blank avatarFrame wins over
// avatarFrameUrl. Unknown words fall back to a default, so the role 'other' becomes player.
test.each([
  [{}, { userId: '', needCompleteProfile: true, source: 'local:unknown', hasCurrentIdentityField: false }],
  [{ userId: 1234 }, { userId: '1234' }],
  [{ user_id: null, id: 77 }, { userId: '77' }],
  [{ needCompleteProfile: '' }, { needCompleteProfile: true }],
  [{ need_complete_profile: 'no' }, { needCompleteProfile: false }],
  [{ gender: 2 }, { gender: 'female' }],
  [{ sex: 'female' }, { gender: 'female' }],
  [{ gender: 'M' }, { gender: 'unknown' }],
  [{ roles: ['COMPANION', 'other'] }, { roles: new Set(['companion', 'player']) }],
  [{ roles: ' companion ' }, { roles: new Set(['companion']) }],
  [{ roles: 5 }, { roles: new Set() }],
  [{ loginType: 'phone' }, { loginType: 'mobile' }],
  [{ login_type: 'wechatmp' }, { loginType: 'wechatMp' }],
  [{ loginMethod: 'xyz' }, { loginType: 'anonymous' }],
  [{ currentIdentity: null }, { currentIdentity: 'player', hasCurrentIdentityField: true }],
  [{ currentIdentity: 'COMPANION', hasCurrentIdentityField: 'no' }, { hasCurrentIdentityField: false }],
  [{ photos: ['a', ' ', null, 'b '] }, { photos: ['a', 'b'] }],
  [{ realNameStatus: 'verified' }, { realNameStatus: false }],
  [{ expireAt: 'abc' }, { expireAt: undefined }],
  [{ banInfo: '{"banOrder":true}' }, { banInfo: undefined }],
  [
    { avatarFrame: ' ', avatarFrameUrl: 'x' },
    { avatarFrame: '', avatarFrameSnapshot: undefined },
  ],
])('%j is read as %j', (json, expected) => {
  expect(read(json)).toMatchObject(expected)
})

test('what is written reads the same, with enumerations by their wire values', () => {
  const user = read({
    userId: 'a',
    avatarFrame: 'https://a/f.png',
    chatBubble: { name: 'b', ninePatchConfig: { stretchXStart: '24', contentInsets: { left: '6' } } },
    loginType: 'QQ',
    roles: ['ADMIN'],
    gender: 'MALE',
    banInfo: { ban_order: 1 },
    companionSummary: { canSwitchPanel: 'y', acceptOrderStatus: 'available' },
    profileReview: { avatar: { status: 'pending' } },
    expireAt: '2026-01-02T03:04:05Z',
  })
  const json = user.toJson()
  expect(json).toMatchObject({
    loginType: 'QQ',
    gender: 'MALE',
    roles: ['ADMIN'],
    companionSummary: { applicationStatus: 'NOT_APPLIED', acceptOrderStatus: 'AVAILABLE' },
    profileReview: { hasPending: true, avatar: { contentType: 'AVATAR', status: 'PENDING', pending: true } },
    expireAt: '2026-01-02T03:04:05.000Z',
  })
  // Going through real JSON text shows that nothing depends on a Set or an undefined surviving,
  // since JSON keeps neither.
  expect(read(JSON.parse(JSON.stringify(json)))).toEqual(user)
})

// Passing undefined for banInfo leaves the old value in place, which is why clearing needs a flag.
test('a copy changes what is given; a part becomes none only by its flag, which wins', () => {
  const user = read({ nickname: 'a', companionSummary: {}, banInfo: {} })
  expect(user.copyWith({ nickname: 'b', banInfo: undefined })).toMatchObject({ nickname: 'b', banInfo: {} })
  const { companionSummary } = user
  // The flag and a new value are given together here, and the flag must win.
  expect(user.copyWith({ clearCompanionSummary: true, companionSummary }).companionSummary).toBeUndefined()
})

test('the name shown is the nickname, else the number, else that nobody is there', () => {
  expect(read({ nickname: 'a', mobile: '1' }).displayName).toBe('a')
  expect(read({ nickname: '  ', mobile: '138' }).displayName).toBe('138')
  expect(UserResp.anonymous.displayName).toBe('未登录')
})

test('each kind of answer replaces only what it speaks of', () => {
  const current = read({
    token: 't',
    userId: 'a',
    nickname: 'old',
    photos: ['old'],
    diamonds: 5,
    gender: 'MALE',
    currentIdentity: 'COMPANION',
    companionSummary: { canSwitchPanel: true },
    interestSkillIds: ['1'],
    realNameStatus: true,
    source: 'server',
  })
  // Speaks of two fields only. All others hold the reader's defaults, such as an empty nickname,
  // so a merge that takes too much shows up as lost data.
  const answer = read({ diamonds: 7, needCompleteProfile: false })
  const merged = (caller: Parameters<typeof mergeUser>[2]) => mergeUser(current, answer, caller)
  // Whoever asks, the session's token and user id must survive an answer that lacks them.
  for (const caller of ['account', 'refresh', 'commonSkills', 'profileSetup', 'profileEdit'] as const) {
    expect(merged(caller), caller).toMatchObject({ token: 't', userId: 'a', needCompleteProfile: false })
  }
  expect(merged('account')).toMatchObject({
    nickname: '',
    diamonds: 7,
    gender: 'unknown',
    source: 'local:unknown',
  })
  // A refresh keeps the old nickname and gender where the answer has none, yet takes the absent
  // summary and the default realNameStatus as news.
  expect(merged('refresh')).toMatchObject({
    nickname: 'old',
    diamonds: 7,
    gender: 'male',
    currentIdentity: 'companion',
    companionSummary: undefined,
    realNameStatus: false,
    source: 'server',
  })
  // Setup and edit answers don't speak of the balance, so it stays 5 although the answer says 7.
  expect(merged('profileSetup')).toMatchObject({ diamonds: 5, interestSkillIds: [], realNameStatus: true })
  expect(merged('profileEdit')).toMatchObject({
    nickname: '',
    photos: [],
    interestSkillIds: ['1'],
    diamonds: 5,
  })
  // Compares by identity: the very same summary object has to be carried over, not an equal copy.
  expect(merged('companionOnboarding').companionSummary).toBe(current.companionSummary)
  expect(merged('commonSkills')).toMatchObject({
    nickname: '',
    currentIdentity: 'companion',
    source: 'server',
  })
})

test.each([
  ['introduction', 'introduction', '你好', ''],
  ['photos', 'photo', ['a'], []],
  ['voiceSignatureUrl', 'voiceSignature', '/a.m4a', ''],
] as const)(
  '%s that the user has taken away doesn’t come back once that has been let through',
  (field, part, old, none) => {
    const current = read({ userId: 'a', [field]: old })
    // Merges an answer in which the field is empty and its review has the given status, then
    // returns what is left of that field.
    const after = (status: string) =>
      mergeUser(current, read({ [field]: none, profileReview: { [part]: { status } } }), 'refresh')[field]
    // Once passed, the empty value is final. While the review is pending, the old value stays.
    expect([after('MANUAL_PASSED'), after('AUTO_PASSED'), after('PENDING')]).toEqual([none, none, old])
  },
)
