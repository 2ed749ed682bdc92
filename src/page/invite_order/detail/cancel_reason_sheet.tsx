import { useState } from 'preact/hooks'
import type { Route } from '../../../lib_base/routers/route'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { InviteOrderCancelReason } from '../../../model/invite_order/invite_order_models'
import { inviteCancelReasonLabels } from '../../../model/invite_order/invite_order_texts'
import css from './cancel_reason_sheet.module.css'

const reasons = Object.keys(InviteOrderCancelReason) as readonly InviteOrderCancelReason[]

/** Asks why an order is withdrawn. Nothing when the publisher thinks better of it. */
export const showInviteOrderCancelReasonSheet = (page: Route): Promise<InviteOrderCancelReason | undefined> =>
  XDialog.showBottomSheet({
    page,
    barrierLabel: '取消约单',
    builder: (sheet) => <CancelReasonSheet sheet={sheet} />,
  })

function CancelReasonSheet({ sheet }: { readonly sheet: Route }) {
  const [selected, select] = useState<InviteOrderCancelReason>()
  return (
    <XBottomDialogSheet
      surfaceKey="invite_order_cancel_reason_sheet"
      title="取消约单"
      bodyPadding={{ left: 24, top: 18, right: 24 }}
      actions={[
        {
          text: '再想想',
          variant: 'dialogSecondary',
          dataKey: 'invite_order_cancel_reason_cancel_button',
          onPressed: () => sheet.close(),
        },
        {
          text: '确认取消',
          variant: 'dialogPrimary',
          dataKey: 'invite_order_cancel_reason_confirm_button',
          onPressed: () => (selected ? sheet.close(selected) : AppToast.show('请选择取消原因')),
        },
      ]}
    >
      <Radios class={css.reasons} aria-label="取消原因">
        {reasons.map((reason) => (
          <Radio
            key={reason}
            isSelected={reason === selected}
            class={css.reason}
            onClick={() => select(reason)}
          >
            {inviteCancelReasonLabels[reason]}
            <svg class={css.mark} viewBox="0 0 18 18" aria-hidden="true">
              <path d="m5.2 9.3 2.6 2.6 5-5.4" />
            </svg>
          </Radio>
        ))}
      </Radios>
    </XBottomDialogSheet>
  )
}
