import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import type { MessageProps } from './chat_message_bubble'
import css from './send_state.module.css'

/** Whether an own message is on its way or has failed. The place stays, so that nothing moves later. */
export function SendState({ chat, message }: MessageProps) {
  const { sendState, stableKey } = message
  if (sendState === 'failed')
    return (
      <button
        type="button"
        class={css.failed}
        aria-label="重新发送"
        data-key={`chat_message_retry_${stableKey}`}
        onClick={() => void chat.sending.resendMessage(message)}
      >
        <svg width="18" height="18" viewBox="0 0 18 18" aria-hidden="true">
          <circle cx="9" cy="9" r="8.5" />
          <path d="M9 4.8v5M9 12.8v.1" />
        </svg>
      </button>
    )
  const isSending = sendState === 'sending'
  return (
    <span class={css.slot} data-key={`chat_message_${isSending ? 'sending' : 'status_slot'}_${stableKey}`}>
      {isSending && <Spinner size={14} />}
    </span>
  )
}
