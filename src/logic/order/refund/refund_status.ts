import { localDateTimeText, parseDateTime } from '../../../lib_base/util/date_time'
import type {
  OrderDetailResp,
  OrderRefundInfoResp,
  OrderRefundProcessStatus,
} from '../../../model/order/order_detail_models'
import { serverTime } from '../../../service/system/server_time'

interface RefundStatus {
  readonly title: string
  readonly description: string
}

interface RefundProcess {
  /** Whether an answer is awaited, and how it was settled. Of some nobody can say. */
  readonly phase: 'awaited' | 'refused' | 'settled' | 'unclear'
  /** In words for the one who asked for it, and for the other one. */
  readonly applicant: RefundStatus
  readonly other: RefundStatus
}

const forBoth = (title: string, description: string) => {
  const status = { title, description }
  return { applicant: status, other: status }
}

const unclear: RefundProcess = {
  phase: 'unclear',
  ...forBoth('退款状态更新中', '当前退款状态暂未明确，请稍后刷新页面查看最新结果。'),
}

/** Where a refund stands: all that depends on it is read from here. */
const processes: Readonly<Record<OrderRefundProcessStatus, RefundProcess>> = {
  none: unclear,
  pending: {
    phase: 'awaited',
    applicant: {
      title: '申请退款已提交，等待陪玩师确认',
      description: '24小时内陪玩师没回复，退款将自动生效，金额返回你的账户',
    },
    other: {
      title: '下单用户申请退款，等待你的确认',
      description: '24小时内未处理，退款将自动生效，金额返回对方的账户',
    },
  },
  approved: { phase: 'settled', ...forBoth('退款成功', '退款金额已返回下单用户账户') },
  rejected: {
    phase: 'refused',
    applicant: {
      title: '陪玩师拒绝退款请求',
      description:
        '若对金额有异议可与陪玩师进一步沟通并让陪玩师为您退款，若无法达成一致，可申请客服介入解决。若无处理，订单将在7天后自动完成。',
    },
    other: {
      title: '已拒绝退款请求',
      description: '拒绝后客服可能介入处理，若客服无处理，订单将在7天后自动确认完成',
    },
  },
  closed: { phase: 'settled', ...forBoth('退款已关闭', '退款申请已关闭，若有疑问可联系官方客服。') },
  unknown: unclear,
}

export function refundStatusOf(
  { refund, orderStatus }: Pick<OrderDetailResp, 'refund' | 'orderStatus'>,
  isApplicant: boolean,
): RefundStatus {
  const { processStatus, refundStatus } = refund
  const isPaidBack = orderStatus === 'refunded' || ['partial', 'full'].includes(refundStatus)
  // An order can be paid back without an application, whole or in part.
  const status = processStatus === 'none' && isPaidBack ? 'approved' : processStatus
  return processes[status][isApplicant ? 'applicant' : 'other']
}

/** The other side gave reasons against it, and customer service can be asked. */
export const isRefused = ({ processStatus }: OrderRefundInfoResp): boolean =>
  processes[processStatus].phase === 'refused'

/** When an unanswered refund takes effect. */
export const refundDeadline = ({ processStatus, timeoutAt }: OrderRefundInfoResp): number | undefined =>
  processes[processStatus].phase === 'awaited' ? serverTime(timeoutAt) : undefined

/** The time left until then, but never more than there was when the refund was asked for. */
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
