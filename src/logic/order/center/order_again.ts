/*
 * Picks the page on which an order can be placed again. An invite order with a skill goes to the
 * invite form, another order to the confirm page if its fields parse, and the rest end in a toast.
 */
import { openPage } from '../../../lib_base/routers/open_page'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { OrderConfirmRouteArgs } from '../../../model/order/order_confirm_route_args'
import type { OrderListItemResp } from '../../../model/order/order_list_models'

/** Begins an order like that one. What it costs now, the next page asks. */
export async function orderAgain(order: OrderListItemResp): Promise<void> {
  const { skillId, inviteLevelOneId, inviteLevelTwoId } = order
  if (order.sourceType === 'invite' && skillId !== '') {
    await openPage('/invite-order/create', {
      initialSkillId: skillId,
      initialLevelOneId: inviteLevelOneId || undefined,
      initialLevelTwoId: inviteLevelTwoId || undefined,
      source: 'order_center:order_again',
    })
    return
  }
  const { companionUserId, companionSkillId, serviceItemId, companionNickname, companionAvatarUrl } = order
  const args = OrderConfirmRouteArgs.tryParse({
    companionUserId,
    companionSkillId,
    serviceItemId,
    companionNickname,
    companionAvatarUrl,
    serviceOptions: [{ ...order, priceText: order.priceDisplayText }],
  })
  // An invite order without a skill gets this far too, and is refused even if its fields parse.
  if (args && order.sourceType !== 'invite') await openPage('/orders/confirm', args)
  else AppToast.show('订单信息不完整，暂不能再次下单')
}
