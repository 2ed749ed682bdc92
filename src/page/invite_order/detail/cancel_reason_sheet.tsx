/*
 * Asks for the reason of a cancellation in a bottom sheet with one radio per reason. The choice is
 * kept in the sheet's state, and confirming closes the sheet with it as the result of the promise.
 * Nothing is cancelled here: the caller acts on the reason it gets back.
 */
import { useState } from 'preact/hooks'
import type { Route } from '../../../lib_base/routers/route'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { InviteOrderCancelReason } from '../../../model/invite_order/invite_order_models'
import { inviteCancelReasonLabels } from '../../../model/invite_order/invite_order_texts'
import { QuestionSheet } from '../../common/sheets/question_sheet'
import css from './cancel_reason_sheet.module.css'

/**
 * The keys themselves are the values handed back, so each key must also be a valid reason and have
 * an entry in inviteCancelReasonLabels. The cast is needed because Object.keys is typed as plain
 * strings. The radios appear in the order of these keys.
 */
const reasons = Object.keys(InviteOrderCancelReason) as readonly InviteOrderCancelReason[]

/** Asks why an order is withdrawn. Nothing when the publisher thinks better of it. */
export const showInviteOrderCancelReasonSheet = (page: Route): Promise<InviteOrderCancelReason | undefined> =>
  XDialog.showBottomSheet({
    page,
    barrierLabel: '取消约单',
    builder: (sheet) => <CancelReasonSheet sheet={sheet} />,
  })

function CancelReasonSheet({ sheet }: { readonly sheet: Route }) {
  // Undefined at first, so no reason is preselected. Confirming in that state shows a toast and
  // keeps the sheet open; a choice must be made before the sheet closes with a value.
  const [selected, select] = useState<InviteOrderCancelReason>()
  return (
    <QuestionSheet
      surfaceKey="invite_order_cancel_reason_sheet"
      title="取消约单"
      gap={18}
      cancelText="再想想"
      cancelKey="invite_order_cancel_reason_cancel_button"
      confirmText="确认取消"
      confirmKey="invite_order_cancel_reason_confirm_button"
      onConfirm={() => (selected ? sheet.close(selected) : AppToast.show('请选择取消原因'))}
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
    </QuestionSheet>
  )
}
