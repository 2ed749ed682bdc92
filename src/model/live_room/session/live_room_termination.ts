/** What the user reads whose stay the back end has ended. */
export const liveRoomEndings = {
  roomClosed: '房间已关播',
  kicked: '你已被移出房间',
  blacklisted: '你已被移出并限制进入该房间',
  sessionReplaced: '当前语音房会话已在其他设备替换',
  heartbeatRejected: '当前语音房会话已结束',
} as const
export type LiveRoomTerminationReason = keyof typeof liveRoomEndings

/** The back end has ended the session. */
export interface LiveRoomTermination {
  readonly reason: LiveRoomTerminationReason
  /** For the user. */
  readonly message: string
}
