/*
 * Lays products out as one radio group and marks the card whose `itemId` equals the selected one.
 * Taps pass straight through to the caller, which owns the selection.
 */
import { Radios } from '../../../lib_base/widgets/basic/choices'
import type { DecorationMallProduct } from '../../../model/decoration/decoration_mall_product'
import { DecorationMallProductCard } from './decoration_mall_product_card'
import css from './decoration_mall_product_grid.module.css'

interface DecorationMallProductGridProps {
  readonly products: readonly DecorationMallProduct[]
  /**
   * Undefined leaves each card unmarked.
   */
  readonly selectedItemId: string | undefined
  readonly onTap: (product: DecorationMallProduct) => void
}

/**
 * The `itemId` is also the key, so it must be unique within the list.
 */
export const DecorationMallProductGrid = (props: DecorationMallProductGridProps) => (
  <Radios class={css.grid} aria-label="装扮" data-key="decoration_product_grid">
    {props.products.map((product) => (
      <DecorationMallProductCard
        key={product.itemId}
        product={product}
        isSelected={product.itemId === props.selectedItemId}
        onTap={props.onTap}
      />
    ))}
  </Radios>
)
