/*
 * Wraps the shared empty and error widgets in one box, so that both states of a chat are laid out
 * alike.
 */
import { StateEmptyWidget, StateErrorWidget } from '../../../lib_base/widgets/state/view_state_widget'
import css from './chat_states.module.css'

export const ChatEmptyState = (props: { readonly title: string; readonly message: string }) => (
  <div class={css.state}>
    <StateEmptyWidget {...props} />
  </div>
)

interface ChatErrorStateProps {
  /**
   * An empty string is passed on as undefined, the same as no message.
   */
  readonly message?: string
  readonly onRetry?: () => void
}

export const ChatErrorState = ({ message, onRetry }: ChatErrorStateProps) => (
  <div class={css.state}>
    <StateErrorWidget
      title="聊天暂不可用"
      message={message || undefined}
      actionLabel="重新连接"
      onPressed={onRetry}
    />
  </div>
)
