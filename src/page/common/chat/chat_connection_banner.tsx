/*
 * A status strip made of an icon, the caller's message and sometimes a retry button; it keeps no
 * state, so the caller decides when it appears.
 */
import css from './chat_connection_banner.module.css'

interface ChatConnectionBannerProps {
  readonly message: string
  /** The connection is being tried again. */
  readonly isBusy?: boolean
  /**
   * The button needs this and an isBusy that isn't true, so nobody can ask for another try while
   * one is running.
   */
  readonly onRetry?: () => void
  readonly retryKey?: string
  readonly iconKey?: string
}

/** Says above chats that the connection isn't as it should be. */
export const ChatConnectionBanner = (props: ChatConnectionBannerProps) => (
  <div class={css.banner} role="status">
    <svg class={css.icon} viewBox="0 0 24 24" data-key={props.iconKey} aria-hidden="true">
      <path d="M2.5 9a14.5 14.5 0 0 1 4-2.6M10.5 5.2A14.5 14.5 0 0 1 21.5 9M5.8 12.7a9.5 9.5 0 0 1 5-2.4M17 11.8l1.2.9M9 16.2a5 5 0 0 1 6 0M12 19.5h.01M4 4l16 16" />
    </svg>
    <span class={css.message}>{props.message}</span>
    {props.onRetry && !props.isBusy && (
      <button
        type="button"
        class={css.retry}
        data-key={props.retryKey}
        data-ink=""
        onClick={() => props.onRetry?.()}
      >
        重试
      </button>
    )}
  </div>
)
