import type { ComponentChild } from 'preact'
import type { BaseLogic } from '../../lib_base/controller/base_logic'
import { getPageStateView } from '../../lib_base/widgets/state/page_state_view'
import { CommonAppBar, type CommonAppBarProps } from '../common/bars/common_app_bar'
import css from './order_page_frame.module.css'

interface OrderPageFrameProps extends Pick<CommonAppBarProps, 'title' | 'actions' | 'backButtonKey'> {
  readonly logic: BaseLogic
  /** "order_refund_apply" gives "order_refund_apply_page". */
  readonly name: string
  readonly content: () => ComponentChild
  /** Loads the page again. */
  readonly onRetry: () => unknown
  /** A button that stays in sight. */
  readonly bottom?: ComponentChild
}

/** A page about one order, or what stands there until that is loaded. */
export const OrderPageFrame = ({
  logic,
  name,
  content,
  onRetry,
  bottom,
  title,
  ...bar
}: OrderPageFrameProps) => (
  <main class={css.page} data-key={`${name}_page`}>
    <CommonAppBar
      appBarKey={`${name}_app_bar`}
      backButtonKey={`${name}_back`}
      title={<span data-key={`${name}_title`}>{title}</span>}
      {...bar}
    />
    <div class={css.body}>
      {getPageStateView(logic, content, {
        errorActionLabel: '重新加载',
        errorOnPressed: () => void onRetry(),
      })}
    </div>
    {bottom && <footer class={css.bottom}>{bottom}</footer>}
  </main>
)
