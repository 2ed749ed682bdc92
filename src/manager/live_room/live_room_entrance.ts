import { registry } from '../../lib_base/controller/registry'
import { warmUpImageProvider } from '../../lib_base/image/warm_up_image_provider'
import { logger } from '../../lib_base/log/x_log'
import { openPage } from '../../lib_base/routers/open_page'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { type LiveRoomEntryPreview, liveRoomArgsOf } from '../../model/live_room/live_room_entry_preview'
import { type LiveRoomRouteArgs, liveRoomControllerTag } from '../../model/live_room/live_room_route_args'
import { ActiveLiveRoom } from '../../service/live_room/active_live_room'
import { MediaSessionCoordinator } from '../media/media_session_coordinator'

/** Leads into a voice room, one at a time, and into none during a call. */
export class LiveRoomEntrance {
  static readonly instance = new LiveRoomEntrance()
  #isOpening = false
  readonly #warmUp: (address: string) => Promise<void>

  constructor(warmUp = warmUpImageProvider) {
    this.#warmUp = warmUp
  }

  /** Done when the room's page is gone. Taps while the page is on its way do nothing. */
  async open(room: LiveRoomRouteArgs): Promise<void> {
    if (this.#isOpening) return
    logger.info(`首页打开语音房入口: roomId=${room.roomId} type=${room.initialRoomType}`)
    const media = registry.find(MediaSessionCoordinator)
    const claim = media.currentClaim
    if (claim?.kind === 'call') return AppToast.show('当前正在通话中，请先结束通话')
    if (claim) {
      const active = registry.tryFind(ActiveLiveRoom, liveRoomControllerTag(claim.scopeId))
      const scope = `scopeId=${claim.scopeId}`
      if (active?.currentRoomId === room.roomId) {
        logger.info(`首页打开语音房恢复活跃房间: roomId=${room.roomId} ${scope}`)
        return enter(active.buildResumeRouteArgs())
      }
      if (active) {
        const rooms = `roomId=${active.currentRoomId} targetRoomId=${room.roomId}`
        logger.info(`首页打开语音房被拦截: 已有其他语音房 ${rooms} ${scope}`)
        return AppToast.show('当前已在语音房中，请先退出房间')
      }
      logger.warning(`首页打开语音房检测到失效媒体会话，已释放后重试: ${scope} targetRoomId=${room.roomId}`)
      media.releaseLiveRoom(claim.scopeId)
    }
    this.#isOpening = true
    await this.#warmUp(room.initialPreviewRoom?.summary.coverUrl ?? '')
    this.#isOpening = false
    await enter(room)
  }
}

/** What a tap on a room's card, link or invitation does. */
export const enterLiveRoom = (known: LiveRoomEntryPreview): Promise<void> =>
  LiveRoomEntrance.instance.open(liveRoomArgsOf(known))

async function enter(room: LiveRoomRouteArgs): Promise<void> {
  logger.info(`首页语音房路由发起: roomId=${room.roomId} scopeId=${room.routeScopeId}`)
  await openPage('/live-room', room, { allowDuplicates: true })
  logger.info(`首页语音房路由返回: roomId=${room.roomId} scopeId=${room.routeScopeId}`)
}
