/*
 * Reads coupons through two endpoints, the current list and the history, both with one request
 * shape. The public calls choose path, texts and statuses; the private one builds the body and
 * parses the page. Nothing is cached, so a repeated call asks again.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { asRecord } from '../../lib_base/util/json_record'
import {
  type CouponHistoryFilter,
  CouponPageResp,
  CouponStatus,
  pastCouponStatuses,
} from '../../model/coupon/coupon_models'

/** The user's coupons: the newest fifty of each kind. */
export class CouponApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  fetchCoupons = (): Promise<CouponPageResp> =>
    this.#fetch(ApiPaths.coupons.list, '优惠券列表请求', '优惠券列表读取失败')

  fetchHistory = (filter: CouponHistoryFilter): Promise<CouponPageResp> => {
    // 'all' becomes the whole list of past statuses, a single filter a list of one; the names are
    // then mapped to the values the request carries.
    const wanted = filter === 'all' ? pastCouponStatuses : [filter]
    const statuses = wanted.map((status) => CouponStatus[status])
    return this.#fetch(ApiPaths.coupons.history, '优惠券记录请求', '优惠券使用记录读取失败', statuses)
  }

  /**
   * Without statuses the key is left out of the body instead of being sent as an empty list. The
   * page is fixed at 1, so callers can't reach beyond the first fifty.
   */
  #fetch(
    path: string,
    name: string,
    fallback: string,
    statuses: readonly string[] = [],
  ): Promise<CouponPageResp> {
    return answerOf(this.api, {
      method: 'post',
      name,
      about: `statuses=${statuses}`,
      path,
      data: { page: 1, pageSize: 50, ...(statuses.length > 0 && { statuses }) },
      parser: asRecord(CouponPageResp),
      describe: ({ list }) => `count=${list.length}`,
      fallback,
    })
  }
}
