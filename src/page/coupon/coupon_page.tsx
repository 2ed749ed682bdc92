import { openPage } from '../../lib_base/routers/open_page'
import { definePage } from '../../lib_base/routers/page_entry'
import { getPageStateView } from '../../lib_base/widgets/state/page_state_view'
import { CouponListLogic } from '../../logic/coupon/coupon_logic'
import { CommonAppBar } from '../common/bars/common_app_bar'
import { BarEntryButton } from '../common/buttons/bar_entry_button'
import css from './coupon.module.css'
import { CouponCard } from './coupon_card'

export const couponPage = definePage({
  create: () => new CouponListLogic(),
  view: ({ logic: { coupons } }) => (
    <main class={css.page} data-key="coupon_page">
      <CommonAppBar
        title="优惠券"
        actions={
          <BarEntryButton
            text="使用记录"
            dataKey="coupon_history_entry_button"
            onTap={() => void openPage('/coupon/history')}
          />
        }
      />
      <div class={css.body}>
        {getPageStateView(
          coupons,
          () => (
            <div class={css.list}>
              {coupons.items.map((coupon) => (
                <CouponCard key={coupon.id} coupon={coupon} />
              ))}
            </div>
          ),
          { errorActionLabel: '重新加载', errorOnPressed: () => void coupons.load() },
        )}
      </div>
    </main>
  ),
})
