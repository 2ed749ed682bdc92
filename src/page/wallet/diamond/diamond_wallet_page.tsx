import { definePage } from '../../../lib_base/routers/page_entry'
import { Radios } from '../../../lib_base/widgets/basic/choices'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { DiamondWalletLogic } from '../../../logic/wallet/diamond_wallet_logic'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { BarEntryButton } from '../../common/buttons/bar_entry_button'
import { DiamondProductCard } from './diamond_product_card'
import { DiamondWalletBottomActionBar } from './diamond_wallet_bottom_bar'
import css from './diamond_wallet_page.module.css'

export const diamondWalletPage = definePage({
  create: () => new DiamondWalletLogic(),
  view: ({ logic }) => <DiamondWalletPage logic={logic} />,
})

interface Props {
  readonly logic: DiamondWalletLogic
}

const DiamondWalletPage = ({ logic }: Props) => (
  <main class={css.page} data-key="diamond_wallet_page">
    <CommonAppBar
      title="钻石"
      backgroundColor="transparent"
      actions={
        logic.pageResp?.recordEntryEnabled && (
          <BarEntryButton
            text="收支记录"
            dataKey="diamond_wallet_record_entry"
            onTap={() => void logic.tapRecordEntry()}
          />
        )
      }
    />
    {getPageStateView(
      logic,
      () => (
        <DiamondWalletContent logic={logic} />
      ),
      {
        emptyMessage: '暂无可用充值档位',
        emptyOnPressed: () => void logic.loadInitial(),
        errorActionLabel: '重新加载',
        errorOnPressed: () => void logic.loadInitial(),
      },
    )}
  </main>
)

const DiamondWalletContent = ({ logic }: Props) => (
  <>
    <div class={css.content}>
      <section class={css.balance} data-key="diamond_wallet_balance_card">
        <span>余额：</span>
        <LoadAssetImage url="assets/wallet/diamond_icon.png" width={22} height={22} />
        <b data-key="diamond_wallet_balance_text">{logic.availableDiamonds}</b>
      </section>
      <h2 class={css.heading} data-key="diamond_wallet_recharge_title">
        钻石充值：
      </h2>
      <Radios class={css.products} aria-label="充值档位" data-key="diamond_wallet_product_grid">
        {logic.pageResp?.rechargeProducts.map((product) => (
          <DiamondProductCard
            key={product.productId}
            product={product}
            isSelected={product.productId === logic.selectedProductId}
            onTap={() => logic.selectProduct(product.productId)}
          />
        ))}
      </Radios>
    </div>
    <DiamondWalletBottomActionBar logic={logic} />
  </>
)
