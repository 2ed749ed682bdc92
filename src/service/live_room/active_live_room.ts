import type { LiveRoomRouteArgs } from '../../model/live_room/live_room_route_args'

/**
 * The room that the user is in, also while it is minimised. Its controller is registered as one, under its
 * `controllerTag`.
 */
export abstract class ActiveLiveRoom {
  abstract readonly currentRoomId: string
  /** Opens its page again. */
  abstract buildResumeRouteArgs(): LiveRoomRouteArgs
}
