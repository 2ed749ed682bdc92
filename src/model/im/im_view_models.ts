import { record } from '../../lib_base/util/record'
import type { ImConversation, ImConversationType } from '../../platform/im/im_conversation'
import type { ImMessage } from '../../platform/im/im_message'
import type { ImCallMessageContent } from './im_call_message_content'
import type { ImChatProfile } from './im_chat_profile'
import { buildImConversationKey } from './im_conversation_identity'
import type { ImGiftMessageContent } from './im_gift_message_content'
import type { ImSysNotifyMessageContent } from './im_sys_notify_message_content'

export type ImConversationMessageType =
  'text' | 'image' | 'gif' | 'voice' | 'gift' | 'call' | 'sysNotify' | 'unknown'

export type ImMessageSendState = 'sending' | 'sent' | 'failed' | 'received'

export type ImMessageReadState = 'none' | 'sent' | 'read'

interface ImChatMessageFields {
  /** Stays the same from the first local echo to the service's copy. */
  readonly stableKey: string
  /** Absent only for a gift whose local message could not be made. */
  readonly message?: ImMessage
  readonly isOutgoing: boolean
  readonly previewText: string
  /** Epoch milliseconds. */
  readonly sentAt: number
  readonly sendState: ImMessageSendState
  readonly messageType: ImConversationMessageType
  readonly readState: ImMessageReadState
  readonly mediaUrl: string
  readonly localPath: string
  readonly thumbnailBase64: string
  readonly mediaWidth?: number
  readonly mediaHeight?: number
  readonly voiceDurationSeconds?: number
  readonly callContent?: ImCallMessageContent
  readonly giftContent?: ImGiftMessageContent
  readonly sysNotifyContent?: ImSysNotifyMessageContent
}

/** A row of the chat page. */
export class ImChatMessageVm extends record<ImChatMessageFields>() {
  get isImageLike(): boolean {
    return this.messageType === 'image' || this.messageType === 'gif'
  }
}

interface ImConversationItemFields {
  /** Normalised, with the message that the row previews. */
  readonly conversation: ImConversation
  readonly conversationType: ImConversationType
  readonly targetUserId: string
  readonly profile?: ImChatProfile
  readonly lastMessageText: string
  readonly unreadCount: number
  /** When the last message was sent, in epoch milliseconds. */
  readonly sentAt: number
  readonly isPinned: boolean
  readonly isMuted: boolean
  readonly draftText: string
  readonly lastMessageType: ImConversationMessageType
}

/** A row of the message tab. */
export class ImConversationItemVm extends record<ImConversationItemFields>() {
  /** The conversation's key. */
  get id(): string {
    return buildImConversationKey(this.conversationType, this.targetUserId)
  }

  get displayName(): string {
    return this.profile?.displayName ?? (this.targetUserId.trim() || '未知用户')
  }

  get hasDraft(): boolean {
    return this.draftText.trim() !== ''
  }
}

interface ImChatSkillCardFields {
  readonly companionSkillId: string
  readonly serviceItemId: string
  readonly skillName: string
  readonly priceText: string
  readonly skillIconUrl: string
  readonly promotionText: string
  readonly orderCountText: string
  readonly bonusText: string
  readonly canOrder: boolean
}

/** What one can order from the companion in whose chat it stands. */
export class ImChatSkillCardVm extends record<ImChatSkillCardFields>() {
  get displaySkillName(): string {
    return this.skillName.trim() || '技能服务'
  }

  get normalizedPriceText(): string {
    return this.priceText.trim()
  }

  get normalizedSkillIconUrl(): string {
    return this.skillIconUrl.trim()
  }
}
