import { localDateTimeText, parseDateTime } from '../../../lib_base/util/date_time'
import type { OrderDetailResp, OrderRefundInfoResp } from '../../../model/order/order_detail_models'
import { serverTime } from '../../../service/system/server_time'

interface RefundStatus {
  readonly title: string
  readonly description: string
}

const success = { title: '退款成功', description: '退款金额已返回下单用户账户' }
const unclear = {
  title: '退款状态更新中',
  description: '当前退款状态暂未明确，请稍后刷新页面查看最新结果。',
}

/** Where a refund stands, in words for the one who asked for it or for the other one. */
export function refundStatusOf(
  { refund, orderStatus }: Pick<OrderDetailResp, 'refund' | 'orderStatus'>,
  isApplicant: boolean,
): RefundStatus {
  switch (refund.processStatus) {
    case 'rejected':
      return isApplicant
        ? {
            title: '陪玩师拒绝退款请求',
            description:
              '若对金额有异议可与陪玩师进一步沟通并让陪玩师为您退款，若无法达成一致，可申请客服介入解决。若无处理，订单将在7天后自动完成。',
          }
        : {
            title: '已拒绝退款请求',
            description: '拒绝后客服可能介入处理，若客服无处理，订单将在7天后自动确认完成',
          }
    case 'pending':
      return isApplicant
        ? {
            title: '申请退款已提交，等待陪玩师确认',
            description: '24小时内陪玩师没回复，退款将自动生效，金额返回你的账户',
          }
        : {
            title: '下单用户申请退款，等待你的确认',
            description: '24小时内未处理，退款将自动生效，金额返回对方的账户',
          }
    case 'closed':
      return { title: '退款已关闭', description: '退款申请已关闭，若有疑问可联系官方客服。' }
    case 'approved':
      return success
    case 'none':
      return orderStatus === 'refunded' ? success : unclear
    case 'unknown':
      return unclear
  }
}

/** When an unanswered refund takes effect. */
export const refundDeadline = ({ processStatus, timeoutAt }: OrderRefundInfoResp): number | undefined =>
  processStatus === 'pending' ? serverTime(timeoutAt) : undefined

/** How long that is from now, but never longer than from the application. */
export function countdownText(refund: OrderRefundInfoResp, now: number): string {
  const deadline = refundDeadline(refund)
  if (deadline === undefined) return ''
  const window = deadline - (serverTime(refund.applyTime) ?? -Infinity)
  if (window < 0) return ''
  const minutes = Math.floor(Math.max(0, Math.min(window, deadline - now)) / 60_000)
  return `剩余 ${Math.floor(minutes / 60)} 小时 ${minutes % 60} 分`
}

/** To the second, in the user's own time; one that can't be read stays as it is. */
export function applyTimeText(text: string): string {
  const time = parseDateTime(text)
  return (time ? localDateTimeText(time.ms).slice(0, 19) : text).replace('T', ' ')
}
