/*
 * Opens a bottom sheet where the user picks one of a product's purchase options, and gives that
 * option to the caller. Only the confirm button closes the route with a result; the cross and the
 * recharge button bring none. Nothing is bought here: the caller does that once it has the option.
 */
import { useState } from 'preact/hooks'
import type { Route } from '../../../lib_base/routers/route'
import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type {
  DecorationMallProduct,
  DecorationPurchaseOption,
} from '../../../model/decoration/decoration_mall_product'
import { closePath, LineIcon } from '../../common/icons/line_icon'
import css from './decoration_mall_purchase_sheet.module.css'

interface PurchaseSheetArgs {
  readonly product: DecorationMallProduct
  /**
   * Shown as it stood when the sheet was opened. The confirm button doesn't depend on it.
   */
  readonly balance: number
  /**
   * Called only after the sheet has been told to close.
   */
  readonly onRecharge: () => void
}

/** Gives what the user buys; undefined when that is nothing. */
export const showDecorationMallPurchaseSheet = (args: PurchaseSheetArgs) =>
  XDialog.showBottomSheet<DecorationPurchaseOption>({
    barrierLabel: '关闭购买',
    // The route is handed in so that the sheet can close itself and carry the result; the
    // arguments alone give it no way to do so.
    builder: (route) => <PurchaseSheet {...args} route={route} />,
  })

function PurchaseSheet({
  product,
  balance,
  onRecharge,
  route,
}: PurchaseSheetArgs & { readonly route: Route }) {
  // Confirming without touching anything gives the default option. Options are compared by
  // identity below, so the default has to be one of the very objects in `purchaseOptions`: an
  // equal copy would still be returned on confirm, but no option would look selected.
  const [chosen, choose] = useState(product.defaultPurchaseOption)
  return (
    <XBottomDialogSheet
      surfaceKey="decoration_purchase_sheet"
      showDragHandle={false}
      borderRadius="28px 28px 0 0"
      backgroundColor="#13211a"
      headerPadding={{}}
      bodyPadding={{ left: 16, top: 16, right: 16, bottom: 16 }}
      header={
        <div class={css.header}>
          <h2 class={css.name}>{product.name}</h2>
          <button type="button" class={css.close} aria-label="关闭" onClick={() => route.back()}>
            <LineIcon path={closePath} size={22} />
          </button>
        </div>
      }
    >
      <p class={css.label}>选择购买时长</p>
      <Radios class={css.options}>
        {product.purchaseOptions.map((option) => (
          <Radio
            key={option.optionId}
            class={css.option}
            isSelected={option === chosen}
            data-key={`decoration_purchase_option_${option.optionId}`}
            onClick={() => choose(option)}
          >
            <b>{option.durationText}</b>
            <span class={css.price}>
              <LoadAssetImage url="assets/wallet/diamond_icon.png" width={14} height={14} />
              {option.priceDiamonds}
            </span>
          </Radio>
        ))}
      </Radios>
      <div class={css.balance}>
        <div>
          <p class={css.balanceLabel}>账户余额</p>
          <p class={css.amount}>
            <LoadAssetImage url="assets/wallet/diamond_icon.png" width={16} height={16} />
            <b>{balance}</b>
            <button
              type="button"
              class={css.recharge}
              data-key="decoration_recharge_entry"
              onClick={() => {
                // Closing without a value comes first. The caller's wait then ends with nothing to
                // buy, and no sheet with the earlier balance stays open while the user recharges.
                route.close()
                onRecharge()
              }}
            >
              充值
              <LineIcon path="m9 6 6 6-6 6" size={14} />
            </button>
          </p>
        </div>
        <XButton
          variant="custom"
          dataKey="decoration_purchase_confirm"
          text="购买"
          textStyle={{ color: '#ffffff', fontSize: '15px', fontWeight: 600 }}
          backgroundColor="#17a858"
          width={96}
          height={40}
          borderRadius={20}
          onPressed={() => route.close(chosen)}
        />
      </div>
    </XBottomDialogSheet>
  )
}
