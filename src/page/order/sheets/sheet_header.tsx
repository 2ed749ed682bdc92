import { useRoute } from '../../../lib_base/routers/route_context'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import css from './sheet_header.module.css'

interface SheetHeaderProps {
  readonly title?: string
  /** The header has a button that closes the sheet without an answer. */
  readonly canCancel?: boolean
  readonly confirmText?: string
  readonly disabled?: boolean
  /** Closes the sheet when left out. */
  readonly onConfirm?: () => void
  /** Its parts are found by this and their name: "order_center_cancel" gives "order_center_cancel_confirm". */
  readonly keyPrefix: string
  readonly confirmKey?: string
}

/** The upper edge of a sheet that asks for something or explains it. */
export function SheetHeader(props: SheetHeaderProps) {
  const { title, canCancel, confirmText = '确定', disabled, keyPrefix, confirmKey } = props
  const route = useRoute()
  const close = () => route?.close()
  return (
    <div class={css.header} data-cancels={canCancel}>
      {canCancel && (
        <button type="button" class={css.cancel} data-key={`${keyPrefix}_cancel`} onClick={() => close()}>
          取消
        </button>
      )}
      <h2 class={css.title} data-key={`${keyPrefix}_title`}>
        {title}
      </h2>
      <XButton
        variant="primaryGradient"
        text={confirmText}
        width={72}
        height={36}
        borderRadius={18}
        textStyle={{ fontSize: 14 }}
        dataKey={confirmKey ?? `${keyPrefix}_confirm`}
        disabled={disabled}
        onPressed={props.onConfirm ?? close}
      />
    </div>
  )
}
