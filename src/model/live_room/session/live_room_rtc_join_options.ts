import { record } from '../../../lib_base/util/record'
import { readInt } from '../../../lib_base/util/record_reader'
import type { LiveRoomParticipantRole } from '../people/live_room_participant_role'

interface LiveRoomRtcJoinFields {
  readonly roomId: string
  readonly rtcUserId: string
  readonly role: LiveRoomParticipantRole
  /** Blank: the app's configured one. */
  readonly appId: string
  readonly channelId: string
  readonly uid: number
  readonly token: string
  readonly microphoneMuted: boolean
  readonly publishAudio: boolean
  readonly subscribeAudio: boolean
}

/** How the user takes part in a room's audio channel. */
export class LiveRoomRtcJoinOptions extends record<LiveRoomRtcJoinFields>() {
  get resolvedChannelId(): string {
    return this.channelId.trim() || this.roomId.trim()
  }

  /** 0 when there is none. */
  get resolvedUid(): number {
    return this.uid > 0 ? this.uid : Math.max(0, readInt(this.rtcUserId))
  }
}
