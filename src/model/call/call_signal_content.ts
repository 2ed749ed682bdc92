import { by, int, jsonRecord, text } from '../../lib_base/util/json_record'
import { type JsonMap, readMember, readOptionalInt, readText } from '../../lib_base/util/record_reader'
import { systemClock } from '../../platform/clock/clock'
import type { CallDisconnectReason } from './call_disconnect_reason'
import type { CallMediaMode } from './call_mini_overlay_data'
import type { CallSessionInfo } from './call_session_info'

/** These names are sent as they stand. */
const CallSignalType = {
  invite: 'invite',
  accept: 'accept',
  reject: 'reject',
  cancel: 'cancel',
  end: 'end',
  busy: 'busy',
} as const
export type CallSignalType = keyof typeof CallSignalType

/** How each ends the call for who receives it; undefined where the call goes on. */
export const callSignalEndings: Readonly<Record<CallSignalType, CallDisconnectReason | undefined>> = {
  invite: undefined,
  accept: undefined,
  reject: 'remoteReject',
  cancel: 'remoteCancel',
  end: 'remoteHangup',
  busy: 'remoteBusyLine',
}

const readType = (value: unknown): CallSignalType =>
  readMember(value, CallSignalType, 'invite', { aliases: { HANGUP: 'end' } })

const readMediaMode = (value: unknown): CallMediaMode =>
  ['video', 'audio_video', 'audiovideo'].includes(readText(value).toLowerCase()) ? 'video' : 'audio'

/** What the two apps of a call say to each other. Whoever speaks, the caller is the one who sent the invitation. */
export class CallSignalContent extends jsonRecord({
  type: by(readType),
  callId: text('callId', 'call_id'),
  mediaMode: by(readMediaMode, 'mediaMode', 'media_mode'),
  callerUserId: text('callerUserId', 'caller_user_id'),
  calleeUserId: text('calleeUserId', 'callee_user_id'),
  channelId: text('channelId', 'channel_id'),
  agoraAppId: text('agoraAppId', 'agora_app_id'),
  callerAgoraUid: int('callerAgoraUid', 'caller_agora_uid'),
  calleeAgoraUid: int('calleeAgoraUid', 'callee_agora_uid'),
  sentAtMillis: by((value) => readOptionalInt(value) ?? systemClock.now(), 'sentAtMillis', 'sent_at_millis'),
}) {
  static of(info: CallSessionInfo, type: CallSignalType, sentAtMillis: number): CallSignalContent {
    const { callId, mediaMode, channelId, agoraAppId, local, peer } = info
    const [caller, callee] = info.isCaller ? [local, peer] : [peer, local]
    return new CallSignalContent({
      type,
      callId,
      mediaMode,
      callerUserId: caller.userId,
      calleeUserId: callee.userId,
      channelId,
      agoraAppId,
      callerAgoraUid: caller.agoraUid,
      calleeAgoraUid: callee.agoraUid,
      sentAtMillis,
    })
  }

  /** The other user of the call, as the given one sees it. */
  peerUserId(selfUserId: string): string {
    return selfUserId.trim() === this.callerUserId.trim()
      ? this.calleeUserId.trim()
      : this.callerUserId.trim()
  }

  toJson(): JsonMap {
    return { version: 1, ...(this as JsonMap) }
  }
}
