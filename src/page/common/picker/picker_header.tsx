import { useRoute } from '../../../lib_base/routers/route_context'
import css from './picker_header.module.css'

interface PickerHeaderProps {
  readonly title: string
  readonly confirmKey: string
  readonly cancelKey?: string
  /** '' leaves the place empty. */
  readonly confirmText?: string
  /** Without it there is nothing to confirm yet. */
  readonly onConfirm?: () => void
}

/** The upper edge of a sheet with wheels: the way out on the left, the choice on the right. */
export function PickerHeader(props: PickerHeaderProps) {
  const { title, confirmKey, cancelKey = `${confirmKey}_cancel`, confirmText = '确定', onConfirm } = props
  const route = useRoute()
  return (
    <div class={css.header}>
      <button type="button" data-key={cancelKey} onClick={() => route?.close()}>
        取消
      </button>
      <h2 class={css.title}>{title}</h2>
      {confirmText && (
        <button
          type="button"
          class={css.confirm}
          data-key={confirmKey}
          disabled={!onConfirm}
          onClick={() => onConfirm?.()}
        >
          <span>{confirmText}</span>
        </button>
      )}
    </div>
  )
}
