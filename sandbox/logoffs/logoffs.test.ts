import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Companions } from '../companions/companions'
import { Posts } from '../posts/posts'
import { Diamonds } from '../wallet/diamonds'
import { Logoffs } from './logoffs'

const DAY = 24 * 3_600_000
let now = Date.UTC(2026, 0, 31, 4)
const backEnd = useBackEnd({ now: () => now })
const { ask } = backEnd
const apply = (as: string) => ask(as, 'POST', '/api/v1/user/logoff/apply', { confirmed: true }).code
const check = (as: string) => ask(as, 'POST', '/api/v1/user/logoff/check').data

const pass = (ms: number) => {
  now += ms
  const { sandbox } = backEnd
  sandbox.world.transaction(() => sandbox.service(Logoffs).keepTime())
}

test('an account that somebody counts on stays; another ends after a week, unless its owner signs in', () => {
  const { sandbox } = backEnd
  const [accounts, companions] = [sandbox.service(Accounts), sandbox.service(Companions)]
  const [companion = ''] = residentIds(accounts)
  const { userId, mobile } = accounts.create({ mobile: '13900000000', nickname: '小北' })
  sandbox.service(Diamonds).add(userId, 5000)
  expect(check(userId)).toEqual({ accessible: true, tips: ['账户内剩余 5000 钻石，注销后无法找回'] })

  const [skill] = companions.publishedSkillsOf(companion)
  const { orderId } = ask(userId, 'POST', '/api/v1/service-orders', {
    companionSkillId: skill?.id,
    serviceItemId: skill?.published.serviceItems[0]?.id,
    quantity: 1,
    clientRequestId: 'one',
  }).data
  for (const id of [userId, companion]) {
    expect(check(id)).toMatchObject({ accessible: false, tips: [expect.stringContaining('订单')] })
    expect(apply(id)).toBe(409)
  }
  expect(ask(userId, 'POST', `/api/v1/service-orders/${orderId}/cancel`, { reason: '不想要了' }).code).toBe(0)

  const signIn = (id: string) => accounts.signIn(accounts.find(id)!, 'phone')
  const { token } = signIn(userId)
  expect([apply(userId), apply(companion)]).toEqual([0, 0])
  pass(60_000)
  expect(accounts.findSession(token)).toBeUndefined()
  pass(6 * DAY)
  signIn(userId)
  const posts = sandbox.service(Posts)
  for (const authorUserId of [userId, companion, companion])
    sandbox.world.transaction(() => posts.publish({ authorUserId, text: '在吗', imageUrls: [], skillId: '' }))
  pass(DAY)
  expect(accounts.findBy('mobile', mobile)?.userId).toBe(userId)
  expect([accounts.find(companion)?.mobile, companions.publishedSkillsOf(companion)]).toEqual(['', []])
  expect([userId, companion].map((id) => posts.by(id).length)).toEqual([1, 0])
})

test('whose account has ended can prove their name for another', () => {
  const accounts = backEnd.sandbox.service(Accounts)
  const [old, next] = [accounts.create({}).userId, accounts.create({}).userId]
  const identity = { certName: '安小然', certNo: '11010119900307111X' }
  const prove = (as: string) => ask(as, 'POST', '/api/v1/real-person-auth/init', identity).code
  expect([prove(old), prove(next), apply(old)]).toEqual([0, 409, 0])
  pass(7 * DAY)
  expect(prove(next)).toBe(0)
})
