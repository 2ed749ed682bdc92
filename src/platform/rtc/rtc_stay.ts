import type { Loudspeaker } from './loudspeaker'
import type { RtcChannelProfile, RtcConnection, RtcEngineEventHandler, RtcJoinRequest } from './rtc_engine'
import type { VideoViews } from './video_views'

export type MediaKind = 'audio' | 'video'
export type SentTracks = Readonly<Record<MediaKind, MediaStreamTrack | undefined>>

/** How loud a member has been since the last time, from 0 to 1. */
export interface MemberLevel {
  readonly uid: number
  readonly level: number
}

/** One stay in a channel, from joining to leaving, over every loss of the connection. All that a service does. */
export interface RtcStay {
  readonly connection: RtcConnection
  readonly hasJoined: boolean
  /** Whether this user's sound and pictures may go out, as far as the service tells. */
  readonly mayPublish: boolean
  /** What goes out from now on. A track may be ended by the service. */
  publish(speaks: boolean, tracks: SentTracks): void
  subscribe(audio: boolean, video: boolean): void
  renew(token: string): void
  /** The levels of the members that are heard now. */
  readLevels(): Promise<readonly MemberLevel[]>
  close(): void
}

export interface RtcStayOptions {
  readonly appId: string
  readonly profile: RtcChannelProfile
  readonly request: RtcJoinRequest
  readonly withVideo: boolean
  /** Whom to tell. It is asked for at each event, as it may have changed. */
  handler(): RtcEngineEventHandler
  /** Where the others' sound and pictures go. */
  readonly loudspeaker: Pick<Loudspeaker, 'play' | 'stop'>
  readonly views: Pick<VideoViews, 'set'>
  /** The stay has begun, or the right to publish has come or gone. */
  onRightsChanged(): void
}

export type OpenRtcStay = (options: RtcStayOptions) => RtcStay
