import { openPage } from '../../lib_base/routers/open_page'
import type { CallMediaMode } from '../../model/call/call_mini_overlay_data'
import type { ImChatProfile } from '../../model/im/im_chat_profile'

export interface OutgoingCall {
  readonly mediaMode: CallMediaMode
  readonly targetUserId: string
  /** As whoever calls knows the other one. */
  readonly profile?: ImChatProfile
}

/** Places calls, one at a time. So far there are none, as their page says. */
export class CallSessionManager {
  /** False when no call came of it, which the user knows by then. */
  async startOutgoingCall(call: OutgoingCall): Promise<boolean> {
    await openPage('/call/session', { ...call, entrySource: 'chat' })
    return false
  }
}
