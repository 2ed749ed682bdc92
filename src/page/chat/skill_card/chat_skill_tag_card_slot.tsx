import type { ImChatSkillCardVm } from '../../../model/im/im_view_models'

export interface ChatSkillTagCardSlotProps {
  readonly card?: ImChatSkillCardVm
  readonly isExpanded: boolean
  readonly onOrder: () => void
  /** To another of the companion's skills. */
  readonly onSwitch: () => void
}

/** Where a companion's skill comes out from under the bar. */
export const ChatSkillTagCardSlot = (_props: ChatSkillTagCardSlotProps) => null
