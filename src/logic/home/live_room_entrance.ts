/*
 * Turns a tap on a voice room into a route push, a resume or a toast, depending on what holds the
 * media session. A call refuses the tap. A claim whose controller is still registered resumes the
 * same room or refuses a different one, while a claim without a controller is released and the tap
 * goes on as if nothing were held. Only this fresh path warms up the cover and sets the flag that
 * swallows further taps.
 */
import { registry } from '../../lib_base/controller/registry'
import { logger } from '../../lib_base/log/x_log'
import { navigator } from '../../lib_base/routers/navigator'
import { warmUpImageProvider } from '../../lib_base/util/warm_up_image'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { MediaSessionCoordinator } from '../../manager/media/media_session_coordinator'
import { type LiveRoomRouteArgs, liveRoomControllerTag } from '../../model/live_room/live_room_route_args'
import { ActiveLiveRoom } from '../../service/live_room/active_live_room'

/** Leads into a voice room, one at a time, and into none during a call. */
export class LiveRoomEntrance {
  #isOpening = false
  readonly #media: MediaSessionCoordinator
  readonly #warmUp: (address: string) => Promise<void>

  constructor(media = registry.find(MediaSessionCoordinator), warmUp = warmUpImageProvider) {
    this.#media = media
    this.#warmUp = warmUp
  }

  /** Done when the room's page is gone. Taps while the page is on its way do nothing. */
  async open(room: LiveRoomRouteArgs): Promise<void> {
    if (this.#isOpening) return
    logger.info(`首页打开语音房入口: roomId=${room.roomId} type=${room.initialRoomType}`)
    const claim = this.#media.currentClaim
    if (claim?.kind === 'call') return AppToast.show('当前正在通话中，请先结束通话')
    if (claim) {
      // The claim's scope id tags the controller in the registry, so a claim finds its room by
      // scope; the room ids are compared only afterwards.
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
      this.#media.releaseLiveRoom(claim.scopeId)
    }
    this.#isOpening = true
    await this.#warmUp(room.initialPreviewRoom?.summary.coverUrl ?? '')
    // Cleared before the push, since enter settles only once the page is gone; held until then,
    // the flag would turn down taps for the whole visit.
    this.#isOpening = false
    await enter(room)
  }
}

async function enter(room: LiveRoomRouteArgs): Promise<void> {
  logger.info(`首页语音房路由发起: roomId=${room.roomId} scopeId=${room.routeScopeId}`)
  await navigator.push('/live-room', room, { allowDuplicates: true })
  logger.info(`首页语音房路由返回: roomId=${room.roomId} scopeId=${room.routeScopeId}`)
}
