/*
 * Plays one user's youth mode through the API on a clock that the test moves by hand. It covers
 * switching on and off, the limit on wrong passwords, and the desk that lifts the mode.
 */
import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'

let now = Date.now()
const backEnd = useBackEnd({ now: () => now })

test('youth mode goes on with a password, and off with that one only', async () => {
  const accounts = backEnd.sandbox.service(Accounts)
  const { userId } = accounts.create({})
  const submit = (password: unknown) =>
    backEnd.call('POST', '/api/v1/users/youth-mode', { as: userId, body: { password } })
  const stored = () => accounts.find(userId)?.youthModePassword
  const [first, second] = ['a'.repeat(32), 'b'.repeat(32)]
  expect([(await submit('1234')).code, stored()]).toEqual([400, ''])
  expect([(await submit(first)).data, stored()]).toEqual([first, first])
  expect([(await submit(second)).code, stored()]).toEqual([403, first])
  expect([(await submit(first)).data, stored()]).toEqual(['', ''])

  // Lets the one wrong try above expire; otherwise the fifth try below would already meet the
  // limit.
  now += 60_000
  await submit(first)
  for (let tries = 0; tries < 5; tries++) expect((await submit(second)).msg).toBe('密码错误，请重新输入')
  // Even the right password is refused while five faults are fresh.
  expect((await submit(first)).msg).toBe('密码错误次数过多，请1分钟后再试')
  now += 60_000
  expect((await submit(first)).code).toBe(0)

  // The submission before switched the mode off, so this one switches it on for the desk to lift.
  await submit(first)
  await backEnd.call('POST', '/api/sandbox/youth-mode', { body: { user: userId } })
  expect(stored()).toBe('')
})
