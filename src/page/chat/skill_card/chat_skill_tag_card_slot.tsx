import { useRef } from 'preact/hooks'
import type { ImChatSkillCardVm } from '../../../model/im/im_view_models'
import { ChatSkillTagCard, type ChatSkillTagCardProps } from './chat_skill_tag_card'
import css from './chat_skill_tag_card_slot.module.css'

interface ChatSkillTagCardSlotProps extends Omit<ChatSkillTagCardProps, 'card'> {
  readonly card?: ImChatSkillCardVm
  readonly isExpanded: boolean
}

/** Where a companion's skill comes out from under the bar, and goes back. */
export function ChatSkillTagCardSlot({ card, isExpanded, ...taps }: ChatSkillTagCardSlotProps) {
  // While the place closes, it still shows the card that is gone.
  const last = useRef(card)
  last.current = card ?? last.current
  const isVisible = isExpanded && card !== undefined
  return (
    <div class={css.slot} data-visible={isVisible || undefined} inert={!isVisible}>
      <div class={css.content}>{last.current && <ChatSkillTagCard card={last.current} {...taps} />}</div>
    </div>
  )
}
