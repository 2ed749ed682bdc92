import { expect, test } from 'vitest'
import { Sandbox } from '../core/sandbox'
import { Accounts } from './accounts'
import { install } from './feature'
import { SmsCodes } from './sms_codes'

function town() {
  const printed: string[] = []
  const clock = { now: 1_000_000 }
  const sandbox = new Sandbox(
    { accounts: { install } },
    { now: () => clock.now, print: (line) => printed.push(line) },
  )
  const lastCode = () => /验证码 (\d{4})/.exec(printed.at(-1) ?? '')?.[1] ?? ''
  return { accounts: sandbox.service(Accounts), codes: sandbox.service(SmsCodes), clock, lastCode }
}

test('a code serves once, for its number and purpose, for five minutes and five tries, one a minute', () => {
  const { codes, clock, lastCode } = town()
  const mobile = '13900000000'
  codes.send(mobile, 'LOGIN')
  const code = lastCode()
  expect(() => codes.send(mobile, 'LOGIN')).toThrow('过于频繁')
  expect(() => codes.check(mobile, 'BIND', code)).toThrow('已过期')
  codes.check(mobile, 'LOGIN', code)
  expect(() => codes.check(mobile, 'LOGIN', code)).toThrow('已过期')

  clock.now += 60_000
  codes.send(mobile, 'LOGIN')
  for (let tries = 0; tries < 5; tries++)
    expect(() => codes.check(mobile, 'LOGIN', 'none')).toThrow('验证码错误')
  expect(() => codes.check(mobile, 'LOGIN', lastCode())).toThrow('次数过多')

  clock.now += 60_000
  codes.send(mobile, 'LOGIN')
  clock.now += 5 * 60_000
  expect(() => codes.check(mobile, 'LOGIN', lastCode())).toThrow('已过期')
})

test('a number gets one code a minute to bind it, whoever asks; it serves who asked, and signing in goes on', () => {
  const { codes, lastCode } = town()
  const mobile = '13900000000'
  codes.send(mobile, 'BIND', 'ann')
  const code = lastCode()
  expect(() => codes.send(mobile, 'BIND', 'bo')).toThrow('过于频繁')
  expect(() => codes.check(mobile, 'BIND', code, 'bo')).toThrow('已过期')
  codes.check(mobile, 'BIND', code, 'ann')
  codes.send(mobile, 'LOGIN')
})

test('a sign-in on another device ends the first session and says so; on the same device only the token is new', () => {
  const { accounts } = town()
  const account = accounts.create({ mobile: '13900000000' })
  const ended: string[] = []
  accounts.changed.listen(({ endedSession }) => endedSession && ended.push(endedSession.deviceId))
  const first = accounts.signIn(account, 'one')
  const again = accounts.signIn(account, 'one')
  expect([accounts.findSession(first.token), ended]).toEqual([undefined, []])
  const second = accounts.signIn(account, 'two')
  expect([accounts.findSession(again.token), ended]).toEqual([undefined, ['one']])
  expect(accounts.findSession(second.token)?.userId).toBe(account.userId)
})

test('a refresh makes the old IM token void', () => {
  const { accounts } = town()
  const session = accounts.signIn(accounts.create({}), 'one')
  const imToken = () => (accounts.profile(session.userId, session) as { imToken: string }).imToken
  const old = imToken()
  accounts.refreshImToken(session.token)
  expect(accounts.findByImToken(old)).toBeUndefined()
  expect(accounts.findByImToken(imToken())?.userId).toBe(session.userId)
})
