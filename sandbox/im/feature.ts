/*
 * Connects the chat to the outside: a socket for live messages, two routes that store and serve
 * media, and two that tell an app about the person it writes to. The services are looked up once
 * at installation and hold all the state. The handlers only check the request, ask the services
 * and shape the answer.
 */
import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { Blacklist } from './blacklist'
import { Connection } from './connection'
import { ImService } from './im_service'
import { MediaFiles } from './media_files'
import { SYSTEM, systemProfile } from './message'

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const accounts = sandbox.service(Accounts)
  const blacklist = sandbox.service(Blacklist)
  const im = sandbox.service(ImService)
  const media = sandbox.service(MediaFiles)

  sandbox.socket('/im', (socket, request) => new Connection(sandbox, socket, request))

  // The chat token in the header decides who may upload. It is checked before the body is saved,
  // so a void token stores nothing.
  api.guest('POST', '/media/im', async ({ request }) => {
    if (!accounts.findByImToken(String(request.headers['x-im-token'])))
      throw new ApiError(403, '聊天凭证已失效')
    return { path: await media.save(request) }
  })
  api.guest('GET', '/media/im/:name', ({ params }) => media.read(params.name ?? ''))

  // An unknown target is no error here: the input is hidden and the roles are empty, whereas
  // get-simple-info answers 404.
  api.user('GET', '/api/v1/im/chat-info', ({ query, userId }) => {
    const peer = accounts.find(query.targetId ?? '')
    return {
      banSendMsg: accounts.find(userId)?.banInfo?.banSendMsg ?? false,
      // Nothing reaches who has closed their account.
      showInput: peer !== undefined && !peer.isClosed,
      isBlocked: blacklist.has(userId, query.targetId ?? ''),
      roles: peer?.roles ?? [],
    }
  })
  api.user('GET', '/api/v1/im/get-simple-info', ({ query }) => {
    const { targetId = '' } = query
    // This comes before any lookup because isOnline goes by attached devices, and the system
    // counts as available without one.
    if (targetId === SYSTEM) return simpleInfo(systemProfile, true)
    if (!accounts.find(targetId)) throw new ApiError(404, '用户不存在')
    return simpleInfo(accounts.profile(targetId), im.isOnline(targetId))
  })
}

/** What anyone may know of a user. */
function simpleInfo(profile: Readonly<Record<string, unknown>>, available: boolean): object {
  // Only the fields picked here get out, so one that is added to the profile stays inside until it
  // is named here too.
  const { userId, nickname, avatar, avatarFrameSnapshot, chatBubbleSnapshot, gender, roles } = profile
  return {
    uid: userId,
    nickname,
    avatar,
    avatarFrame: avatarFrameSnapshot,
    chatBubble: chatBubbleSnapshot,
    gender,
    roles,
    isCompanion: Array.isArray(roles) && roles.includes('COMPANION'),
    available,
  }
}
