import type { ComponentChildren } from 'preact'
import type { ImChatMessageVm } from '../../../model/im/im_view_models'
import css from './message_card.module.css'

interface MessageCardProps {
  readonly message: ImChatMessageVm
  readonly class: string | undefined
  readonly label?: string
  readonly tapKey: string
  readonly cardKey: string
  readonly onTap: () => unknown
  readonly children: ComponentChildren
}

/** What stands in a chat without a bubble, and does something when it is tapped. */
export const MessageCard = (props: MessageCardProps) => (
  <button
    type="button"
    class={css.tap}
    data-ink=""
    aria-label={props.label}
    data-key={`${props.tapKey}_${props.message.stableKey}`}
    onClick={() => void props.onTap()}
  >
    <span
      class={`${css.card} ${props.class}`}
      data-own={props.message.isOutgoing || undefined}
      data-key={`${props.cardKey}_${props.message.stableKey}`}
    >
      {props.children}
    </span>
  </button>
)
