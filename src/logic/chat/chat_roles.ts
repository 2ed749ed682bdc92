import type {
  ChatActions,
  ChatDetail,
  ChatGiftEffects,
  ChatGifts,
  ChatSkills,
  ChatVoicePlayback,
} from './chat_detail'
import { ChatPeerActions } from './chat_peer_actions'
import { ChatVoicePlayer } from './chat_voice_player'

/** What a chat has besides its messages. */
export interface ChatRoles {
  readonly gifts: ChatGifts
  readonly giftEffects: ChatGiftEffects
  readonly voice: ChatVoicePlayback
  readonly skills: ChatSkills
  readonly actions: ChatActions
}

const nothing = async () => {}

/**
 * Makes them, a line for each. They get the chat before it is whole, so they read it only later. One that has a
 * `close` ends with the chat.
 */
export const createChatRoles = (chat: ChatDetail): ChatRoles => ({
  gifts: {
    cachedGifts: [],
    refreshGifts: async () => [],
    sendGift: () => Promise.reject(new Error('功能开发中')),
  },
  giftEffects: { playReceived: () => {}, replay: () => {} },
  voice: new ChatVoicePlayer(chat),
  skills: {
    shouldShowCard: false,
    isCardExpanded: true,
    options: [],
    loadIfNeeded: nothing,
    toggleExpanded: () => {},
    openOrderConfirm: nothing,
  },
  actions: Object.assign(new ChatPeerActions(chat), { openNoticeButton: nothing }),
})
