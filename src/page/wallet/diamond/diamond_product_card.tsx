import { Radio } from '../../../lib_base/widgets/basic/choices'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import type { DiamondRechargeProductItem } from '../../../model/wallet/diamond_wallet_models'
import css from './diamond_product_card.module.css'

interface DiamondProductCardProps {
  readonly product: DiamondRechargeProductItem
  readonly isSelected: boolean
  readonly onTap: () => void
}

export function DiamondProductCard({ product, isSelected, onTap }: DiamondProductCardProps) {
  const { productId, diamondAmount, priceYuanText, tagText, tagType, isFirstRechargeOffer } = product
  const isFirst = isFirstRechargeOffer || tagType.toUpperCase() === 'FIRST_RECHARGE'
  return (
    <Radio
      class={css.card}
      isSelected={isSelected}
      data-ink=""
      data-key={`diamond_wallet_product_${productId}`}
      onClick={() => onTap()}
    >
      {tagText !== '' && (
        <span
          class={css.tag}
          data-first={isFirst || undefined}
          data-key={`diamond_wallet_product_tag_${productId}`}
        >
          {tagText}
        </span>
      )}
      <span class={css.amount}>
        <LoadAssetImage
          url="assets/wallet/diamond_icon.png"
          width={22}
          height={22}
          dataKey={`diamond_wallet_product_icon_${productId}`}
        />
        <b>{diamondAmount}</b>
      </span>
      <span class={css.price}>¥{priceYuanText}</span>
    </Radio>
  )
}
