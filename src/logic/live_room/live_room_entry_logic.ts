/*
 * Checks the arguments of a route to a voice room. `args` yields them only with a room id that
 * isn't blank; otherwise `onReady` closes the route and tells the user.
 */
import { BaseLogic } from '../../lib_base/controller/base_logic'
import type { Route } from '../../lib_base/routers/route'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { LiveRoomRouteArgs } from '../../model/live_room/live_room_route_args'

/** Lets nobody in who doesn't say which room. */
export class LiveRoomEntryLogic extends BaseLogic {
  constructor(private readonly route: Route) {
    super({ viewState: 'idle' })
  }

  get args(): LiveRoomRouteArgs | undefined {
    const { args } = this.route
    // The id is trimmed for the check only.
    return args instanceof LiveRoomRouteArgs && args.roomId.trim() !== '' ? args : undefined
  }

  protected override onReady(): void {
    if (this.args) return
    this.route.close()
    AppToast.show('房间信息有误，请重新进入')
  }
}
