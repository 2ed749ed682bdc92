import { useState } from 'preact/hooks'
import type { Route } from '../../../lib_base/routers/route'
import { useRoute } from '../../../lib_base/routers/route_context'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { Wheel, Wheels } from '../../../lib_base/widgets/wheel/wheel'
import {
  cancelReasons,
  type OrderCancelFormData,
  OrderCancelReason,
} from '../../../model/order/order_cancel_form'
import { SheetHeader } from './sheet_header'

interface OrderReasonOptions {
  /** For assistive technology only. */
  readonly title: string
  readonly reasons: readonly string[]
  /** The reason to start on; the first one when it is none of them. */
  readonly selected?: string
  readonly keyPrefix: string
  /** The page that asks; the top one when left out. */
  readonly page?: Route
}

/** Lets the user pick one of a few reasons. Nothing when they leave without one. */
export const showOrderRefundReasonPicker = ({ page, ...options }: OrderReasonOptions) =>
  XDialog.showBottomSheet<string>({ page, builder: () => <OrderReasonSheet {...options} /> })

/** Asks why an order is to be cancelled. For a companion the sheet starts with their being busy. */
export async function showOrderCancelReasonSheet(
  isCompanion: boolean,
  page?: Route,
): Promise<OrderCancelFormData | undefined> {
  const picked = await showOrderRefundReasonPicker({
    title: '取消订单',
    reasons: cancelReasons,
    selected: isCompanion ? OrderCancelReason.companionUnavailable : OrderCancelReason.noNeedOrder,
    keyPrefix: 'order_center_cancel',
    page,
  })
  const names = Object.keys(OrderCancelReason) as OrderCancelReason[]
  const reason = names.find((name) => OrderCancelReason[name] === picked)
  return reason && { reason, customText: '' }
}

function OrderReasonSheet({ title, reasons, selected = '', keyPrefix }: Omit<OrderReasonOptions, 'page'>) {
  const route = useRoute()
  const [middle, setMiddle] = useState(() => Math.max(0, reasons.indexOf(selected)))
  const reason = reasons[middle]
  return (
    <XBottomDialogSheet
      surfaceKey={`${keyPrefix}_sheet`}
      showDragHandle={false}
      headerPadding={{}}
      header={
        <SheetHeader
          canCancel
          keyPrefix={keyPrefix}
          disabled={!reason?.trim()}
          onConfirm={() => route?.close(reason)}
        />
      }
    >
      <Wheels>
        <Wheel
          items={reasons}
          selected={middle}
          label={title}
          height={220}
          onTurn={setMiddle}
          dataKey={`${keyPrefix}_wheel`}
          itemKey={(each) => `${keyPrefix}_${each}`}
        />
      </Wheels>
    </XBottomDialogSheet>
  )
}
