import { registry } from '../../lib_base/controller/registry'
import { warmUpImageProvider } from '../../lib_base/image/warm_up_image_provider'
import { logger } from '../../lib_base/log/x_log'
import { appNavigator } from '../../lib_base/routers/navigator'
import { openPage } from '../../lib_base/routers/open_page'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { LiveRoomRouteArgs, liveRoomControllerTag } from '../../model/live_room/live_room_route_args'
import { type LiveRoomEntryPreview, liveRoomArgsOf } from '../../model/live_room/room/live_room_entry_preview'
import type { LiveRoomSessionSnapshot } from '../../model/live_room/session/live_room_session_snapshot'
import { ActiveLiveRoom } from '../../service/live_room/active_live_room'
import { type MediaSessionClaim, MediaSessionCoordinator } from '../media/media_session_coordinator'
import { LiveRoomInitialSnapshotRegistry } from './live_room_initial_snapshots'

/** What log lines call the ways into a room, and how long the cover may keep somebody waiting there. */
const entrances = {
  home: { entry: '首页打开语音房', page: '首页语音房路由', timeoutMs: 80 },
  invitation: { entry: '聊天语音房邀请', page: '聊天语音房邀请路由', timeoutMs: 2000 },
  mine: { entry: '我的语音房进入', page: '我的语音房路由', timeoutMs: 80 },
  window: { entry: '语音房悬浮球恢复', page: '语音房悬浮球恢复路由', timeoutMs: 80 },
} as const
export type LiveRoomEntranceName = keyof typeof entrances

/** Leads into a voice room, one at a time, and into none during a call. */
export class LiveRoomEntrance {
  static readonly instance = new LiveRoomEntrance()
  #isOpening = false
  readonly #warmUp: typeof warmUpImageProvider

  constructor(warmUp = warmUpImageProvider) {
    this.#warmUp = warmUp
  }

  /** False for who is in a call or in another room, and has been told so. */
  letsInto(roomId: string, from: LiveRoomEntranceName = 'home'): boolean {
    const { entry } = entrances[from]
    const claim = registry.find(MediaSessionCoordinator).currentClaim
    if (claim?.kind === 'call') {
      logger.info(`${entry}被拦截: 当前正在通话 targetRoomId=${roomId}`)
      AppToast.show('当前正在通话中，请先结束通话')
      return false
    }
    const active = roomOf(claim)
    if (!active || active.currentRoomId === roomId) return true
    logger.info(`${entry}被拦截: 已有其他语音房 roomId=${active.currentRoomId} targetRoomId=${roomId}`)
    AppToast.show('当前已在语音房中，请先退出房间')
    return false
  }

  /**
   * Done when the room's page is gone. Taps while the page is on its way do nothing. With a snapshot the user is in the
   * room already, and joins no more.
   */
  async open(
    room: LiveRoomRouteArgs,
    from: LiveRoomEntranceName = 'home',
    snapshot?: LiveRoomSessionSnapshot,
  ): Promise<void> {
    if (this.#isOpening) return
    const { entry, page, timeoutMs } = entrances[from]
    logger.info(`${entry}入口: roomId=${room.roomId} type=${room.initialRoomType}`)
    if (!this.letsInto(room.roomId, from)) return
    const media = registry.find(MediaSessionCoordinator)
    const claim = media.currentClaim
    const active = roomOf(claim)
    if (active) {
      logger.info(`${entry}恢复活跃房间: roomId=${room.roomId} scopeId=${claim?.scopeId}`)
      const resumed = active.buildResumeRouteArgs()
      return uncover(resumed.routeScopeId) ? undefined : enter(resumed, page)
    }
    if (claim) {
      logger.warning(
        `${entry}检测到失效媒体会话，已释放后重试: scopeId=${claim.scopeId} targetRoomId=${room.roomId}`,
      )
      media.releaseLiveRoom(claim.scopeId)
    }
    const origin = appNavigator.top
    this.#isOpening = true
    await this.#warmUp(room.initialPreviewRoom?.summary.coverUrl ?? '', { timeoutMs })
    this.#isOpening = false
    // Who has gone back meanwhile doesn't want to be taken there.
    if (origin?.isOpen === false) return logger.info(`${page}取消: 页面已卸载 roomId=${room.roomId}`)
    if (snapshot) LiveRoomInitialSnapshotRegistry.instance.seed(room.routeScopeId, snapshot)
    await enter(room, page)
  }
}

/** What a tap on a room's card does. */
export const enterLiveRoom = (known: LiveRoomEntryPreview, from?: LiveRoomEntranceName): Promise<void> =>
  LiveRoomEntrance.instance.open(liveRoomArgsOf(known), from)

/** Undefined for a claim whose room is lost. */
const roomOf = (claim: MediaSessionClaim | undefined): ActiveLiveRoom | undefined =>
  claim && registry.tryFind(ActiveLiveRoom, liveRoomControllerTag(claim.scopeId))

/** The room's own page may lie below, as when one taps an invitation in a chat over it. */
function uncover(routeScopeId: string): boolean {
  const { routes } = appNavigator
  const at = routes.findIndex(
    ({ args }) => args instanceof LiveRoomRouteArgs && args.routeScopeId === routeScopeId,
  )
  if (at >= 0) for (const above of routes.slice(at + 1)) above.close()
  return at >= 0
}

async function enter(room: LiveRoomRouteArgs, page: string): Promise<void> {
  const about = `roomId=${room.roomId} scopeId=${room.routeScopeId}`
  logger.info(`${page}发起: ${about}`)
  await openPage('/live-room', room, { allowDuplicates: true })
  logger.info(`${page}返回: ${about}`)
}
