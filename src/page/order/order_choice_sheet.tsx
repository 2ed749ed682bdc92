import type { ComponentChild } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { useRoute } from '../../lib_base/routers/route_context'
import { Radio, Radios } from '../../lib_base/widgets/basic/choices'
import { XBottomDialogSheet } from '../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { ChoiceMark } from '../common/buttons/choice_mark'
import css from './order_choice_sheet.module.css'
import { SheetHeader } from './sheets/sheet_header'

interface OrderChoiceSheetProps {
  readonly title: string
  readonly confirmText: string
  /** Runs once the sheet closes. Without it there is nothing to confirm. */
  readonly onConfirm?: () => void
  readonly listKey: string
  readonly maxHeight: number
  readonly children: ComponentChild
}

/** A sheet whose choice counts when it is confirmed. */
export function OrderChoiceSheet(props: OrderChoiceSheetProps) {
  const { title, confirmText, onConfirm, listKey, maxHeight, children } = props
  const route = useRoute()
  const list = useRef<HTMLDivElement>(null)
  // What is chosen may stand further down than the sheet shows.
  useLayoutEffect(() => {
    const chosen = list.current?.querySelector<HTMLElement>('[aria-checked=true]')
    if (!list.current || !chosen) return
    const room = list.current.clientHeight - chosen.offsetHeight
    list.current.scrollTop = chosen.offsetTop - list.current.offsetTop - room / 2
  }, [])
  return (
    <XBottomDialogSheet
      showDragHandle={false}
      headerPadding={{}}
      header={
        <SheetHeader
          title={title}
          canCancel
          confirmText={confirmText}
          keyPrefix={`order_confirm_${title}`}
          confirmKey={`order_confirm_${title}_confirm_button`}
          disabled={!onConfirm}
          onConfirm={() => {
            route?.close()
            onConfirm?.()
          }}
        />
      }
    >
      <Radios
        ref={list}
        class={css.list}
        aria-label={title}
        data-key={listKey}
        style={{ maxHeight: `${maxHeight}px` }}
      >
        {children}
      </Radios>
    </XBottomDialogSheet>
  )
}

interface OrderChoiceProps {
  readonly isSelected?: boolean
  /** Left out for what can't be chosen. */
  readonly onChoose?: () => void
  readonly dataKey?: string
  readonly children: ComponentChild
}

/** One of the choices, with a mark at its right end. */
export const OrderChoice = ({ isSelected = false, onChoose, dataKey, children }: OrderChoiceProps) => (
  <Radio
    isSelected={isSelected}
    class={css.choice}
    data-key={dataKey}
    disabled={!onChoose}
    onClick={() => onChoose?.()}
  >
    {children}
    <ChoiceMark isSelected={isSelected} />
  </Radio>
)
