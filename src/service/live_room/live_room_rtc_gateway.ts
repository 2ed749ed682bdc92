import type { EventStream } from '../../lib_base/util/event_stream'
import type { LiveRoomRtcEvent } from '../../model/live_room/session/live_room_rtc_event'
import type { LiveRoomRtcJoinOptions } from '../../model/live_room/session/live_room_rtc_join_options'

/** The voice room's door to its audio channel. Registered only while the app has an RTC app id. */
export abstract class LiveRoomRtcGateway {
  /** Gets the engine ready, so that a join is quick. Does nothing without a configured app id. */
  abstract prepare(): Promise<void>
  /** Joins the channel, or takes on the new role and audio state when it is joined already. */
  abstract join(options: LiveRoomRtcJoinOptions): Promise<void>
  /** While joined: takes on the role and audio state, in another channel if the options name one. */
  abstract sync(options: LiveRoomRtcJoinOptions): Promise<void>
  /** Cancels the joins that haven't succeeded yet and ends all audio. */
  abstract leave(): Promise<void>
  abstract renewToken(token: string): Promise<void>
  abstract setSpeakerEnabled(enabled: boolean): Promise<void>
  /** Matters only while the user publishes audio. */
  abstract setMicrophoneMuted(muted: boolean): Promise<void>
  /** Events arrive after the call that caused them has returned. */
  abstract readonly events: EventStream<LiveRoomRtcEvent>
}
