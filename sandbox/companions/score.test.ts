import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Orders } from '../orders/orders'
import { Companions } from './companions'

let aheadMs = 0
const backEnd = useBackEnd({ now: () => Date.now() + aheadMs })

test('the score follows finished orders and reviews of the last month, skill by skill', () => {
  const { sandbox } = backEnd
  const [me = '', ...buyers] = residentIds(sandbox.service(Accounts))
  const [first, second] = sandbox.service(Companions).skillsOf(me)
  const scoreOf = (companionSkillId = '') =>
    backEnd.ask(me, 'GET', `/api/v1/companions/manage/score?companionSkillId=${companionSkillId}`)
  expect(scoreOf().data.totalScore).toBeGreaterThan(0)
  // By then the earlier orders and reviews no longer count.
  aheadMs = 100 * 86_400_000
  const nothing = { level: 'UNKNOWN', levelText: '暂无数据', score: 0 }
  expect(scoreOf().data).toMatchObject({
    totalScore: 0,
    maxScore: 800,
    metrics: [nothing, nothing, nothing],
  })

  const orders = sandbox.service(Orders)
  for (const [at, buyerId] of [buyers[0], buyers[0], buyers[1], buyers[1]].entries()) {
    // The last one is paid back in part: it doesn't count.
    const isPartly = at === 3
    const skill = first!
    const item = skill.published!.serviceItems[0]!
    const terms = {
      companionId: me,
      companionSkillId: skill.id,
      skillId: skill.skillId,
      serviceItemId: item.id,
      serviceItemName: item.name,
      unitPrice: 30,
      unitName: '局',
      quantity: isPartly ? 2 : 1,
      bonusQuantity: 0,
      payable: 30,
      couponId: '',
    }
    const { id } = orders.open(buyerId!, terms, `request-${at}`)
    orders.accept(id, me)
    if (isPartly) orders.requestRefund(id, me, { units: 1, reason: '', description: '', evidenceUrls: [] })
    orders.requestComplete(id, me)
    orders.confirmComplete(id, buyerId!)
    if (at > 0 && !isPartly) orders.review(id, buyerId!, { rating: at === 1 ? 5 : 2, content: '', tags: [] })
  }
  const values = (data: { metrics: readonly { displayValue: string }[] }) =>
    data.metrics.map(({ displayValue }) => displayValue)
  expect(values(scoreOf().data)).toEqual(['50%', '60钻', '50%'])
  expect(scoreOf(first!.id).data).toMatchObject({
    selectedCompanionSkillId: first!.id,
    totalScore: 250 + 45 + 200,
  })
  expect(values(scoreOf(second!.id).data)).toEqual(['0%', '0钻', '0%'])
  expect(scoreOf('somebody-elses').code).toBe(404)
})
