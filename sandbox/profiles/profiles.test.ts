import { writeFileSync } from 'node:fs'
import { beforeAll, expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { Uploads } from '../uploads/uploads'
import { ProfileReviews } from './profile_reviews'

const now = Date.parse('2026-03-10T00:30:00+08:00')
const backEnd = useBackEnd({ now: () => now })
let as = ''
beforeAll(() => {
  as = backEnd.sandbox.service(Accounts).create({ mobile: '13900000000' }).userId
  for (const name of ['avatar.jpg', 'beach.jpg', 'cat.jpg', 'voice.m4a', 'other.m4a'])
    writeFileSync(backEnd.sandbox.service(Uploads).path(name), '')
})
const post = async (path: string, body: object) => backEnd.call('POST', `/api/v1/users/${path}`, { as, body })

test('a profile is complete once gender, birthday, avatar and nickname are there', async () => {
  const [suggestion] = (await backEnd.call('GET', '/api/v1/auth/get-register-info', { as })).data
  const needs = async (path: string, body: object) => (await post(path, body)).data.needCompleteProfile
  expect(await needs('update-basic-info', { gender: 'MALE', birthDate: '2008-03-10' })).toBe(true)
  expect(await needs('update-avatar', { avatar: suggestion.avatar })).toBe(true)
  expect(await needs('update-basic-info', { nickname: suggestion.nickname })).toBe(false)
  const { data } = await post('update-interest-skills', { interestSkillIds: ['sing', 'gone', 'sing'] })
  expect(data).toMatchObject({ gender: 'MALE', nickname: suggestion.nickname, interestSkillIds: ['sing'] })
  const skills = (await backEnd.call('GET', '/api/v1/categories/home-skills', { as })).data
  expect(skills[0].id).toBe('sing')
})

test.each([
  ['update-basic-info', { birthDate: '2008-03-11' }, '未成年'],
  ['update-basic-info', { birthDate: '2001-02-30' }, '生日不正确'],
  ['update-basic-info', { gender: 'FEMALE' }, '性别不可修改'],
  ['update-basic-info', { nickname: ' 晚晚 ' }, '已经有人用了'],
  ['update-basic-info', { nickname: '官方客服' }, '冒充'],
  ['update-avatar', { avatar: 'http://elsewhere.example/a.png' }, '头像地址不正确'],
  ['update-avatar', { avatar: '/uploads/never-sent.png' }, '头像地址不正确'],
])('%s refuses %o', async (path, body, reason) => {
  expect((await post(path, body)).msg).toContain(reason)
})

const photo = (name: string) => `/uploads/${name}.jpg`
const profile = (changes: object = {}) => ({
  photoUrls: ['avatar', 'beach', 'cat'].map(photo),
  nickname: '海盐',
  birthDate: '2000-02-29',
  introduction: '你好',
  voiceSignatureUrl: '/uploads/voice.m4a',
  voiceDurationSeconds: 9,
  ...changes,
})

test('an edited profile shows at once, but for what somebody looks at first', async () => {
  const bo = backEnd.sandbox.service(Accounts).create({ mobile: '13900000001' }).userId
  const seen = async () => (await backEnd.call('GET', `/api/v1/users/${as}/space`, { as: bo })).data.profile
  await post('edit-profile', profile())
  expect(await seen()).toMatchObject({
    nickname: '海盐',
    avatarUrl: expect.stringContaining(photo('avatar')),
    photos: ['beach', 'cat'].map((name) => expect.stringContaining(photo(name))),
    voiceSignatureUrl: expect.stringContaining('/uploads/voice.m4a'),
  })

  const reviews = backEnd.sandbox.service(ProfileReviews)
  reviews.rules.value = { ...reviews.rules.value, nickname: true, photo: true }
  const changed = profile({ nickname: '海风', introduction: '新的', photoUrls: ['avatar', 'cat'].map(photo) })
  const { data } = await post('edit-profile', changed)
  expect(data).toMatchObject({
    nickname: '海盐',
    introduction: '新的',
    profileReview: { nickname: { status: 'PENDING', pending: true }, photo: { pending: true } },
  })
  expect((await post('edit-profile', profile({ nickname: '海浪' }))).msg).toContain('昵称正在审核中')
  // Who leaves alone what is under review may change the rest.
  expect((await post('edit-profile', profile({ introduction: '更新的' }))).code).toBe(0)

  reviews.decide(as, 'nickname', true)
  reviews.decide(as, 'photo', false)
  const { nickname, photos, introduction } = await seen()
  expect([nickname, photos.length, introduction]).toEqual(['海风', 2, '更新的'])
  expect((await backEnd.call('GET', '/api/v1/users/get-info', { as })).data.profileReview).toMatchObject({
    nickname: { status: 'MANUAL_PASSED', pending: false },
    photo: { status: 'MANUAL_REJECTED' },
  })
})

test.each<[object, string]>([
  [{ photoUrls: [] }, '至少上传1张'],
  [{ photoUrls: ['http://elsewhere.example/a.png'] }, '照片地址不正确'],
  [{ introduction: '长'.repeat(201) }, '最多200字'],
  [{ voiceSignatureUrl: '/uploads/other.m4a', voiceDurationSeconds: 6 }, '7-15秒'],
])('an edited profile is checked (%#)', async (changes, reason) => {
  expect((await post('edit-profile', profile(changes))).msg).toContain(reason)
})
