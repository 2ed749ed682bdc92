/*
 * Opens a bottom sheet for writing the remark and gives back the text once it is confirmed. The
 * typed text lives in a controller inside the sheet, so the draft stays as it was until the caller
 * takes over the result.
 */
import { useState } from 'preact/hooks'
import { TextController } from '../../../lib_base/controller/text_controller'
import { useRoute } from '../../../lib_base/routers/route_context'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import css from './invite_remark_sheet.module.css'
import { InviteSheet } from './invite_sheet'

interface RemarkSheetProps {
  readonly remark: string
  readonly maxLength: number
}

/**
 * The result is a string only after confirming, and it may be empty; `writeRemark` takes
 * `undefined` as a sheet that was left.
 */
export const showInviteRemarkSheet = (props: RemarkSheetProps) =>
  XDialog.showBottomSheet<string>({ builder: () => <RemarkSheet {...props} /> })

function RemarkSheet({ remark, maxLength }: RemarkSheetProps) {
  const route = useRoute()
  // The initializer runs on the first render only. A controller made anew at each render would
  // throw away what has been typed.
  const [text] = useState(() => new TextController(remark))
  return (
    <InviteSheet
      title="备注"
      sheetKey="invite_order_remark_sheet"
      confirmKey="invite_order_remark_sheet_confirm_button"
      onConfirm={() => route?.close(text.text.trim())}
    >
      <XTextField
        class={css.field}
        controller={text}
        lines={[3, 5]}
        maxLength={maxLength}
        countBy="units"
        counterKey="invite_order_remark_sheet_counter"
        placeholder="补充你的约单诉求，例如时间段、玩法偏好等"
        label="备注"
        autofocus
        dataKey="invite_order_remark_sheet_input"
      />
    </InviteSheet>
  )
}
