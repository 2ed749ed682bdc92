import { record } from '../../lib_base/util/record'
import type { ImConversation, ImConversationType } from '../../platform/im/im_conversation'
import type { ImChatProfile } from './im_chat_profile'
import {
  buildImConversationKey,
  normalizeImConversation,
  normalizeImTargetUserId,
  resolveImConversationType,
} from './im_conversation_identity'

interface ImChatRouteFields {
  readonly conversation?: ImConversation
  readonly targetUserId: string
  readonly conversationType: ImConversationType
  /** As whoever opens the chat knows the other one. */
  readonly profile?: ImChatProfile
  /** Stands in the input from the start. */
  readonly draftText: string
}

/** What "/chat/detail" opens with. */
export class ImChatRouteArgs extends record<ImChatRouteFields>() {
  constructor(fields: Pick<ImChatRouteFields, 'targetUserId'> & Partial<ImChatRouteFields>) {
    super({ conversationType: 'private', draftText: '', ...fields })
  }

  get normalizedTargetUserId(): string {
    return normalizeImTargetUserId(this.targetUserId)
  }

  get resolvedConversationType(): ImConversationType {
    return resolveImConversationType(this)
  }

  buildResolvedConversation(): ImConversation {
    return normalizeImConversation(this.conversationType, this.targetUserId, this)
  }

  buildSdkConversation(): ImConversation {
    return this.conversation ?? this.buildResolvedConversation()
  }
}

/** One controller for each conversation. */
export const buildImChatDetailLogicTag = (args: ImChatRouteArgs | undefined): string =>
  `chat_detail_${args ? buildImConversationKey(args.resolvedConversationType, args.normalizedTargetUserId) : 'missing'}`
