import type { ImChatProfile } from '../im/im_chat_profile'
import type { CallMediaMode } from './call_mini_overlay_data'

/** Where the call's page was opened from. */
export type CallSessionEntrySource = 'chat' | 'incoming' | 'miniOverlay'

/** What "/call/session" opens with. */
export interface CallRouteArgs {
  readonly targetUserId: string
  /** As whoever opens the page knows the other one. */
  readonly profile?: ImChatProfile
  readonly mediaMode: CallMediaMode
  readonly entrySource: CallSessionEntrySource
}
