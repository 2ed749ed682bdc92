import { expect, test } from 'vitest'
import { createSandbox } from '../main'
import { Diamonds } from './diamonds'

const wish = { scene: 'INVITE_ORDER', title: '发布约单', bizId: 'invite-1' }
const order = { scene: 'SERVICE_ORDER', title: '预约', bizId: 'order-1' }

test('frozen diamonds can’t be spent, come back once, and every balance is the sum of its entries', () => {
  const sandbox = createSandbox({ now: () => Date.UTC(2026, 0, 31, 18) })
  const diamonds = sandbox.service(Diamonds)
  diamonds.add('ann', 100)
  diamonds.freeze('ann', 70, wish)
  expect(() => diamonds.spend('ann', 31, order)).toThrow('钻石余额不足')
  expect([diamonds.balance('ann'), diamonds.frozenFor('invite-1')]).toEqual([30, 70])

  diamonds.unfreeze('ann', wish)
  diamonds.unfreeze('ann', wish)
  diamonds.spend('ann', 100, order)
  diamonds.refund('ann', 25, order)
  expect([diamonds.balance('ann'), diamonds.frozenFor('invite-1')]).toEqual([25, 0])
  expect(() => diamonds.spend('ann', -5, order)).toThrow('-5')
  expect(() => diamonds.add('ann', 0.5)).toThrow('0.5')
  expect(diamonds.entriesOf('ann').map(({ type, amount }) => [type, amount])).toEqual([
    ['ADD', 100],
    ['FREEZE', -70],
    ['UNFREEZE', 70],
    ['SPEND', -100],
    ['REFUND', 25],
  ])
  expect(diamonds.entriesOf('ann')[0]?.occurredAt).toBe('2026-02-01T02:00:00')
  sandbox.close()
})
