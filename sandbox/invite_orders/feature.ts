import { Accounts } from '../accounts/accounts'
import { localTime } from '../core/local_time'
import { numberedPage } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import { findSkill, groupOf } from '../skills/catalogue'
import { type InviteOrder, InviteOrders } from './invite_orders'

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const orders = sandbox.service(InviteOrders)

  api.user('POST', '/api/v1/invite-orders/list', ({ userId, body }) => {
    const { statuses } = body
    const isWanted = (order: InviteOrder) =>
      !Array.isArray(statuses) || statuses.includes(orders.statusOf(order))
    const page = numberedPage(orders.of(userId).filter(isWanted), body.page, body.pageSize)
    return { ...page, items: page.items.map((order) => showSummary(sandbox, order, userId)) }
  })
}

/** As cards and lists show it to somebody. */
export function showSummary(sandbox: Sandbox, order: InviteOrder, viewerId: string): object {
  const accounts = sandbox.service(Accounts)
  const { vipLevel } = accounts.profile(order.userId) as { readonly vipLevel?: number }
  const skill = findSkill(order.skillId)
  return {
    id: order.id,
    status: sandbox.service(InviteOrders).statusOf(order),
    skillId: order.skillId,
    skillName: skill?.name,
    skillTagLabel: skill?.tagLabel,
    skillCategoryName: groupOf(order.skillId)?.name,
    skillIconUrl: skill?.iconUrl,
    levelOneName: order.levelOneName,
    levelTwoName: order.levelTwoName,
    priceText: `${order.price}钻`,
    quantity: order.quantity,
    genderRequirement: order.genderRequirement,
    remark: order.remark,
    expireAt: localTime(order.expireAt),
    bidCount: 0,
    isMine: order.userId === viewerId,
    requesterUserId: order.userId,
    requesterAvatarUrl: accounts.find(order.userId)?.avatar,
    requesterVipLevel: vipLevel,
  }
}
