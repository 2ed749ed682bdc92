import type { Accounts } from '../accounts/accounts'
import { residents } from '../accounts/people'
import { Dice } from '../core/dice'
import type { Table } from '../core/table'
import { findSkill, groupOf, levelsFor } from '../skills/catalogue'
import { firstOrderDiscounts, priceTiers } from '../skills/price_tiers'
import { unitTemplates } from '../skills/unit_templates'
import type { Companion, CompanionSkill, ServiceItem, SkillOffer } from './companions'

const DAY = 86_400_000

/** What each unit costs, from and to. */
const prices: Readonly<Record<string, readonly [number, number]>> = {
  局: [12, 39],
  小时: [39, 99],
  半小时: [25, 69],
  场: [59, 129],
  首: [9, 29],
  次: [6, 19],
}

/** Services by the group of their skill, each dearer than the one before. */
const services: Readonly<Record<string, readonly (readonly [name: string, description: string])[]>> = {
  mobile: [
    ['轻松开黑', '不计输赢，全程开麦，开心最重要。'],
    ['认真上分', '按你的位置配合，赢下来才算数。'],
    ['一对一教学', '边打边讲，结束后给你一份小结。'],
  ],
  computer: [
    ['随便玩玩', '缺人就喊我，节奏跟着你走。'],
    ['全力以赴', '报点、指挥、补位都交给我。'],
    ['新手带教', '从设置讲起，听不懂可以一直问。'],
  ],
  table: [
    ['陪玩一局', '规则不熟没关系，开局前先讲一遍。'],
    ['组局带新', '我来叫齐人，你只管入座。'],
  ],
  voice: [
    ['语音陪伴', '想说就说，不想说我们就安静待着。'],
    ['专属时段', '提前约好时间，到点我来找你。'],
  ],
  daily: [
    ['结伴同行', '到点提醒，互相打卡。'],
    ['全程陪伴', '按你的计划来，中途不掉队。'],
  ],
}

const openings = (name: string) => [
  `${name}随叫随到，今晚有空`,
  `想玩${name}？我来陪你`,
  `${name}老手，新朋友首单优惠`,
  `${name}接单中，不满意重来`,
  `认真陪你${name}，全程开麦`,
  `${name}也很拿手，试一次就知道`,
]

/** Every resident can be booked from the start. */
export function settle(
  accounts: Accounts,
  companions: Table<Companion>,
  skills: Table<CompanionSkill>,
  now: number,
): void {
  const dice = new Dice(7)
  for (const { mobile, skillIds } of residents) {
    const account = accounts.findBy('mobile', mobile)
    if (!account) continue
    const { userId, gender, introduction } = account
    // More have come lately than long ago.
    const approvedAt = now - Math.ceil(dice.roll(2, 700) ** 2 / 700) * DAY
    for (const [at, skillId] of skillIds.entries()) {
      const id = `${userId}-${skillId}`
      const own = offer(dice, id, skillId, gender)
      skills.set(id, {
        id,
        userId,
        skillId,
        isOnShelf: true,
        acceptsOrders: true,
        published: at === 0 ? { ...own, introduction } : own,
        reviewStatus: 'NONE',
        reviewRemark: '',
        submittedAt: approvedAt,
        approvedAt,
        orderCount: dice.roll(8, 2600),
      })
    }
    companions.set(userId, {
      userId,
      applicationStatus: 'APPROVED',
      approvedAt,
      acceptsOrders: true,
      showsOnline: true,
      companionSkillIds: skillIds.map((skillId) => `${userId}-${skillId}`),
    })
  }
}

function offer(dice: Dice, id: string, skillId: string, gender: string): SkillOffer {
  const skill = findSkill(skillId)
  if (!skill) throw new Error(`the catalogue has no skill "${skillId}"`)
  const [least, most] = prices[skill.unit] ?? [20, 60]
  const unitId = unitTemplates.find(({ name }) => name === skill.unit)?.id ?? ''
  const tier = priceTiers.indexOf(
    dice.pick(priceTiers.filter(({ diamonds }) => diamonds >= least && diamonds <= most)),
  )
  const serviceItems = (services[groupOf(skillId)?.id ?? ''] ?? []).flatMap(
    ([name, description], at): readonly ServiceItem[] => {
      const price = priceTiers[tier + at]
      if (!price) return []
      const item = { id: `${id}-${at + 1}`, name, description, unitId }
      return [{ ...item, priceTierId: price.id, unitPrice: price.diamonds }]
    },
  )
  const price = serviceItems[0]?.unitPrice ?? 0
  const discounts = firstOrderDiscounts.filter((discount) => discount < price)
  const level = dice.pick(levelsFor(skillId, gender))
  return {
    levelId: level.id,
    introduction: dice.pick(openings(skill.name)),
    screenshotUrls: [`/media/levels/${level.id}.webp`],
    voiceUrl: '',
    voiceSeconds: 0,
    serviceItems,
    firstOrderDiscount: dice.roll(0, 2) > 0 ? (discounts.at(-1) ?? 0) : 0,
    bonusRules: dice.roll(0, 2) > 0 ? [{ reachCount: dice.roll(3, 5), giftCount: 1 }] : [],
  }
}
