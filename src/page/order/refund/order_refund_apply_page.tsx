/*
 * Shows the page on which a refund for an order is applied for. OrderRefundApplyLogic holds the
 * order, the form, the quantity and the amount; the components here only read from it and pass
 * changes back. OrderPageFrame supplies the bar, the loading and error states and the footer,
 * while RefundForm draws the fields shared with the refusal form.
 */
import type { Route } from '../../../lib_base/routers/route'
import { StateEmptyWidget } from '../../../lib_base/widgets/state/view_state_widget'
import { OrderRefundApplyLogic } from '../../../logic/order/refund/order_refund_apply_logic'
import { ExplainButton } from '../../common/buttons/explain_button'
import { SubmitButton } from '../../common/buttons/submit_button'
import { QuantityStepper } from '../../common/quantity/quantity_stepper'
import { defineOrderPage } from '../define_order_page'
import { OrderPageFrame } from '../order_page_frame'
import { showOrderRefundExplanationSheet } from '../sheets/order_refund_explanation_sheet'
import { RefundForm } from './refund_form'
import css from './refund_form.module.css'

export const orderRefundApplyPage = defineOrderPage({
  // The logic gets the route besides the arguments, unlike that of the refund's detail page.
  create: (args, route) => new OrderRefundApplyLogic(args, route),
  view: OrderRefundApplyPage,
  withoutOrder: '退款参数无效',
})

interface Props {
  readonly logic: OrderRefundApplyLogic
  readonly route: Route
}

function OrderRefundApplyPage({ logic, route }: Props) {
  // Submitting is held back while pictures upload.
  const { isUploading } = logic.form.evidence
  // loadDetail is passed without its object and later called as a plain function, so it has to
  // keep its own `this`. Unlike content, bottom is worked out on every render, whatever the
  // loading state, so canApply must have an answer before the order is there.
  return (
    <OrderPageFrame
      logic={logic}
      onRetry={logic.loadDetail}
      name="order_refund_apply"
      title="订单退款"
      actions={
        <ExplainButton
          dataKey="order_refund_apply_help_button"
          onTap={() => void showOrderRefundExplanationSheet(logic.isCompanionActor)}
        />
      }
      content={() =>
        logic.canApply ? (
          <Form logic={logic} route={route} />
        ) : (
          <StateEmptyWidget message="当前订单不可申请退款" dataKey="order_refund_apply_invalid_state" />
        )
      }
      bottom={
        logic.canApply && (
          <SubmitButton
            text="申请退款"
            isSubmitting={logic.isSubmitted}
            disabled={isUploading}
            dataKey="order_refund_apply_submit"
            onSubmit={() => void logic.submit()}
          />
        )
      }
    />
  )
}

/**
 * The two cards are passed as children and so stand above the reason. Both numbers come from the
 * logic: a tap on the stepper goes to updateQuantity, and the amount is read back rather than
 * computed here.
 */
const Form = ({ logic, route }: Props) => (
  <RefundForm
    form={logic.form}
    reasons={logic.reasonOptions}
    page={route}
    keyPrefix="order_refund_apply"
    isSubmitting={logic.isSubmitted}
  >
    <div class={css.card} data-key="order_refund_apply_quantity_card">
      退款单数
      <QuantityStepper
        quantity={logic.quantity}
        max={logic.maxRefundQuantity}
        keyPrefix="order_refund_apply_quantity"
        keyNames={['minus', 'text', 'plus']}
        onChange={(quantity) => logic.updateQuantity(quantity)}
      />
    </div>
    <div class={css.card} data-key="order_refund_apply_amount_card">
      退款金额
      <strong data-key="order_refund_apply_amount_text">{logic.refundAmountDiamond}</strong>
    </div>
  </RefundForm>
)
