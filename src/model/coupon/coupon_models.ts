import { int, jsonRecord, member, records, text } from '../../lib_base/util/json_record'

export const CouponStatus = {
  available: 'AVAILABLE',
  locked: 'LOCKED',
  used: 'USED',
  expired: 'EXPIRED',
  revoked: 'REVOKED',
} as const
export type CouponStatus = keyof typeof CouponStatus

interface CouponStatusMeaning {
  readonly text: string
  readonly color: string
  /** A "lost" coupon was never used and can't be any more. */
  readonly phase: 'open' | 'used' | 'lost'
}

/** What each status means: whatever depends on a coupon's status is read from here. */
export const couponStatuses: Readonly<Record<CouponStatus, CouponStatusMeaning>> = {
  available: { text: '可用', color: '#23c562', phase: 'open' },
  locked: { text: '已锁定', color: '#ffb500', phase: 'open' },
  used: { text: '已使用', color: '#5a6472', phase: 'used' },
  expired: { text: '已失效', color: '#a9aeb5', phase: 'lost' },
  revoked: { text: '已作废', color: '#eb5545', phase: 'lost' },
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
    if (this.status !== 'used') return `原因：${this.revokeReason || couponStatuses[this.status].text}`
    return `使用时间：${this.usedAt.replace('T', ' ').slice(0, 16) || '--'}`
  }
}

export class CouponPageResp extends jsonRecord({ list: records(CouponListItemResp) }) {}

/** The statuses of coupons that can't be used any more. */
export const pastCouponStatuses: readonly CouponStatus[] = (
  Object.keys(couponStatuses) as CouponStatus[]
).filter((status) => couponStatuses[status].phase !== 'open')

export type CouponHistoryFilter = 'all' | CouponStatus
