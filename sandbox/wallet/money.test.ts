import { cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Companions } from '../companions/companions'
import { ApiError } from '../core/api'
import { Dice } from '../core/dice'
import type { Sandbox } from '../core/sandbox'
import { Gifts } from '../gifts/gifts'
import { createSandbox } from '../main'
import { Checkout } from '../orders/checkout'
import { Orders } from '../orders/orders'
import { Diamonds } from './diamonds'
import { Income } from './income'
import { Recharges } from './recharges'
import { WithdrawAccounts } from './withdraw_accounts'
import { Withdrawals } from './withdrawals'

const folder = mkdtempSync(join(tmpdir(), 'money-'))
afterAll(() => rmSync(folder, { recursive: true }))

const HOUR = 3_600_000
let now = Date.UTC(2026, 0, 31, 4)
const open = (name: string) => createSandbox({ folder: join(folder, name), now: () => now })

const sumsIn = (sandbox: Sandbox, people: readonly string[]) =>
  people.map((id) => [sandbox.service(Diamonds).balance(id), sandbox.service(Income).balance(id)])

/** A signed account for each. */
function addAccounts(sandbox: Sandbox, people: readonly string[]): void {
  const accounts = sandbox.service(WithdrawAccounts)
  const photos = ['/9j/front', '/9j/back']
  const person = { realName: '安然', mobile: '13800000000', idCard: '11010119900307123X', photos }
  for (const userId of people) {
    const wish = { ...person, type: 'ALIPAY', accountNo: userId, bankName: '', isDefault: true }
    const { id, signToken } = accounts.add(userId, wish)
    accounts.sign(signToken)
    accounts.refresh(userId, id)
  }
}

test('whatever is bought, given, ordered, called off and withdrawn, every sum is right, also after a sudden end', () => {
  const sandbox = open('world')
  const people = residentIds(sandbox.service(Accounts)).slice(0, 6)
  const dice = new Dice(7)
  const [recharges, withdrawals] = [sandbox.service(Recharges), sandbox.service(Withdrawals)]
  sandbox.world.transaction(() => addAccounts(sandbox, people))
  const expected = new Map(people.map((id, at) => [id, [...(sumsIn(sandbox, people)[at] ?? [])]]))
  const done: Record<string, number> = {}
  let requests = 0

  /** Each gives what it should change: whose diamonds, and whose income in fen. */
  type Change = readonly [userId: string, diamonds: number, fen: number]
  const moves: Record<string, (a: string, b: string) => readonly Change[]> = {
    buy(a) {
      const { id } = dice.pick(recharges.offersFor(a))
      const request = `buy-${++requests}`
      const order = recharges.prepare(a, id, 'alipay', request)
      expect(recharges.prepare(a, id, 'alipay', request)).toBe(order)
      if (dice.roll(0, 3) === 0) return []
      recharges.pay(order)
      recharges.pay(recharges.of(a, order.id))
      now += 3_000
      recharges.takeNotices()
      recharges.takeNotices()
      return [[a, order.offer.diamonds + order.offer.gift, 0]]
    },
    give(a, b) {
      const gifts = sandbox.service(Gifts)
      const giftId = dice.pick(gifts.availableIn('OUTSIDE_ROOM')).id
      const wish = { giftId, receiverId: b, quantity: dice.roll(1, 5), giftScene: 'OUTSIDE_ROOM' }
      const request = { ...wish, sourceScene: '', sourceId: '', clientRequestId: `give-${++requests}` }
      const { totalCostDiamond: cost } = gifts.give(a, request).record
      gifts.give(a, request)
      return [
        [a, -cost, 0],
        [b, 0, cost * 7],
      ]
    },
    order(a, b) {
      const [skill] = sandbox.service(Companions).publishedSkillsOf(b)
      const serviceItemId = skill?.published.serviceItems[0]?.id ?? ''
      const wish = { companionSkillId: skill?.id ?? '', serviceItemId, quantity: 2, couponId: '' }
      const { id, payable } = sandbox.service(Checkout).place(a, wish, `order-${++requests}`)
      const orders = sandbox.service(Orders)
      if (dice.roll(0, 1) === 0) {
        orders.cancel(id, a, '其他')
        return []
      }
      orders.accept(id, b)
      orders.requestComplete(id, b)
      orders.confirmComplete(id, a)
      return [
        [a, -payable, 0],
        [b, 0, payable * 7],
      ]
    },
    withdraw(a) {
      const yuan = dice.roll(5, 40)
      const account = sandbox.service(WithdrawAccounts).of(a)[0]
      const { id } = withdrawals.request(a, yuan, account?.id ?? '')
      const isRefused = dice.roll(0, 1) === 0
      if (isRefused) withdrawals.reject(id, '')
      else withdrawals.pay(id)
      expect(() => withdrawals.reject(id, '')).toThrow('已处理')
      return isRefused ? [] : [[a, 0, -yuan * 100]]
    },
  }

  for (let turn = 1; turn <= 600; turn++) {
    const [a = '', b = ''] = dice.shuffle(people)
    const name = dice.pick(Object.keys(moves))
    const isCutOff = dice.roll(0, 5) === 0
    try {
      const changes = sandbox.world.transaction(() => {
        const result = moves[name]?.(a, b) ?? []
        if (isCutOff) throw new ApiError(500, 'cut off')
        return result
      })
      done[name] = (done[name] ?? 0) + 1
      for (const [userId, diamonds, fen] of changes) {
        const [before = 0, fenBefore = 0] = expected.get(userId) ?? []
        expected.set(userId, [before + diamonds, fenBefore + fen])
      }
    } catch (error) {
      if (!(error instanceof ApiError)) throw error
    }
    now += dice.pick([1_000, HOUR, 6 * HOUR])
    expect([turn, name, sumsIn(sandbox, people)]).toEqual([turn, name, [...expected.values()]])
    if (turn % 200 > 0) continue
    // What lies on the disk at this moment is all that a sudden end would leave.
    cpSync(join(folder, 'world'), join(folder, `${turn}`), { recursive: true })
    const found = open(`${turn}`)
    expect(sumsIn(found, people)).toEqual([...expected.values()])
    found.close()
  }
  expect(Object.values(done).every((count) => count > 30)).toBe(true)
  expect([...expected.values()].flat().every((sum) => sum >= 0)).toBe(true)
  sandbox.close()
})

test('nobody reaches what is another’s, nor more than they have', () => {
  const sandbox = open('rights')
  const [recharges, withdrawals] = [sandbox.service(Recharges), sandbox.service(Withdrawals)]
  const [ann = '', bo = ''] = residentIds(sandbox.service(Accounts))
  const [offer] = recharges.offersFor(ann)
  const order = sandbox.world.transaction(() => {
    addAccounts(sandbox, [ann])
    return recharges.prepare(ann, offer?.id ?? '', 'alipay', '')
  })
  const accountId = sandbox.service(WithdrawAccounts).of(ann)[0]?.id ?? ''
  expect(() => recharges.of(bo, order.id)).toThrow('充值订单不存在')
  expect(() => recharges.signed(order.id, '')).toThrow('支付订单不存在')
  expect(() => withdrawals.request(bo, 10, accountId)).toThrow('提现账户不存在')
  expect(() => withdrawals.request(ann, 10, accountId)).toThrow('不能超过可提现金额')
  sandbox.close()
})

test('what comes back from a refused withdrawal isn’t listed as income', () => {
  const sandbox = open('refused')
  const [ann = ''] = residentIds(sandbox.service(Accounts))
  sandbox.world.transaction(() => {
    addAccounts(sandbox, [ann])
    sandbox.service(Income).earn(ann, 1000, { scene: 'GIFT', title: '收到玫瑰', bizId: '1' })
    const withdrawals = sandbox.service(Withdrawals)
    const { id } = withdrawals.request(ann, 10, sandbox.service(WithdrawAccounts).of(ann)[0]?.id ?? '')
    withdrawals.reject(id, '')
  })
  const listed = (filter: string) => {
    const session = { userId: ann, deviceId: '', token: '' }
    const page = sandbox.api.ask(session, 'POST', '/api/v1/wallet/income/records', { filter })
    return (page as { list: { sceneDesc: string }[] }).list.map(({ sceneDesc }) => sceneDesc)
  }
  expect(listed('ALL')).toEqual(['提现退回', '提现到支付宝', '收到玫瑰'])
  expect(listed('INCOME')).toEqual(['收到玫瑰'])
  sandbox.close()
})
