import { beforeAll, expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'

const now = Date.parse('2026-03-10T00:30:00+08:00')
const backEnd = useBackEnd({ now: () => now })
let as = ''
beforeAll(() => {
  as = backEnd.sandbox.service(Accounts).create({ mobile: '13900000000' }).userId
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
])('%s refuses %o', async (path, body, reason) => {
  expect((await post(path, body)).msg).toContain(reason)
})
