import type { Sandbox } from '../core/sandbox'
import { type Order, refundedUnits } from '../orders/order'
import { Orders } from '../orders/orders'
import { findSkill } from '../skills/catalogue'
import type { CompanionSkill } from './companions'
import { OwnSkills } from './own_skills'
import { Reviews } from './reviews'

const PERIOD_DAYS = 30
const DAY = 86_400_000

/** What each side of a companion's work can add to the score, and when it is as good as it gets. */
const goals = {
  returnRate: { points: 250, best: 0.5 },
  avgReturnAmount: { points: 150, best: 200 },
  goodReviewRate: { points: 400, best: 1 },
}

/** How well a companion has worked lately: with all skills, or with one. */
export function showScore(sandbox: Sandbox, userId: string, companionSkillId = ''): object {
  const ownSkills = sandbox.service(OwnSkills)
  if (companionSkillId !== '') ownSkills.find(userId, companionSkillId)
  const since = sandbox.now() - PERIOD_DAYS * DAY
  const isMeant = (work: { readonly companionSkillId: string }) =>
    companionSkillId === '' || work.companionSkillId === companionSkillId
  const orders = sandbox
    .service(Orders)
    .of(userId, 'companion')
    // As companions are told, an order that was paid back in part doesn't count.
    .filter((order) => isMeant(order) && completedAt(order) >= since && refundedUnits(order) === 0)
  const reviews = sandbox
    .service(Reviews)
    .of(userId)
    .filter((review) => isMeant(review) && review.createdAt >= since)

  const returning = orders.filter(
    (order) => orders.filter(({ buyerId }) => buyerId === order.buyerId).length > 1,
  )
  const [buyers, returned] = [orders, returning].map(
    (some) => new Set(some.map(({ buyerId }) => buyerId)).size,
  ) as [number, number]
  const returnAmount = returning.reduce((sum, each) => sum + each.payable, 0)
  const good = reviews.filter(({ score }) => score >= 4)
  const [returnRate, average, goodRate] = [
    share(returned, buyers),
    Math.round(share(returnAmount, returned)),
    share(good.length, reviews.length),
  ]
  const metrics = [
    {
      type: 'RETURN_RATE',
      title: '复购率',
      displayValue: percent(returnRate),
      ...grade(goals.returnRate, returnRate, buyers),
      description: `近${PERIOD_DAYS}天内，下单两次及以上的用户占比`,
      details: [detail('下单用户', buyers), detail('复购用户', returned)],
    },
    {
      type: 'AVG_RETURN_AMOUNT',
      title: '复购人均消费',
      displayValue: `${average}钻`,
      ...grade(goals.avgReturnAmount, average, returned),
      description: `近${PERIOD_DAYS}天内，复购用户平均每人的订单金额`,
      details: [],
    },
    {
      type: 'GOOD_REVIEW_RATE',
      title: '好评率',
      displayValue: percent(goodRate),
      ...grade(goals.goodReviewRate, goodRate, reviews.length),
      description: `近${PERIOD_DAYS}天内，4星及以上的评价占比`,
      details: [detail('收到评价', reviews.length), detail('好评', good.length)],
    },
  ]
  const totalScore = metrics.reduce((sum, { score }) => sum + score, 0)
  return {
    maxScore: metrics.reduce((sum, { maxScore }) => sum + maxScore, 0),
    totalScore,
    scoreDisplayText: String(totalScore),
    periodDays: PERIOD_DAYS,
    selectedCompanionSkillId: companionSkillId,
    skillOptions: ownSkills.of(userId).filter(isSold).map(showOption),
    metrics,
  }
}

const completedAt = ({ steps }: Order): number => steps.find(({ code }) => code === 'COMPLETED')?.at ?? 0
const isSold = ({ published }: CompanionSkill) => published !== undefined
const share = (part: number, whole: number) => (whole === 0 ? 0 : part / whole)
const percent = (value: number) => `${Math.round(value * 100)}%`
const detail = (label: string, value: number) => ({ label, value: String(value) })

/** `count` says of how many people or reviews the value is; of none there is nothing to grade. */
function grade(
  { points, best }: { readonly points: number; readonly best: number },
  value: number,
  count: number,
) {
  if (count === 0) return { level: 'UNKNOWN', levelText: '暂无数据', score: 0, maxScore: points }
  const reached = Math.min(1, value / best)
  const [level, levelText] =
    reached >= 0.9
      ? ['EXCELLENT', '优秀']
      : reached >= 0.7
        ? ['GOOD', '良好']
        : reached >= 0.4
          ? ['NORMAL', '一般']
          : ['POOR', '待提升']
  return { level, levelText, score: Math.round(points * reached), maxScore: points }
}

function showOption({ id, skillId }: CompanionSkill): object {
  const { name, iconUrl } = findSkill(skillId) ?? {}
  return { companionSkillId: id, catalogSkillId: skillId, skillName: name, iconUrl }
}
