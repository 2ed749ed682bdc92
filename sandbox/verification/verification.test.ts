import { createHmac } from 'node:crypto'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import type { Method } from '../core/api'
import { World } from '../core/world'
import { createSandbox } from '../main'
import { RealPeople } from './real_people'

let aheadMs = 0
const now = Date.UTC(2026, 5, 1)
const backEnd = useBackEnd({ now: () => now + aheadMs })
const newcomer = () => backEnd.sandbox.service(Accounts).create({}).userId
const call = (as: string, method: Method, path: string, body?: object) =>
  backEnd.call(method, `/api/v1/real-person-auth/${path}`, { as, body })
const judge = async (certifyId: string, verdict: string) =>
  (await backEnd.call('POST', '/api/outside/face-check', { body: { certifyId, verdict } })).data?.answer

test('a name is taken once, from adults with a number of their own, and kept only in part', async () => {
  const [ann, bo] = [newcomer(), newcomer()]
  const register = async (as: string, certNo: string, certName = '安小然') =>
    (await call(as, 'POST', 'init', { certName, certNo })).code
  for (const [certNo, code] of [
    ['', 400],
    ['11010119900230123X', 400],
    ['1101011990030712', 400],
    ['110101200806020000', 403],
  ] as const)
    expect(await register(ann, certNo), certNo).toBe(code)
  expect(await register(ann, '110101199003071234', '1')).toBe(400)
  expect((await call(ann, 'GET', 'status')).data).toMatchObject({
    realNameVerified: false,
    authLevel: 'NONE',
  })

  expect(await register(ann, '11010119900307123X')).toBe(0)
  expect(await register(ann, '11010119900307123X')).toBe(1013)
  // The same person by an older number, or with another check digit.
  for (const certNo of ['11010119900307123X', '110101199003071231', '110101900307123'])
    expect(await register(bo, certNo), certNo).toBe(409)
  expect(await register(bo, '110101900307124')).toBe(0)
  expect(await register(newcomer(), '110101199003071240')).toBe(409)
  expect((await call(ann, 'GET', 'status')).data).toMatchObject({
    realNameVerified: true,
    realName: '安**',
    idCard: '1101**********123X',
    authLevel: 'ID2_META',
    faceAuthStatus: 'NONE',
  })
  expect(backEnd.sandbox.service(Accounts).find(ann)?.realNameStatus).toBe(true)

  // Income goes to nobody else.
  const photos = { idCardFrontPic: '/9j/', idCardBackPic: '/9j/' }
  const account = { type: 'ALIPAY', accountNo: 'ann@mail.cn', mobile: '13900000001', ...photos }
  const add = (realName: string, idCard: string) =>
    backEnd.ask(ann, 'POST', '/api/v1/wallet/withdraw/account', { ...account, realName, idCard }).code
  expect(add('张三', '11010119900307123X')).toBe(409)
  expect(add('安小然', '110101199203071234')).toBe(409)
  expect(add('安小然', '11010119900307123x')).toBe(0)
})

test('who was verified when whole numbers were kept is known by every form of theirs', () => {
  const folder = mkdtempSync(join(tmpdir(), 'verification-'))
  const digest = createHmac('sha256', 'key').update('11010119900307123X').digest('hex')
  const world = new World(folder)
  world.value('identity_key', () => 'key')
  world.table('real_people').set('ann', { digest, realName: '阿*******' })
  world.close()
  const sandbox = createSandbox({ folder, print: () => {} })
  const people = sandbox.service(RealPeople)
  const register = (idNumber: string) => people.register('bo', '安然', idNumber)
  try {
    expect(people.isOwnIdentity('ann', '阿依古丽买买提', '11010119900307123x')).toBe(true)
    for (const idNumber of ['11010119900307123X', '110101199003071230', '110101900307123'])
      expect(() => register(idNumber), idNumber).toThrow('已认证其他账号')
  } finally {
    sandbox.close()
    rmSync(folder, { recursive: true })
  }
})

test('a face is checked in one session at a time, and the one that passes counts', async () => {
  const [ann, bo] = [newcomer(), newcomer()]
  const begin = async (forceNewSession = false) =>
    (await call(ann, 'POST', 'face/init', { metaInfo: 'phone', forceNewSession })).data?.certifyId
  expect(await begin()).toBeUndefined()
  await call(ann, 'POST', 'init', { certName: '安然', certNo: '110101199103071234' })

  const first = await begin()
  expect(await begin()).toBe(first)
  expect(await judge(first, 'expire')).toBe('NET_RESPONSE_INVALID')
  expect([await begin(), await judge(first, 'pass')]).toEqual([first, 'NET_RESPONSE_INVALID'])
  const second = await begin(true)
  expect(await judge(second, 'fail')).toContain('"2006"')
  expect((await call(ann, 'GET', 'status')).data).toMatchObject({ faceAuthStatus: 'FAILED', certifyId: '' })

  const old = await begin()
  aheadMs += 31 * 60_000
  expect(await judge(old, 'pass')).toBe('NET_RESPONSE_INVALID')
  const third = await begin(true)
  expect((await call(ann, 'GET', `face/result?certifyId=${third}`)).data.passed).toBe(false)
  expect(await judge(third, 'pass')).toBe('{"code":"1000"}')
  expect((await call(bo, 'GET', `face/result?certifyId=${third}`)).code).toBe(404)
  expect((await call(ann, 'GET', `face/result?certifyId=${third}`)).data).toMatchObject({
    passed: true,
    authLevel: 'ID_PRO',
  })
  expect((await call(ann, 'GET', 'status')).data).toMatchObject({
    authLevel: 'ID_PRO',
    faceAuthStatus: 'SUCCESS',
  })
  expect((await call(ann, 'POST', 'face/init', { metaInfo: 'phone' })).code).toBe(1013)
})
