import type { ReadonlySignal } from '@preact/signals'
import type { GiftCounter } from '../../manager/gift/gift_sheet'
import type { CompanionSpaceTab } from '../../model/companion_space/companion_space_route_args'
import type { ChatBubbleSnapshot } from '../../model/decoration/chat_bubble_snapshot'
import type { ChatAvatarPresentationModel } from '../../model/im/chat_avatar_presentation_model'
import type { ImChatInfoVm } from '../../model/im/im_chat_info_vm'
import type { ImChatProfile } from '../../model/im/im_chat_profile'
import type { ImChatMessageVm, ImChatSkillCardVm } from '../../model/im/im_view_models'
import type { LiveRoomEffectOverlayItem } from '../../model/media/live_room_effect_overlay_item'
import type { ImConversation, ImConversationType } from '../../platform/im/im_conversation'
import type { ImMessage } from '../../platform/im/im_message'
import type { ProfileVoiceMediaService } from '../../service/media/voice/profile_voice_media_service'

/**
 * What a chat's page, its rows and its sheets read and call. The controller holds whom one talks to and whether one
 * may write; each role below is an object of its own.
 */
export interface ChatDetail extends ChatScope {
  readonly pageTitle: string
  /** Below the title: "在线", "可接单", "已拉黑". */
  readonly statusText: string
  /** The other one is online, or takes orders. */
  readonly isPeerReachable: boolean
  /** Empty while the connection is as it should be. */
  readonly connectionHint: string
  readonly initErrorMessage: string
  readonly isInitializing: boolean
  readonly shouldShowInputPanel: boolean
  /** Why nothing can be written; empty when the field is open. */
  readonly inputNotice: string
  readonly canSendMessage: boolean
  readonly peerAvatarPresentation: ChatAvatarPresentationModel
  readonly selfAvatarPresentation: ChatAvatarPresentationModel
  readonly selfChatBubbleSnapshot?: ChatBubbleSnapshot
  retryInitialize(): Promise<void>

  readonly messages: ChatMessages
  readonly sending: ChatSending
  readonly draft: ChatDraft
  readonly gifts: GiftCounter
  readonly giftEffects: ChatGiftEffects
  readonly voice: ChatVoicePlayback
  readonly skills: ChatSkills
  readonly actions: ChatActions
}

/** What the roles know of their chat. */
export interface ChatScope {
  readonly isAlive: boolean
  readonly targetUserId: string
  readonly conversationType: ImConversationType
  readonly isSystemConversation: boolean
  readonly conversation: ImConversation
  readonly chatInfo: ImChatInfoVm
  readonly peerProfile?: ImChatProfile
  /** The other one takes orders for money. */
  readonly isPeerCompanion: boolean
  /** Why nothing can be sent now; empty when it can. */
  readonly sendUnavailableReason: string
}

export interface ChatMessages {
  /** The oldest first. */
  readonly rows: readonly ImChatMessageVm[]
  /** The rows with a picture, in the same order. */
  readonly imagePreviewMessages: readonly ImChatMessageVm[]
  readonly hasMoreHistory: boolean
  readonly isLoadingMore: boolean
  loadMoreHistory(): Promise<void>
  /** True when the row is new. A row that stands for a known message takes its place and keeps its key. */
  upsertMessage(row: ImChatMessageVm): boolean
  updateExistingMessage(row: ImChatMessageVm): void
  rowOf(message: ImMessage): ImChatMessageVm
  /** Remembers what the conversation's last message is. */
  applyToConversation(message: ImMessage | undefined): void
}

export interface ChatSending {
  readonly isSending: boolean
  /** Grows with each row that the user's own sending adds: the list then goes to its end. */
  readonly localSendCounter: number
  /** Each is true when something was sent. What went wrong has been shown. */
  sendText(text: string): Promise<boolean>
  pickAndSendGalleryImages(): Promise<boolean>
  captureAndSendImage(): Promise<boolean>
  sendVoiceMessage(durationMs: number, path: string): Promise<boolean>
  resendMessage(row: ImChatMessageVm): Promise<void>
  countLocalSend(): void
}

export interface ChatDraft {
  /** What stands in the field now, for a page that opens later. */
  readonly text: string
  /**
   * Another number when the field has to take `text` over: a saved draft was found, or a text has left on its way.
   * What the user types never comes back this way.
   */
  readonly revision: ReadonlySignal<number>
  /** The user has typed: from now on no saved draft touches the field. */
  onDraftChanged(text: string): void
  flush(): Promise<void>
}

export interface ChatGiftEffects {
  /** What plays over the chat now. */
  readonly active?: LiveRoomEffectOverlayItem
  /** The effect has come to its end. */
  complete(itemId: string): void
  /** A gift that has just been given. It plays once, however often the chat hears of it. */
  playNew(row: ImChatMessageVm): void
  replay(row: ImChatMessageVm): void
}

export interface ChatVoicePlayback {
  /** The player, which records as well, so that nothing plays into what is recorded. */
  readonly media: ProfileVoiceMediaService
  isPlaying(stableKey: string): boolean
  toggle(row: ImChatMessageVm): Promise<void>
  stop(): Promise<void>
}

export interface ChatSkills {
  /** False until it is known whether the companion takes orders. */
  readonly isKnown: boolean
  readonly card?: ImChatSkillCardVm
  readonly shouldShowCard: boolean
  readonly isCardExpanded: boolean
  readonly options: readonly ImChatSkillCardVm[]
  loadIfNeeded(): Promise<void>
  toggleExpanded(): void
  openOrderConfirm(): Promise<void>
}

export interface ChatActions {
  startAudioCall(): Promise<void>
  startVideoCall(): Promise<void>
  callAgain(row: ImChatMessageVm): Promise<void>
  openCompanionSpace(tab?: CompanionSpaceTab, skill?: ImChatSkillCardVm): Promise<void>
  openMySpace(): Promise<void>
  setBlocked(isBlocked: boolean): Promise<void>
  openReport(): Promise<void>
}
