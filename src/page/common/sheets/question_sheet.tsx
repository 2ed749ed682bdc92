import type { ComponentChild } from 'preact'
import { useRoute } from '../../../lib_base/routers/route_context'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'

interface QuestionSheetProps {
  readonly title: string
  readonly surfaceKey: string
  /** Between the title and what is asked. */
  readonly gap: number
  readonly cancelText?: string
  readonly cancelKey: string
  readonly confirmText: string
  readonly confirmKey: string
  /** Closes the sheet with the answer, once there is one. */
  readonly onConfirm: () => void
  readonly children: ComponentChild
}

/** A sheet that asks for a reason or a choice. Who thinks better of it closes it without an answer. */
export function QuestionSheet({ cancelText = '取消', ...props }: QuestionSheetProps) {
  const route = useRoute()
  return (
    <XBottomDialogSheet
      surfaceKey={props.surfaceKey}
      title={props.title}
      bodyPadding={{ left: 24, top: props.gap, right: 24 }}
      actions={[
        {
          text: cancelText,
          variant: 'dialogSecondary',
          dataKey: props.cancelKey,
          onPressed: () => route?.close(),
        },
        {
          text: props.confirmText,
          variant: 'primaryGradient',
          dataKey: props.confirmKey,
          onPressed: props.onConfirm,
        },
      ]}
    >
      {props.children}
    </XBottomDialogSheet>
  )
}
