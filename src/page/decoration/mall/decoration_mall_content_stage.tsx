import {
  StateBusyWidget,
  StateEmptyWidget,
  StateErrorWidget,
} from '../../../lib_base/widgets/state/view_state_widget'
import type { DecorationMallTab } from '../../../logic/decoration/decoration_mall_tab'
import type { DecorationMallProduct } from '../../../model/decoration/decoration_mall_product'
import { DecorationMallTabType } from '../../../model/decoration/decoration_mall_tabs'
import css from './decoration_mall_content_stage.module.css'
import { DecorationMallProductGrid } from './decoration_mall_product_grid'

interface DecorationMallContentStageProps {
  readonly tab: DecorationMallTab
  readonly onTap: (product: DecorationMallProduct) => void
  readonly onRetry: () => void
}

/** What a tab sells, or why there is nothing to see. */
export function DecorationMallContentStage({ tab, onTap, onRetry }: DecorationMallContentStageProps) {
  const { errorText, products, selectedProduct, type, viewState } = tab
  const name = DecorationMallTabType[type]
  return (
    <section class={css.stage} data-key={`decoration_content_stage_${name}`}>
      {viewState === 'idle' ? (
        <div class={css.scroll} data-key={`decoration_tab_scroll_${name}`}>
          <DecorationMallProductGrid
            products={products}
            selectedItemId={selectedProduct?.itemId}
            onTap={onTap}
          />
        </div>
      ) : (
        <div class={css.state} data-theme="dark" data-key={`decoration_tab_${viewState}_${name}`}>
          {viewState === 'busy' && <StateBusyWidget />}
          {viewState === 'empty' && (
            <StateEmptyWidget message="当前分类暂无装扮" dataKey="decoration_product_empty_state" />
          )}
          {viewState === 'error' && (
            <StateErrorWidget
              message={errorText || '装扮商城加载失败'}
              actionLabel="重试"
              onPressed={onRetry}
            />
          )}
        </div>
      )}
    </section>
  )
}
