/*
 * Shows one refund and, on the same page, the form for refusing it. Whether logic.rejection is set
 * decides the title, the content and the footer together, so the three can't disagree. Going back
 * while the form is open closes the form first.
 */
import { useLayoutEffect } from 'preact/hooks'
import type { Route } from '../../../lib_base/routers/route'
import { OrderRefundDetailLogic, rejectReasons } from '../../../logic/order/refund/order_refund_detail_logic'
import { SubmitButton } from '../../common/buttons/submit_button'
import { defineOrderPage } from '../define_order_page'
import { OrderPageFrame } from '../order_page_frame'
import { RefundDetail } from './refund_detail'
import { RefundForm } from './refund_form'

export const orderRefundDetailPage = defineOrderPage({
  create: (args) => new OrderRefundDetailLogic(args),
  view: OrderRefundDetailPage,
  withoutOrder: '退款参数无效',
})

interface Props {
  readonly logic: OrderRefundDetailLogic
  readonly route: Route
}

function OrderRefundDetailPage({ logic, route }: Props) {
  const { rejection, isActing } = logic
  // What interceptBack returns is handed to the hook as its cleanup. The handler reads
  // logic.rejection afresh when it runs, so opening the form doesn't require registering it again.
  useLayoutEffect(
    () =>
      route.interceptBack(() => {
        // Taken before exitRejectForm, because the answer must tell whether the form was open when
        // the user went back.
        const isFillingIn = logic.rejection !== undefined
        logic.exitRejectForm()
        return isFillingIn
      }),
    [logic, route],
  )
  // Without a rejection, bottom is undefined and the frame draws no footer.
  return (
    <OrderPageFrame
      logic={logic}
      onRetry={logic.loadDetail}
      name="order_refund_detail"
      title={rejection ? '拒绝退款' : '退款详情'}
      content={() =>
        rejection ? (
          <RefundForm
            form={rejection}
            reasons={rejectReasons}
            page={route}
            keyPrefix="order_refund_reject"
            isSubmitting={isActing}
          />
        ) : (
          <RefundDetail logic={logic} route={route} />
        )
      }
      bottom={
        rejection && (
          <SubmitButton
            text="拒绝退款"
            isSubmitting={isActing}
            disabled={rejection.evidence.isUploading}
            dataKey="order_refund_reject_submit"
            onSubmit={() => void logic.submitRejectRefund()}
          />
        )
      }
    />
  )
}
