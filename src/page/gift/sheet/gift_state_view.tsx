import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { giftPath, LineIcon } from '../../common/icons/line_icon'
import css from './gift_state_view.module.css'

interface GiftStateViewProps {
  readonly text: string
  /** There are no gifts, so nothing is waited for. */
  readonly isEmpty?: boolean
  /** Offered after a failure. */
  readonly onRetry?: () => unknown
  readonly dataKey: string
}

/** Stands where the gifts would: they are loading, missing or couldn't be loaded. */
export const GiftStateView = ({ text, isEmpty, onRetry, dataKey }: GiftStateViewProps) => (
  <div class={css.state} data-key={dataKey} role="status">
    <span class={css.sign}>
      {isEmpty || onRetry ? <LineIcon path={giftPath} size={28} /> : <Spinner size={24} stroke={2.4} />}
    </span>
    <p>{text}</p>
    {onRetry && (
      <button
        type="button"
        class={css.retry}
        data-ink=""
        data-key="chat_gift_retry_button"
        onClick={() => onRetry()}
      >
        重试
      </button>
    )}
  </div>
)
