/*
 * Translates the join options into the engine's media options and a flag for local audio, and can
 * put both into one line of text. Video is neither published nor subscribed to, whatever the
 * options say.
 */
import type { LiveRoomRtcJoinOptions } from '../../model/live_room/session/live_room_rtc_join_options'
import type { RtcChannelMediaOptions } from '../../platform/rtc/rtc_engine'

/** How a user takes part, as the engine is told. */
export interface LiveRoomRtcPart {
  readonly media: RtcChannelMediaOptions
  readonly hasLocalAudio: boolean
}

/**
 * Whoever publishes is a broadcaster, even with the role 'audience'. Muting changes
 * `hasLocalAudio` alone: with `publishAudio` and `microphoneMuted` both true, the microphone track
 * stays published and `hasLocalAudio` is false.
 */
export function partOf({
  role,
  publishAudio,
  subscribeAudio,
  microphoneMuted,
}: LiveRoomRtcJoinOptions): LiveRoomRtcPart {
  return {
    media: {
      publishCameraTrack: false,
      publishMicrophoneTrack: publishAudio,
      autoSubscribeAudio: subscribeAudio,
      autoSubscribeVideo: false,
      clientRoleType: publishAudio || role !== 'audience' ? 'clientRoleBroadcaster' : 'clientRoleAudience',
      channelProfile: 'channelProfileLiveBroadcasting',
    },
    hasLocalAudio: publishAudio && !microphoneMuted,
  }
}

export function describePart(
  options: LiveRoomRtcJoinOptions,
  { media, hasLocalAudio }: LiveRoomRtcPart,
): string {
  return [
    `channel=${options.resolvedChannelId}`,
    `uid=${options.resolvedUid}`,
    `role=${media.clientRoleType}`,
    `publishAudio=${media.publishMicrophoneTrack}`,
    `microphoneMuted=${options.microphoneMuted}`,
    `localAudioEnabled=${hasLocalAudio}`,
  ].join(' ')
}
