import { int, jsonRecord } from '../../lib_base/util/json_record'

/** How many coupons the user can still use. */
export class CouponSummaryResp extends jsonRecord({ availableCount: int() }) {}
