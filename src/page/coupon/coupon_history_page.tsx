import { definePage } from '../../lib_base/routers/page_entry'
import { Tab, Tabs } from '../../lib_base/widgets/basic/choices'
import { getPageStateView } from '../../lib_base/widgets/state/page_state_view'
import { CouponHistoryLogic } from '../../logic/coupon/coupon_logic'
import {
  type CouponHistoryFilter,
  couponStatuses,
  pastCouponStatuses,
} from '../../model/coupon/coupon_models'
import { CommonAppBar } from '../common/bars/common_app_bar'
import css from './coupon.module.css'
import { CouponCard } from './coupon_card'

export const couponHistoryPage = definePage({
  create: () => new CouponHistoryLogic(),
  view: CouponHistoryPage,
})

const filters: readonly CouponHistoryFilter[] = ['all', ...pastCouponStatuses]

function CouponHistoryPage({ logic }: { readonly logic: CouponHistoryLogic }) {
  const { coupons } = logic
  return (
    <main class={css.page} data-key="coupon_history_page">
      <CommonAppBar title="使用记录" />
      <Tabs class={css.filters}>
        {filters.map((filter) => (
          <Tab
            key={filter}
            class={css.filter}
            data-ink=""
            isSelected={filter === logic.filter}
            data-key={`coupon_history_filter_${filter}`}
            onClick={() => logic.updateFilter(filter)}
          >
            {filter === 'all' ? '全部' : couponStatuses[filter].text}
          </Tab>
        ))}
      </Tabs>
      <div class={css.body}>
        {getPageStateView(
          coupons,
          () => (
            <div class={css.list}>
              {coupons.items.map((coupon) => (
                <article key={coupon.id} data-key={`coupon_history_item_${coupon.id}`}>
                  <CouponCard coupon={coupon} showsStatus />
                  {coupon.historyText !== '' && <p class={css.story}>{coupon.historyText}</p>}
                </article>
              ))}
            </div>
          ),
          { errorActionLabel: '重新加载', errorOnPressed: () => void coupons.load() },
        )}
      </div>
    </main>
  )
}
