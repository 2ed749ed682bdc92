/** The names that the app's own messages travel under. */
export const ImMessageIdentifier = {
  gift: 'KQ:Gift',
  callSummary: 'KQ:CallSummary',
  sysNotify: 'KQ:SysNotify',
  logUploadCommand: 'KQ:LogUploadCommand',
  callSignal: 'VT:CallSignal',
  liveRoomEvent: 'VT:LiveRoomEvent',
} as const

/** The account that the back end's notices come from. */
export const imSystemUserId = 'VT_SYS_001'

/** The one system notice that people may send each other: an invitation into a voice room. */
export const liveRoomInviteBizType = 'LIVE_ROOM_INVITE'
