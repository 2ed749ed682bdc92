/*
 * Loads the user's coupons into paged lists, one for those still usable and one for the history,
 * whose filter is read anew at each fetch. Both lists start loading when their logic opens.
 */
import { BaseLogic } from '../../lib_base/controller/base_logic'
import { PagedList } from '../../lib_base/controller/paged_list'
import { reactive } from '../../lib_base/controller/reactive'
import type { CouponHistoryFilter } from '../../model/coupon/coupon_models'
import { CouponApiService } from '../../service/coupon/coupon_api_service'

/** The coupons that the user can still use. */
export class CouponListLogic extends BaseLogic {
  readonly #service = new CouponApiService(this.api)
  readonly coupons = new PagedList(this, async () => ({ items: (await this.#service.fetchCoupons()).list }), {
    name: '优惠券列表',
    fallback: '优惠券列表读取失败',
  })

  protected override onInit(): void {
    void this.coupons.load()
  }
}

/** The coupons that are used, or can't be any more. */
export class CouponHistoryLogic extends BaseLogic {
  @reactive accessor filter: CouponHistoryFilter = 'all'
  readonly #service = new CouponApiService(this.api)
  readonly coupons = new PagedList(
    this,
    async () => ({ items: (await this.#service.fetchHistory(this.filter)).list }),
    { name: '优惠券记录', about: () => `filter=${this.filter}`, fallback: '优惠券使用记录读取失败' },
  )

  protected override onInit(): void {
    void this.coupons.load()
  }

  updateFilter(filter: CouponHistoryFilter): void {
    // Choosing the same filter again would empty the list and ask for nothing new.
    if (filter === this.filter) return
    // This has to come before the reload, because the fetch reads the filter from the field.
    this.filter = filter
    this.coupons.clear()
    // An earlier request may still be on its way; its late answer doesn't replace this one.
    void this.coupons.reload()
  }
}
