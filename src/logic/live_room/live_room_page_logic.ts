import { untracked } from '@preact/signals'
import { BaseLogic } from '../../lib_base/controller/base_logic'
import { registry } from '../../lib_base/controller/registry'
import { logger } from '../../lib_base/log/x_log'
import type { Route } from '../../lib_base/routers/route'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { LiveRoomRouteArgs } from '../../model/live_room/live_room_route_args'
import { browserLifeCycle } from '../../platform/host/app_life_cycle'
import { AppScreenAwakeService } from '../../service/screen/app_screen_awake_service'
import { LiveRoomShellLogic } from './live_room_shell_logic'

/** The page of a visit to the voice rooms. The visit goes on in the floating window when the page closes for that. */
export class LiveRoomPageLogic extends BaseLogic {
  readonly room: LiveRoomShellLogic | undefined
  readonly #minimizing = new SingleFlight<void>()

  constructor(private readonly route: Route) {
    super({ viewState: 'idle' })
    const { args } = route
    if (!(args instanceof LiveRoomRouteArgs) || args.roomId.trim() === '') return
    const room = LiveRoomShellLogic.heldBy(this, args)
    this.room = room
    const about = `roomId=${args.roomId} controllerTag=${args.controllerTag}`
    logger.info(`语音房页面初始化: ${about} routeScopeId=${args.routeScopeId}`)
    this.effect(() => {
      if (route.isVisible) untracked(() => room.exit.resumeFromMinimize())
    })
    const lease = registry.tryFind(AppScreenAwakeService)?.acquire(`live_room:${args.routeScopeId}`)
    if (lease) this.own(() => lease.release())
    this.own(
      browserLifeCycle.onChange((state) => {
        logger.info(`语音房页面生命周期变化: roomId=${room.currentRoomId} state=${state}`)
        if (state === 'resumed') void room.audio.recoverRtcAfterAppResumed()
        else room.effects.stop()
      }),
    )
    this.own(route.interceptBack(() => this.#goBack(room)))
    this.listen(room.exit.roomClosedIntents, () => this.route.close())
    this.own(() =>
      logger.info(`语音房页面释放: ${about} keepAliveForMinimize=${room.exit.keepAliveForMinimize}`),
    )
  }

  protected override onReady(): void {
    const { room } = this
    // The visit may have ended while the page was on its way.
    if (room?.isActive && !room.exit.hasClosed) return
    this.route.close()
    if (!room) AppToast.show('房间信息有误，请重新进入')
  }

  /** Who goes back stays in the room. Only one that was never entered is left. */
  #goBack({ state, entry, exit, pager, currentRoomId }: LiveRoomShellLogic): boolean {
    // The back end may still refuse to end the broadcast.
    if (exit.isClosingRoom) return true
    if (pager.isSwitchPanelOpen) {
      pager.closeSwitchPanel()
      return true
    }
    if (!state.snapshot && (entry.state === 'error' || state.lastErrorMessage.trim() !== '')) {
      logBack(currentRoomId, 'remove_error_route')
      return false
    }
    void this.minimize()
    return true
  }

  readonly minimize = (): Promise<void> =>
    this.#minimizing.run(async () => {
      if (!this.room) return
      const { exit, pager, currentRoomId } = this.room
      pager.closeSwitchPanel()
      const isMinimized = await exit.minimizeToOverlay()
      logBack(currentRoomId, isMinimized ? 'minimized' : 'blocked')
      if (isMinimized) this.route.close()
    })

  readonly exit = (): void => {
    this.room?.exit.exitRoom()
    this.leave()
  }

  /** Only the page goes. What that means for the room, others have decided. */
  readonly leave = (): void => this.route.close()
}

const logBack = (roomId: string, result: string) =>
  logger.info(`语音房页面返回处理结束: roomId=${roomId} result=${result}`)
