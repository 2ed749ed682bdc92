import type { GiftCounter } from '../../manager/gift/gift_sheet'
import { ChatCompanionSkills } from './chat_companion_skills'
import type { ChatActions, ChatDetail, ChatGiftEffects, ChatSkills, ChatVoicePlayback } from './chat_detail'
import { ChatGiftCounter } from './chat_gift_counter'
import { ChatGiftEffectPlayer } from './chat_gift_effect_player'
import { ChatPeerActions } from './chat_peer_actions'
import { ChatVoicePlayer } from './chat_voice_player'

/** What a chat has besides its messages. */
export interface ChatRoles {
  readonly gifts: GiftCounter
  readonly giftEffects: ChatGiftEffects
  readonly voice: ChatVoicePlayback
  readonly skills: ChatSkills
  readonly actions: ChatActions
}

/**
 * Makes the roles, a line for each. They get the chat before it is whole, so they read it only later. One
 * that has a `close` ends with the chat.
 */
export const createChatRoles = (chat: ChatDetail): ChatRoles => ({
  gifts: new ChatGiftCounter(chat),
  giftEffects: new ChatGiftEffectPlayer(),
  voice: new ChatVoicePlayer(chat),
  skills: new ChatCompanionSkills(chat),
  actions: new ChatPeerActions(chat),
})
