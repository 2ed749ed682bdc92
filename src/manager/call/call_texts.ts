import type { CallMiniOverlayData } from '../../model/call/call_mini_overlay_data'
import { formatCallDuration } from '../../model/im/im_call_message_content'
import type { CallSession } from './call_session'

const kindOf = ({ mediaMode }: CallSession) => (mediaMode === 'video' ? '视频' : '语音')

/** How a call stands, in a word or two. */
export function callStatusPillText(call: CallSession): string {
  switch (call.phase) {
    case 'outgoing':
      if (call.isRemoteRinging) return '对方振铃中'
      return call.isInviteSent ? '等待接听' : '正在发起'
    case 'incoming':
      return `${kindOf(call)}来电`
    case 'connecting':
      return '正在接通'
    case 'connected':
      return formatCallDuration(call.durationSeconds)
    case 'disconnecting':
      return '正在挂断'
  }
}

/** What the user waits for; '' while the two talk. */
export function callCenterStatusText(call: CallSession): string {
  switch (call.phase) {
    case 'outgoing':
      if (call.isRemoteRinging) return '对方已收到邀请，正在等待接听...'
      return call.isInviteSent ? '邀请已发出，正在等待对方响应...' : '正在发起通话邀请...'
    case 'incoming':
      return `邀请你进行${kindOf(call)}通话`
    case 'connecting':
      return '通话建立中...'
    case 'connected':
      return ''
    case 'disconnecting':
      return '正在挂断...'
  }
}

export const callMiniOverlayData = (call: CallSession): CallMiniOverlayData => ({
  displayName: call.displayName,
  mediaMode: call.mediaMode,
  avatarUrl: call.peerProfile?.avatar ?? '',
  statusText: call.phase === 'connected' ? '通话中...' : callStatusPillText(call),
})
