/*
 * Opens a bottom sheet in which a companion writes a bid, and resolves to the trimmed text. The
 * words live in a TextController owned by the sheet; submitting checks them and closes the sheet
 * with the result. Sending the bid is left to the caller.
 */
import { useState } from 'preact/hooks'
import { TextController } from '../../../lib_base/controller/text_controller'
import type { Route } from '../../../lib_base/routers/route'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import { SheetTitle } from '../../common/sheets/sheet_title'
import css from './bid_text_sheet.module.css'

/** What a companion writes to the publisher. Nothing when they leave without a word. */
export const showInviteOrderBidTextSheet = (page: Route, text: string): Promise<string | undefined> =>
  XDialog.showBottomSheet({
    page,
    barrierLabel: '文字抢单弹窗',
    // The text given here fills the field at first, so an earlier draft can be taken up again.
    builder: (sheet) => <BidTextSheet sheet={sheet} text={text} />,
  })

interface BidTextSheetProps {
  readonly sheet: Route
  readonly text: string
}

function BidTextSheet({ sheet, text }: BidTextSheetProps) {
  // Created in the initializer so that one controller lasts as long as the sheet and typed words
  // survive a new render. A later change of the text prop has no effect.
  const [words] = useState(() => new TextController(text))
  const submit = () => {
    // Trimmed before the check, so a field holding just spaces brings the toast and leaves the
    // sheet open. A result that comes from submitting is therefore never empty.
    const message = words.text.trim()
    if (message === '') AppToast.show('请输入抢单内容')
    else sheet.close(message)
  }
  return (
    <XBottomDialogSheet
      surfaceKey="invite_order_bid_text_sheet"
      headerPadding={{ left: 24, top: 18, right: 12 }}
      header={<SheetTitle title="文字抢单" closeKey="invite_order_bid_text_close" />}
      bodyPadding={{ left: 24, top: 6, right: 24 }}
      actions={[
        {
          text: '提交抢单',
          variant: 'primaryGradient',
          dataKey: 'invite_order_bid_text_submit',
          onPressed: submit,
        },
      ]}
    >
      <XTextField
        controller={words}
        class={css.field}
        lines={4}
        maxLength={120}
        placeholder="简单介绍你的优势和可提供的服务"
        autofocus
        dataKey="invite_order_bid_text_field"
      />
    </XBottomDialogSheet>
  )
}
