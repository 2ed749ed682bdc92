/*
 * Asks the server for the token that lets a user join a voice or video call. The media mode is
 * turned into the server's word for it, the ids are trimmed, and the answer is parsed into
 * `AgoraCallTokenResp`.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { asRecord } from '../../lib_base/util/json_record'
import { AgoraCallTokenResp } from '../../model/call/agora_call_token_resp'
import type { CallMediaMode } from '../../model/call/call_mini_overlay_data'

export class CallRtcTokenGateway {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  /** The caller gets a new channel; whoever is called names the one that the invitation brought. */
  issueCallToken(
    mediaMode: CallMediaMode,
    targetUserId: string,
    channelId = '',
  ): Promise<AgoraCallTokenResp> {
    const callType = mediaMode === 'video' ? 'VIDEO' : 'VOICE'
    // Spreading `false` adds no key, so a blank channel leaves `channelId` out of the body, while
    // ' ch ' is sent as 'ch'.
    return answerOf(this.api, {
      name: '通话鉴权',
      trace: 'call_token',
      about: `targetUserId=${targetUserId} callType=${callType}`,
      method: 'post',
      path: ApiPaths.calls.token,
      data: {
        targetUserId: targetUserId.trim(),
        callType,
        ...(channelId.trim() !== '' && { channelId: channelId.trim() }),
      },
      parser: asRecord(AgoraCallTokenResp),
      fallback: '通话鉴权失败',
    })
  }
}
