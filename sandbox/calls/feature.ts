import { randomUUID } from 'node:crypto'
import { readText } from '../../src/lib_base/util/record_reader'
import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { Blacklist } from '../im/blacklist'
import { RtcTokens } from '../rtc/rtc_tokens'
import { PublicConfig } from '../system/public_config'

export function install(sandbox: Sandbox): void {
  const accounts = sandbox.service(Accounts)
  const blacklist = sandbox.service(Blacklist)
  const tokens = sandbox.service(RtcTokens)
  const config = sandbox.service(PublicConfig)

  /** The caller gets a new channel; whoever is called names the one that the invitation brought. */
  sandbox.api.user('POST', '/api/v1/rtc/agora/call-token', ({ userId, body }) => {
    const peerId = readText(body.targetUserId)
    if (peerId === userId) throw new ApiError(400, '不能和自己通话')
    if (!accounts.findOpen(peerId)) throw new ApiError(404, '用户不存在')
    if (blacklist.has(peerId, userId)) throw new ApiError(403, '对方暂时无法接听你的通话')
    if (blacklist.has(userId, peerId)) throw new ApiError(403, '你已拉黑对方，解除后才能通话')

    const [uid, peerUid] = [tokens.uidOf(userId), tokens.uidOf(peerId)]
    // The name says whose channel it is, so nobody else gets in, and nothing has to be kept.
    const pair = `call-${Math.min(uid, peerUid)}-${Math.max(uid, peerUid)}-`
    const channelId = readText(body.channelId) || pair + randomUUID()
    if (!channelId.startsWith(pair)) throw new ApiError(403, '通话已失效')
    const { token, expiresAtMillis } = tokens.issue({ channelId, userId, mayPublish: true })
    return {
      agoraAppId: config.stored.value.agoraConfig.appId.trim() || 'sandbox-rtc',
      agoraChannelId: channelId,
      agoraUid: uid,
      peerAgoraUid: peerUid,
      agoraRtcToken: token,
      agoraTokenExpiresAtMillis: expiresAtMillis,
    }
  })
}
