import type { ComponentChildren, RefObject } from 'preact'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { SheetTitle } from '../../common/sheets/sheet_title'

interface InviteSheetProps {
  readonly title: string
  readonly sheetKey: string
  readonly confirmKey: string
  /** Left out while something is still to be chosen. */
  readonly onConfirm?: () => void
  /** The part of a long sheet that scrolls, between the title and the button. */
  readonly scrollRef?: RefObject<HTMLDivElement | null>
  readonly children: ComponentChildren
}

/** A sheet in which the publisher chooses one part of an order. */
export function InviteSheet(props: InviteSheetProps) {
  const { title, sheetKey, confirmKey, onConfirm, scrollRef } = props
  return (
    <XBottomDialogSheet
      surfaceKey={sheetKey}
      borderRadius="20px 20px 0 0"
      headerPadding={{ left: 20, top: 24, right: 12 }}
      bodyPadding={{ left: 20, top: 12, right: 20 }}
      actionsPadding={{ left: 20, top: 16, right: 20, bottom: 16 }}
      header={<SheetTitle title={title} />}
      actions={[
        {
          text: '确定',
          variant: 'primaryGradient',
          dataKey: confirmKey,
          disabled: !onConfirm,
          onPressed: onConfirm,
        },
      ]}
      {...(scrollRef && { scrollRef, scrollableBody: true, maxHeightFactor: 0.82, animateSizeMs: 280 })}
    >
      {props.children}
    </XBottomDialogSheet>
  )
}
