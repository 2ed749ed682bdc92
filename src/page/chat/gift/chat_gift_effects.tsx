import type { ChatDetail } from '../../../logic/chat/chat_detail'

/** Where a gift's effect plays, above all of the chat. */
export const ChatGiftEffects = (_props: { readonly chat: ChatDetail }) => null
