import { int, jsonRecord, member, records, text } from '../../lib_base/util/json_record'

export const CouponStatus = {
  available: 'AVAILABLE',
  locked: 'LOCKED',
  used: 'USED',
  expired: 'EXPIRED',
  revoked: 'REVOKED',
} as const
export type CouponStatus = keyof typeof CouponStatus

export const couponStatusLabels: Readonly<Record<CouponStatus, string>> = {
  available: '可用',
  locked: '已锁定',
  used: '已使用',
  expired: '已失效',
  revoked: '已作废',
}

/** A coupon of the user's own. Times are as the back end writes them. */
export class CouponListItemResp extends jsonRecord({
  id: text(),
  title: text(),
  status: member(CouponStatus, 'available'),
  discountAmountDiamond: int(),
  scopeText: text(),
  expireAt: text(),
  usedAt: text(),
  revokeReason: text(),
}) {
  /** What became of it; empty when nobody knows more than its status. */
  get historyText(): string {
    if (this.usedAt === '' && this.revokeReason === '') return ''
    if (this.status !== 'used') return `原因：${this.revokeReason || couponStatusLabels[this.status]}`
    return `使用时间：${this.usedAt.replace('T', ' ').slice(0, 16) || '--'}`
  }
}

export class CouponPageResp extends jsonRecord({ list: records(CouponListItemResp) }) {}

export const couponHistoryFilters = {
  all: ['used', 'expired', 'revoked'],
  used: ['used'],
  expired: ['expired'],
  revoked: ['revoked'],
} as const satisfies Readonly<Record<string, readonly CouponStatus[]>>
export type CouponHistoryFilter = keyof typeof couponHistoryFilters
