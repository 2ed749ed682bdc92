import { Accounts } from '../accounts/accounts'
import { Companions, type PublishedSkill } from '../companions/companions'
import type { Sandbox } from '../core/sandbox'
import { Blacklist } from '../im/blacklist'
import { findSkill } from '../skills/catalogue'
import { type InviteOrder, isOpenInvite } from './invite_order'

/** What a companion offers of the kind that an order asks for. */
export const skillFor = (
  sandbox: Sandbox,
  { skillId }: InviteOrder,
  userId: string,
): PublishedSkill | undefined =>
  sandbox
    .service(Companions)
    .publishedSkillsOf(userId)
    .find((skill) => skill.skillId === skillId)

/** Why an order isn't for somebody; undefined when it is. */
export function misfitOf(sandbox: Sandbox, order: InviteOrder, userId: string): string | undefined {
  const blacklist = sandbox.service(Blacklist)
  const { genderRequirement, levelOneId } = order
  const skill = skillFor(sandbox, order, userId)
  if (sandbox.service(Companions).find(userId)?.applicationStatus !== 'APPROVED')
    return '成为陪玩师后才能抢单'
  if (!skill) return '你还没有上架这项技能'
  if (
    genderRequirement !== 'UNLIMITED' &&
    sandbox.service(Accounts).find(userId)?.gender !== genderRequirement
  )
    return `发单人想找${genderRequirement === 'MALE' ? '男生' : '女生'}`
  if (!isGoodEnough(order.skillId, skill.published.levelId, levelOneId)) return '与发单人的要求不符'
  if (blacklist.parts(order.userId, userId)) return '暂时无法抢这个约单'
  return undefined
}

/** Ranks go up; of voices one is not better than another. */
function isGoodEnough(skillId: string, own: string, wanted: string): boolean {
  const levels = findSkill(skillId)?.levels ?? []
  const at = (id: string) => levels.findIndex((level) => level.id === id)
  return levels[at(wanted)]?.genderScope === 'ALL' ? at(own) >= at(wanted) : own === wanted
}

export const bidOf = ({ bids }: InviteOrder, userId: string) =>
  bids.find(({ companionId }) => companionId === userId)

/** Why somebody can't bid now; undefined when they can. */
export function blockReasonOf(sandbox: Sandbox, order: InviteOrder, userId: string): string | undefined {
  if (order.userId === userId) return '不能抢自己的约单'
  if (!isOpenInvite(order)) return '该约单已结束'
  if (bidOf(order, userId)) return '已抢过该约单'
  const skill = skillFor(sandbox, order, userId)
  const canServe = skill && sandbox.service(Companions).canOrder(skill)
  return misfitOf(sandbox, order, userId) ?? (canServe ? undefined : '打开接单开关后才能抢单')
}
