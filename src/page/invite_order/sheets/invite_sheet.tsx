import type { ComponentChildren, RefObject } from 'preact'
import { useRoute } from '../../../lib_base/routers/route_context'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { closePath, LineIcon } from '../../common/icons/line_icon'
import css from './invite_sheet.module.css'

interface InviteSheetProps {
  readonly title: string
  readonly sheetKey: string
  readonly confirmKey: string
  /** Without it something is still to be chosen. */
  readonly onConfirm?: () => void
  /** Of a long sheet, whose title and button stay in sight. */
  readonly scrollRef?: RefObject<HTMLDivElement | null>
  readonly children: ComponentChildren
}

/** A sheet in which the publisher chooses one part of an order. */
export function InviteSheet(props: InviteSheetProps) {
  const { title, sheetKey, confirmKey, onConfirm, scrollRef } = props
  const route = useRoute()
  return (
    <XBottomDialogSheet
      surfaceKey={sheetKey}
      borderRadius="20px 20px 0 0"
      headerPadding={{ left: 20, top: 24, right: 12 }}
      bodyPadding={{ left: 20, top: 12, right: 20 }}
      actionsPadding={{ left: 20, top: 16, right: 20, bottom: 16 }}
      header={
        <div class={css.header}>
          <h2>{title}</h2>
          <button type="button" aria-label="关闭" onClick={() => route?.close()}>
            <LineIcon path={closePath} size={18} />
          </button>
        </div>
      }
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
