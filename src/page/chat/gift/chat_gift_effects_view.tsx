import type { ChatDetail } from '../../../logic/chat/chat_detail'
import { chatGiftEffectConfig } from '../../../logic/chat/chat_gift_effect_player'
import { LiveRoomEffectOverlay } from '../../common/effects/live_room_effect_overlay'

/** The gift that plays over the chat now. */
export const ChatGiftEffectsView = ({ chat }: { readonly chat: ChatDetail }) => (
  <LiveRoomEffectOverlay
    item={chat.giftEffects.active}
    config={chatGiftEffectConfig}
    onCompleted={(itemId) => chat.giftEffects.complete(itemId)}
    dataKey="chat_gift_effect_overlay"
  />
)
