import { int, jsonRecord, text } from '../../lib_base/util/json_record'

/** What lets one user into the RTC channel of a call. */
export class AgoraCallTokenResp extends jsonRecord({
  agoraAppId: text('agoraAppId', 'agora_app_id'),
  agoraChannelId: text('agoraChannelId', 'agora_channel_id'),
  agoraUid: int('agoraUid', 'agora_uid'),
  peerAgoraUid: int('peerAgoraUid', 'peer_agora_uid'),
  agoraRtcToken: text('agoraRtcToken', 'agora_rtc_token'),
  agoraTokenExpiresAtMillis: int('agoraTokenExpiresAtMillis', 'agora_token_expires_at_millis'),
}) {}
