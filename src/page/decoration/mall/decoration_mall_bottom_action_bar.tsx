import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { resolvePrimaryAction } from '../../../logic/decoration/decoration_mall_logic'
import type {
  DecorationMallActionType,
  DecorationMallProduct,
} from '../../../model/decoration/decoration_mall_product'
import css from './decoration_mall_bottom_action_bar.module.css'

interface DecorationMallBottomActionBarProps {
  readonly product: DecorationMallProduct | undefined
  readonly hasProducts: boolean
  readonly balance: number
  readonly isBusy: boolean
  readonly onPressed: () => void
}

interface ActionWords {
  readonly button: string
  readonly chip: string
  readonly meta: string
}

const words: Readonly<Record<Exclude<DecorationMallActionType, 'buy'>, ActionWords>> = {
  equip: { button: '穿戴', chip: '已拥有', meta: '已拥有，点击立即穿戴到当前场景' },
  cancel: { button: '取消穿戴', chip: '使用中', meta: '当前已穿戴，点击可恢复默认装扮' },
}

function wordsFor(product: DecorationMallProduct, balance: number): ActionWords {
  const action = resolvePrimaryAction(product)
  if (action === 'buy') return { button: '购买', chip: '待购买', meta: `余额 ${balance} 钻石` }
  if (action) return words[action]
  return {
    button: '暂不可买',
    chip: '未达条件',
    meta: product.purchaseDisabledReason || '当前装扮暂不可购买',
  }
}

/** Says what the selected product is to the user, and does the one thing that can be done with it. */
export function DecorationMallBottomActionBar(props: DecorationMallBottomActionBarProps) {
  const { product, hasProducts, balance, isBusy, onPressed } = props
  const action = product && resolvePrimaryAction(product)
  const said = product && wordsFor(product, balance)
  return (
    <footer class={css.bar} data-busy={isBusy || undefined} data-key="decoration_bottom_action_bar">
      {product && said ? (
        <Summary product={product} action={action} said={said} />
      ) : (
        <div class={css.summary} data-key="decoration_bottom_empty">
          <p class={css.title}>{hasProducts ? '请选择一个装扮' : '当前分类暂无可操作装扮'}</p>
          <p class={css.meta}>
            {hasProducts
              ? '点击上方卡片后，可在这里完成购买或穿戴。'
              : '切换其他分类后，可在这里完成购买或穿戴。'}
          </p>
        </div>
      )}
      <XButton
        variant="custom"
        class={css.button}
        dataKey="decoration_bottom_primary"
        text={said?.button ?? (hasProducts ? '请选择' : '暂无商品')}
        textStyle={{ color: '#ffffff', fontSize: '15px', fontWeight: 600 }}
        backgroundColor="#17a858"
        disabledBackgroundColor="#ffffff3d"
        disabledForegroundColor="#ffffff99"
        height={46}
        borderRadius={23}
        disabled={!action || isBusy}
        onPressed={onPressed}
      />
    </footer>
  )
}

interface SummaryProps {
  readonly product: DecorationMallProduct
  readonly action: DecorationMallActionType | undefined
  readonly said: ActionWords
}

function Summary({ product, action, said }: SummaryProps) {
  return (
    <div class={css.summary} data-key="decoration_bottom_summary">
      <p class={css.first} data-key="decoration_bottom_status_row">
        <b class={css.name} data-key="decoration_bottom_title">
          {product.name}
        </b>
        <span class={css.chip} data-action={action}>
          {said.chip}
        </span>
        <span class={css.tag}>{product.tagText}</span>
      </p>
      <p class={css.second} data-key="decoration_bottom_price_row">
        {action === 'buy' && (
          <span class={css.price} data-key="decoration_bottom_price">
            <LoadAssetImage url="assets/wallet/diamond_icon.png" width={14} height={14} />
            {/* The product's own text tells no price once it has run out. */}
            {product.defaultPurchaseOption?.priceText}
          </span>
        )}
        <span class={css.meta} data-key="decoration_bottom_meta">
          {said.meta}
        </span>
      </p>
    </div>
  )
}
