import type { ComponentChild } from 'preact'
import { XButton } from '../../lib_base/widgets/basic/x_button'
import { getPageStateView } from '../../lib_base/widgets/state/page_state_view'
import type { ServiceOrderLogic } from '../../logic/order/service_order_logic'
import { CommonAppBar, type CommonAppBarProps } from '../common/bars/common_app_bar'
import css from './order_page_frame.module.css'

interface OrderPageFrameProps extends Pick<CommonAppBarProps, 'title' | 'actions'> {
  readonly logic: ServiceOrderLogic
  /** "order_refund_apply" gives "order_refund_apply_page". */
  readonly name: string
  readonly content: () => ComponentChild
  readonly bottom?: ComponentChild
}

/** A page about one order, or what stands there until that is loaded. */
export const OrderPageFrame = ({ logic, name, content, bottom, ...bar }: OrderPageFrameProps) => (
  <main class={css.page} data-key={`${name}_page`}>
    <CommonAppBar {...bar} appBarKey={`${name}_app_bar`} backButtonKey={`${name}_back`} />
    <div class={css.body}>
      {getPageStateView(logic, content, { errorOnPressed: () => void logic.loadDetail() })}
    </div>
    {bottom}
  </main>
)

interface SubmitBarProps {
  readonly text: string
  readonly isSubmitting: boolean
  readonly disabled: boolean
  readonly dataKey: string
  readonly onSubmit: () => void
}

/** Sends what a page has filled in. */
export const SubmitBar = ({ text, isSubmitting, disabled, dataKey, onSubmit }: SubmitBarProps) => (
  <footer class={css.bottom}>
    <XButton
      variant="primaryGradient"
      width="100%"
      text={isSubmitting ? '提交中...' : text}
      disabled={isSubmitting || disabled}
      dataKey={dataKey}
      onPressed={onSubmit}
    />
  </footer>
)
