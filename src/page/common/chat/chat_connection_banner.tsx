import css from './chat_connection_banner.module.css'

interface ChatConnectionBannerProps {
  readonly message: string
  /** It is being tried again. */
  readonly isBusy?: boolean
  readonly onRetry?: () => void
  readonly retryKey?: string
  readonly iconKey?: string
}

/** Says above chats that the connection isn't as it should be. */
export const ChatConnectionBanner = (props: ChatConnectionBannerProps) => (
  <div class={css.banner} role="status">
    <svg class={css.icon} viewBox="0 0 24 24" data-key={props.iconKey} aria-hidden="true">
      <path d="M3 9.5a13.5 13.5 0 0 1 5-3M21 9.5a13.5 13.5 0 0 0-8.5-3.9M6.5 13.2a9 9 0 0 1 4.2-2.300M17.5 13.2l-1.200-.9M12 18h.01M4 3l16 18" />
    </svg>
    <span class={css.message}>{props.message}</span>
    {props.onRetry && !props.isBusy && (
      <button type="button" class={css.retry} data-key={props.retryKey} data-ink="" onClick={props.onRetry}>
        重试
      </button>
    )}
  </div>
)
