import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from './accounts'
import { OutsideLogins } from './outside_logins'

const printed: string[] = []
const backEnd = useBackEnd({ print: (line) => printed.push(line) })

test('a number is bound by who asked for its code, unless it is somebody’s', async () => {
  const accounts = backEnd.sandbox.service(Accounts)
  const [ann, bo] = [accounts.create({}).userId, accounts.create({}).userId]
  const mobile = '13900000000'
  const send = (as: string, number = mobile) =>
    backEnd.call('POST', '/api/v1/auth/send-bind-code', { as, body: { mobile: number } })
  const bind = (as: string, path = 'bind-mobile') => {
    const code = /验证码 (\d{4})/.exec(printed.at(-1) ?? '')?.[1]
    return backEnd.call('POST', `/api/v1/users/${path}`, { as, body: { type: 'SMS', mobile, code } })
  }
  expect((await send(ann, '13800000001')).code).toBe(409)
  expect((await send(ann)).code).toBe(0)
  expect((await bind(bo)).code).toBe(400)
  expect((await bind(ann)).data).toBe(mobile)
  expect(accounts.find(ann)?.mobile).toBe(mobile)
  expect((await send(bo)).code).toBe(409)
  expect((await bind(ann, 'change-mobile')).msg).toContain('相同')
})

test('an account elsewhere belongs to one user here, and lets them in from then on', async () => {
  const accounts = backEnd.sandbox.service(Accounts)
  const logins = backEnd.sandbox.service(OutsideLogins)
  const [ann, bo] = [accounts.create({}).userId, accounts.create({}).userId]
  const person = logins.accountsAt('qq').at(-1)!
  const proof = () => ({ accessToken: logins.grant('qq', person), openId: person.id })
  const bind = (as: string, body: object) =>
    backEnd.call('POST', '/api/v1/users/bind-third-party', { as, body: { type: 'QQ', ...body } })
  expect((await bind(ann, { ...proof(), openId: 'somebody else' })).code).toBe(400)
  expect((await bind(ann, { ...proof(), type: 'APPLE' })).code).toBe(400)
  expect((await bind(ann, proof())).data).toBe(person.id)
  expect((await bind(bo, proof())).code).toBe(409)
  const body = { deviceId: 'phone', ...proof() }
  expect((await backEnd.call('POST', '/api/v1/auth/login/qq', { body })).data.userId).toBe(ann)
})

test('the other platform tells who one is there to the app of the same phone, and to no page beside it', async () => {
  const { sandbox, origin } = backEnd
  const asked = (app: string) => fetch(`http://localhost:${sandbox.webPort}/outside/qq?app=${app}`)
  expect(await (await fetch(`${origin}/outside/qq`)).text()).toContain('授权登录')
  for (const app of ['http://localhost:9999', origin.replace('localhost', '127.0.0.1'), `${origin}/x`])
    expect((await asked(app)).ok, app).toBe(false)
})
