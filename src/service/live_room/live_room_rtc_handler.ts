/*
 * Turns the callbacks of the RTC engine into `LiveRoomRtcEvent`s and passes them to `emit`. The
 * callbacks go through `tell`, which adds the time and fills in the user, while `channelOf` fills
 * in the channel. The handler keeps no state: it calls `room` whenever it needs a missing value,
 * so one handler can serve a room whose channel changes.
 */
import { logger } from '../../lib_base/log/x_log'
import { LiveRoomRtcEvent } from '../../model/live_room/session/live_room_rtc_event'
import type { Clock } from '../../platform/clock/clock'
import { type RtcConnection, type RtcEngineEventHandler, RtcQuality } from '../../platform/rtc/rtc_engine'

interface Room {
  /** The channel that is joined; empty when none is. */
  readonly channelId: string
  readonly uid: number
}

/**
 * Fixed loss rates, not measured ones. A quality that isn't listed counts as 0.
 */
const lossOf: Partial<Record<RtcQuality, number>> = {
  [RtcQuality.qualityPoor]: 0.05,
  [RtcQuality.qualityBad]: 0.12,
  [RtcQuality.qualityVbad]: 0.25,
  [RtcQuality.qualityDown]: 0.25,
}

/** Tells what the engine reports as events of the room. */
export function liveRoomRtcHandler(
  room: () => Room,
  clock: Pick<Clock, 'now'>,
  emit: (event: LiveRoomRtcEvent) => void,
): RtcEngineEventHandler {
  // A uid of 0 is replaced by the room's: with room uid 42 the event names '42', and when that is
  // 0 too, the id is empty. `more` is spread last, so its fields win over the common ones.
  const tell = (
    kind: LiveRoomRtcEvent['kind'],
    rtcRoomId: string,
    uid: number,
    more: Partial<LiveRoomRtcEvent> = {},
  ) => {
    // The engine calls the local user 0.
    const rtcUserId = String(uid || room().uid || '')
    emit(new LiveRoomRtcEvent({ kind, atMillis: clock.now(), rtcRoomId, rtcUserId, ...more }))
  }
  const channelOf = (connection: RtcConnection) => connection.channelId || room().channelId

  return {
    onJoinChannelSuccess: (connection) =>
      tell('remoteFirstFrame', channelOf(connection), connection.localUid),
    // Uses no connection, so the error is put down to the channel that the room names at this
    // moment.
    onError: ({ code }) => tell('sdkError', room().channelId, 0, { code }),
    onDeviceFailed: (connection) => tell('microphoneFailed', channelOf(connection), 0),
    onAudioVolumeIndication(connection, speakers, _speakerNumber, totalVolume) {
      // A speaker without a volume of its own gets the total; a volume of 0 stays 0, as the
      // default replaces undefined alone. An empty list emits nothing.
      for (const { uid, volume = totalVolume } of speakers)
        tell('liveMixMemberAudioVolume', channelOf(connection), uid, { volume })
    },
    onNetworkQuality: (connection, remoteUid, _txQuality, rxQuality) =>
      tell('networkStats', channelOf(connection), remoteUid, {
        code: rxQuality,
        packageLostRate: lossOf[rxQuality] ?? 0,
      }),
    onUserJoined: (connection, remoteUid) => tell('remoteUserJoined', channelOf(connection), remoteUid),
    onUserOffline: (connection, remoteUid, reason) =>
      tell('remoteUserOffline', channelOf(connection), remoteUid, { message: reason }),
    onRequestToken(connection) {
      logger.warning(`语音房声网 RTC 请求刷新 token: channel=${channelOf(connection)}`)
      tell('tokenRequested', channelOf(connection), connection.localUid)
    },
    onTokenPrivilegeWillExpire(connection) {
      logger.warning(`语音房声网 RTC token 即将过期: channel=${channelOf(connection)}`)
      tell('tokenWillExpire', channelOf(connection), connection.localUid)
    },
  }
}
