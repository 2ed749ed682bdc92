import type { CompanionSkill } from './companions'

/** A skill as it begins. Its id allows a companion each skill of the catalogue once. */
export const newSkill = (userId: string, skillId: string): CompanionSkill => ({
  id: `${userId}-${skillId}`,
  userId,
  skillId,
  isOnShelf: true,
  acceptsOrders: true,
  reviewStatus: 'DRAFT',
  reviewRemark: '',
  submittedAt: 0,
  approvedAt: 0,
  orderCount: 0,
})
