import { registry } from '../../lib_base/controller/registry'
import { warmUpImageProvider } from '../../lib_base/image/warm_up_image_provider'
import { logger } from '../../lib_base/log/x_log'
import { appNavigator } from '../../lib_base/routers/navigator'
import { openPage } from '../../lib_base/routers/open_page'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { type LiveRoomEntryPreview, liveRoomArgsOf } from '../../model/live_room/live_room_entry_preview'
import { LiveRoomRouteArgs, liveRoomControllerTag } from '../../model/live_room/live_room_route_args'
import { ActiveLiveRoom } from '../../service/live_room/active_live_room'
import { MediaSessionCoordinator } from '../media/media_session_coordinator'

/** What log lines call the ways into a room, and how long the cover may keep somebody waiting there. */
const entrances = {
  home: { entry: '首页打开语音房', page: '首页语音房路由', timeoutMs: 80 },
  invitation: { entry: '聊天语音房邀请', page: '聊天语音房邀请路由', timeoutMs: 2000 },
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

  /** Done when the room's page is gone. Taps while the page is on its way do nothing. */
  async open(room: LiveRoomRouteArgs, from: LiveRoomEntranceName = 'home'): Promise<void> {
    if (this.#isOpening) return
    const { entry, page, timeoutMs } = entrances[from]
    const target = `targetRoomId=${room.roomId}`
    logger.info(`${entry}入口: roomId=${room.roomId} type=${room.initialRoomType}`)
    const media = registry.find(MediaSessionCoordinator)
    const claim = media.currentClaim
    if (claim?.kind === 'call') {
      logger.info(`${entry}被拦截: 当前正在通话 ${target}`)
      return AppToast.show('当前正在通话中，请先结束通话')
    }
    if (claim) {
      const active = registry.tryFind(ActiveLiveRoom, liveRoomControllerTag(claim.scopeId))
      const scope = `scopeId=${claim.scopeId}`
      if (active?.currentRoomId === room.roomId) {
        logger.info(`${entry}恢复活跃房间: roomId=${room.roomId} ${scope}`)
        if (uncover(claim.scopeId)) return
        return enter(active.buildResumeRouteArgs(), page)
      }
      if (active) {
        logger.info(`${entry}被拦截: 已有其他语音房 roomId=${active.currentRoomId} ${target} ${scope}`)
        return AppToast.show('当前已在语音房中，请先退出房间')
      }
      logger.warning(`${entry}检测到失效媒体会话，已释放后重试: ${scope} ${target}`)
      media.releaseLiveRoom(claim.scopeId)
    }
    const origin = appNavigator.top
    this.#isOpening = true
    await this.#warmUp(room.initialPreviewRoom?.summary.coverUrl ?? '', { timeoutMs })
    this.#isOpening = false
    // Who has gone back meanwhile doesn't want to be taken there.
    if (origin?.isOpen === false) logger.info(`${page}取消: 页面已卸载 roomId=${room.roomId}`)
    else await enter(room, page)
  }
}

/** What a tap on a room's card does. */
export const enterLiveRoom = (known: LiveRoomEntryPreview): Promise<void> =>
  LiveRoomEntrance.instance.open(liveRoomArgsOf(known))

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
  logger.info(`${page}发起: roomId=${room.roomId} scopeId=${room.routeScopeId}`)
  await openPage('/live-room', room, { allowDuplicates: true })
  logger.info(`${page}返回: roomId=${room.roomId} scopeId=${room.routeScopeId}`)
}
