import type { Account, Accounts } from '../accounts/accounts'
import { residents } from '../accounts/people'
import { Dice } from '../core/dice'
import type { Table } from '../core/table'
import { findSkill, groupOf, levelsFor } from '../skills/catalogue'
import { firstOrderDiscounts, priceTiers } from '../skills/price_tiers'
import { unitTemplates } from '../skills/unit_templates'
import { usualManners, usualServices, usualTiers } from '../skills/usual_services'
import type { Companion, CompanionSkill, ServiceItem, SkillOffer } from './companions'
import { missingSkills } from './missing_skills'
import { newSkill } from './new_skill'
import { sampleVoice } from './sample_voices'

const DAY = 86_400_000

const openings = (name: string) => [
  `${name}随叫随到，今晚有空`,
  `想玩${name}？我来陪你`,
  `${name}老手，新朋友老朋友都欢迎`,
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
  const people = residents.flatMap(({ mobile, skillIds }) => {
    const account = accounts.findBy('mobile', mobile)
    return account ? [{ ...account, skillIds }] : []
  })
  for (const person of people) {
    const { userId, introduction, skillIds } = person
    // More companions have joined lately than long ago.
    const approvedAt = now - Math.ceil(dice.roll(2, 700) ** 2 / 700) * DAY
    for (const [at, skillId] of skillIds.entries()) {
      const skill = settledSkill(dice, person, skillId, approvedAt, at === 0 ? introduction : undefined)
      skills.set(skill.id, skill)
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
  for (const { userId, skillId, levelId } of missingSkills(people, skills.all())) {
    const person = people.find((each) => each.userId === userId)
    const companion = companions.get(userId)
    if (!person || !companion) continue
    const skill = settledSkill(dice, person, skillId, companion.approvedAt, undefined, levelId)
    skills.set(skill.id, skill)
    companions.update(userId, { companionSkillIds: [...companion.companionSkillIds, skill.id] })
  }
}

function settledSkill(
  dice: Dice,
  { userId, gender }: Account,
  skillId: string,
  approvedAt: number,
  opening?: string,
  levelId?: string,
): CompanionSkill {
  const skill = newSkill(userId, skillId)
  const own = offer(dice, skill.id, skillId, gender, levelId)
  const manners = usualManners[groupOf(skillId)?.id ?? ''] ?? []
  return {
    ...skill,
    published: {
      ...own,
      introduction: `${opening ?? own.introduction}。${manners[Number(userId) % manners.length]}`,
      ...sampleVoice(userId, gender),
    },
    reviewStatus: 'NONE',
    submittedAt: approvedAt,
    approvedAt,
    // Skills that residents have learned besides their own have had few orders.
    orderCount: dice.roll(8, levelId ? 90 : 2600),
  }
}

function offer(
  dice: Dice,
  id: string,
  skillId: string,
  gender: string,
  wantedLevelId?: string,
): Omit<SkillOffer, 'voiceUrl' | 'voiceSeconds'> {
  const skill = findSkill(skillId)
  if (!skill) throw new Error(`the catalogue has no skill "${skillId}"`)
  const unitId = unitTemplates.find(({ name }) => name === skill.unit)?.id ?? ''
  const tier = priceTiers.indexOf(dice.pick(usualTiers(skill.unit)))
  const serviceItems = (usualServices[groupOf(skillId)?.id ?? ''] ?? []).flatMap(
    ([name, description], at): readonly ServiceItem[] => {
      const price = priceTiers[tier + at]
      if (!price) return []
      const item = { id: `${id}-${at + 1}`, name, description, unitId }
      return [{ ...item, priceTierId: price.id, unitPrice: price.diamonds }]
    },
  )
  const price = serviceItems[0]?.unitPrice ?? 0
  const discounts = firstOrderDiscounts.filter((discount) => discount < price)
  const usualLevel = dice.pick(levelsFor(skillId, gender))
  const levelId = wantedLevelId ?? usualLevel.id
  return {
    levelId,
    introduction: dice.pick(openings(skill.name)),
    screenshotUrls: [`/media/levels/${levelId}.webp`],
    serviceItems,
    firstOrderDiscount: dice.roll(0, 2) > 0 ? (discounts.at(-1) ?? 0) : 0,
    bonusRules: dice.roll(0, 2) > 0 ? [{ reachCount: dice.roll(3, 5), giftCount: 1 }] : [],
  }
}
