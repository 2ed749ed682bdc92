/*
 * Gives samples of the order card in its telling states: an invitation nobody has taken, overlong
 * texts with many buttons, an action under way, and a cancelled order. Each goes through the real
 * fromJson and cardOf, so the samples show what the app would make of such a response. Taps only
 * show a toast.
 */
import type { SampleGroup } from '../../../lib_base/comm/sample'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { cardOf } from '../../../logic/order/center/order_card'
import type { OrderCardActionType } from '../../../model/order/order_card_view_data'
import type { OrderPrimaryTab } from '../../../model/order/order_center_route_args'
import { OrderListItemResp } from '../../../model/order/order_list_models'
import { OrderCenterCard } from './order_center_card'

const Card = (props: { order: object; tab?: OrderPrimaryTab; running?: OrderCardActionType }) => {
  const { order, tab = 'mine', running } = props
  const fields = { id: 7, createTime: '2026-01-31T20:05:09', skillName: '云峡争锋', payableAmountDiamond: 78 }
  // The sample's own fields are spread last and win over the common ones: invite keeps the amount
  // of 78, while crowded replaces it with 128,000.
  return (
    <OrderCenterCard
      card={cardOf(OrderListItemResp.fromJson({ ...fields, ...order }), { tab, filter: 'all' }, running)}
      onAction={({ label }) => AppToast.show(label)}
      onDetail={() => AppToast.show('订单详情')}
    />
  )
}

const invite = { sourceType: 'INVITE', orderStatus: 'PUBLISHED', actions: { canCancel: true } }

/**
 * Both names are too long for one line on purpose, and three actions are allowed at once. It is
 * used twice, the second time with requestComplete running.
 */
const crowded = {
  sourceType: 'DIRECT',
  orderStatus: 'SERVING',
  buyerNickname: '一个把昵称写得很长很长的玩家，长到卡片放不下',
  serviceItemName: '陪你从青铜一路打到王者的超长服务名称',
  payableAmountDiamond: 128_000,
  actions: { canRequestComplete: true, canRequestRefund: true, canRequestSupport: true },
}

export const samples: SampleGroup = {
  title: '订单卡片',
  samples: [
    { name: '还没有人接的约单', view: () => <Card order={invite} /> },
    { name: '名字很长、按钮最多', view: () => <Card tab="companion" order={crowded} /> },
    { name: '正在处理', view: () => <Card tab="companion" order={crowded} running="requestComplete" /> },
    { name: '已取消', view: () => <Card order={{ orderStatus: 'CANCELED', companionNickname: '月亮' }} /> },
  ],
}
