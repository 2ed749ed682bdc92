/*
 * Draws one product as a choice in a radio group, with its picture or an icon, a tag for its
 * status, its name and a line of further text. The card keeps no state: whether it is selected
 * comes from outside, and a tap hands the whole product back up.
 */
import { Radio } from '../../../lib_base/widgets/basic/choices'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import type {
  DecorationMallItemStatus,
  DecorationMallProduct,
} from '../../../model/decoration/decoration_mall_product'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import css from './decoration_mall_product_grid.module.css'
import { ProductIcon } from './product_icon'

/**
 * A status without an entry, such as `notOwned`, gives undefined. The card then has neither the
 * tag nor the `data-tagged` mark on its picture.
 */
const tags: Readonly<Partial<Record<DecorationMallItemStatus, string>>> = {
  owned: '已拥有',
  using: '使用中',
  expired: '已过期',
}

interface ProductCardProps {
  readonly product: DecorationMallProduct
  readonly isSelected: boolean
  readonly onTap: (product: DecorationMallProduct) => void
}

export function DecorationMallProductCard({ product, isSelected, onTap }: ProductCardProps) {
  const { cardPreviewUrl, itemId, name, status, type } = product
  const tag = tags[status]
  return (
    <Radio
      class={css.card}
      isSelected={isSelected}
      data-key={`decoration_product_${itemId}`}
      onClick={() => onTap(product)}
    >
      <span
        class={css.preview}
        data-frame={type === 'avatarFrame' || undefined}
        data-tagged={tag ? '' : undefined}
        data-key={`decoration_product_preview_${itemId}`}
      >
        {cardPreviewUrl === '' ? (
          <ProductIcon type={type} />
        ) : (
          <HomeNetworkImage
            url={cardPreviewUrl}
            fit="contain"
            placeholderStyle="neutral"
            class={css.picture}
          />
        )}
      </span>
      {tag && (
        <span class={css.tag} data-status={status} data-key={`decoration_status_tag_${itemId}`}>
          {tag}
        </span>
      )}
      <span class={css.words}>
        <span class={css.name}>{name}</span>
        <SecondaryText product={product} />
      </span>
    </Radio>
  )
}

/**
 * The order of the checks matters: whatever isn't `notOwned` shows its own label and never a price
 * or a reason.
 */
function SecondaryText({ product }: Pick<ProductCardProps, 'product'>) {
  const { priceText, purchaseDisabledReason, purchaseEligible, secondaryLabel, status, statusLabel } = product
  if (status !== 'notOwned') return <span class={css.more}>{secondaryLabel || statusLabel}</span>
  // A product that can't be bought but gives no reason goes on to the price line, so the card
  // doesn't end in a blank.
  if (!purchaseEligible && purchaseDisabledReason !== '')
    return <span class={css.more}>{purchaseDisabledReason}</span>
  // A status label that isn't empty takes the place of the price: '' with a price of '100' reads
  // 100.
  return (
    <span class={css.more} data-price="">
      <LoadAssetImage url="assets/wallet/diamond_icon.png" width={14} height={14} />
      {statusLabel || priceText}
    </span>
  )
}
