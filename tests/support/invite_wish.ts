import { Companions } from '../../sandbox/companions/companions'
import type { Sandbox } from '../../sandbox/core/sandbox'
import type { InviteWish } from '../../sandbox/invite_orders/invite_order'
import { menu } from '../../sandbox/invite_orders/menu'

/**
 * Something that everybody who offers the skill may bid on, for the first price on the menu:
 *
 *   const orders = town.sandbox.service(InviteOrders)
 *   learn(town.sandbox, bo.userId, 'canyon')
 *   const { id } = orders.publish(ann.userId, wishFor('canyon', { quantity: 2 }), '')
 *   const bid = orders.bid(id, bo.userId, quickBid)
 *   orders.choose(id, ann.userId, bid.id)
 *
 * `orders.rules = { ...orders.rules, selectTimeoutSeconds: 3 }` lets later ones time out soon.
 */
export function wishFor(skillId: string, changes: Partial<InviteWish> = {}): InviteWish {
  const level = menu.find((skill) => skill.skillId === skillId)?.levelOneOptions[0]
  const service = level?.levelTwoOptions[0]
  const price = service?.priceOptions[0]
  if (!level || !service || !price) throw new Error(`"${skillId}" can’t be asked for`)
  return {
    skillId,
    levelOneId: level.levelOneId,
    levelTwoId: service.levelTwoId,
    priceOptionId: price.id,
    quantity: 1,
    genderRequirement: 'UNLIMITED',
    remark: '',
    couponId: '',
    ...changes,
  }
}

export const quickBid = { type: 'QUICK', message: '', voiceUrl: '', voiceSeconds: 0 } as const

/** Who may answer. */
export const companionsFor = (sandbox: Sandbox, skillId: string): readonly string[] =>
  sandbox
    .service(Companions)
    .publishedSkills()
    .flatMap((skill) => (skill.skillId === skillId ? [skill.userId] : []))

/** Lets a companion answer, too: as good at it as the first who offers it. */
export function learn(sandbox: Sandbox, userId: string, skillId: string): void {
  const companions = sandbox.service(Companions)
  const [companion, skill] = [
    companions.find(userId),
    companions.publishedSkills().find((each) => each.skillId === skillId),
  ]
  if (!companion || !skill || companionsFor(sandbox, skillId).includes(userId)) return
  const id = `${userId}-${skillId}`
  companions.setSkill({ ...skill, id, userId })
  companions.set({ ...companion, companionSkillIds: [...companion.companionSkillIds, id] })
}
