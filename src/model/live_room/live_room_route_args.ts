import type { LiveRoomType } from './room/live_room_type'
import type { LiveRoomViewData } from './room/live_room_view_data'

export interface LiveRoomOpening {
  readonly roomId: string
  /** What the opener expects before any data arrives. */
  readonly initialRoomType?: LiveRoomType
  readonly initialPreviewRoom?: LiveRoomViewData
}

let nextScope = 1

/** The tag that a room's controller is registered under. */
export const liveRoomControllerTag = (routeScopeId: string): string => `live_room_shell_${routeScopeId}`

/**
 * The arguments of "/live-room". Every new opening has a scope of its own, which names all that belongs to it; only
 * going back into a minimised room uses one again.
 */
export class LiveRoomRouteArgs implements LiveRoomOpening {
  readonly roomId: string
  readonly initialRoomType?: LiveRoomType
  readonly initialPreviewRoom?: LiveRoomViewData
  readonly routeScopeId: string

  constructor(opening: LiveRoomOpening, routeScopeId = `scope_${nextScope++}`) {
    this.roomId = opening.roomId
    this.initialRoomType = opening.initialRoomType
    this.initialPreviewRoom = opening.initialPreviewRoom
    this.routeScopeId = routeScopeId
  }

  get controllerTag(): string {
    return liveRoomControllerTag(this.routeScopeId)
  }
}

/** What the floating window of a minimised room shows. */
export interface LiveRoomMiniEntryData {
  /** Opens the running room again. */
  readonly routeArgs: LiveRoomRouteArgs
  readonly roomId: string
  readonly roomName: string
  readonly coverUrl: string
  readonly speakerRtcUserId: string
  readonly speakerName: string
  readonly speakerAvatar: string
  readonly hasActiveSpeaker: boolean
}
