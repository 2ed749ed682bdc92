import { readMember, readText } from '../../../lib_base/util/record_reader'

/** What happened in a room, with the name that it travels under. */
export const LiveRoomChatroomEventType = {
  createRoom: 'CREATE_ROOM',
  closeRoom: 'CLOSE_ROOM',
  autoCloseRoom: 'AUTO_CLOSE_ROOM',
  joinRoom: 'JOIN_ROOM',
  leaveRoom: 'LEAVE_ROOM',
  applyMic: 'APPLY_MIC',
  cancelApply: 'CANCEL_APPLY',
  approveApply: 'APPROVE_APPLY',
  rejectApply: 'REJECT_APPLY',
  applyTimeout: 'APPLY_TIMEOUT',
  micUp: 'MIC_UP',
  micDown: 'MIC_DOWN',
  kickMic: 'KICK_MIC',
  heartbeatKick: 'HEARTBEAT_KICK',
  muteUser: 'MUTE_USER',
  unmuteUser: 'UNMUTE_USER',
  addManager: 'ADD_MANAGER',
  removeManager: 'REMOVE_MANAGER',
  updateSettings: 'UPDATE_SETTINGS',
  sendMessage: 'SEND_MESSAGE',
  clearMessage: 'CLEAR_MESSAGE',
  sendGift: 'SEND_GIFT',
  kickUser: 'KICK_USER',
  banUser: 'BAN_USER',
  unknown: '',
} as const
export type LiveRoomChatroomEventType = keyof typeof LiveRoomChatroomEventType

export const readLiveRoomEventType = (value: unknown): LiveRoomChatroomEventType =>
  readMember(readText(value).replaceAll('-', '_'), LiveRoomChatroomEventType, 'unknown')

/** They change nothing that the room's snapshot holds, or the entries tell it. */
const withoutRefresh: ReadonlySet<LiveRoomChatroomEventType> = new Set([
  'createRoom',
  'joinRoom',
  'leaveRoom',
  'heartbeatKick',
  'sendMessage',
  'sendGift',
  'unknown',
])
/** Of these people come and go too often, or they have a line of their own. */
const withoutLine: ReadonlySet<LiveRoomChatroomEventType> = new Set([
  'leaveRoom',
  'heartbeatKick',
  'sendMessage',
  'sendGift',
  'unknown',
])

export const refreshesSnapshot = (type: LiveRoomChatroomEventType): boolean => !withoutRefresh.has(type)
export const hasSystemLine = (type: LiveRoomChatroomEventType): boolean => !withoutLine.has(type)
