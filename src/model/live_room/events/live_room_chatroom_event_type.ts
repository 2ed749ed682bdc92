import { readMember, readText } from '../../../lib_base/util/record_reader'
import type { LiveRoomTerminationReason } from '../session/live_room_termination'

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

interface EventMeaning {
  /**
   * Its message stands in the public feed. People leave too often for that; messages and gifts have lines of
   * their own.
   */
  readonly hasLine: boolean
  /** The event changes something that the room's snapshot holds and the entries don't tell. */
  readonly refreshesSnapshot: boolean
  /** How a stay ends with it: everybody's when the room closes, else that of whom the event is about. */
  readonly ending: LiveRoomTerminationReason | undefined
}

const silent: EventMeaning = { hasLine: false, refreshesSnapshot: false, ending: undefined }
const told: EventMeaning = { ...silent, hasLine: true }
const change: EventMeaning = { ...told, refreshesSnapshot: true }

/** What the room does about each event, besides what belongs to one of them alone. */
export const liveRoomEvents: Readonly<Record<LiveRoomChatroomEventType, EventMeaning>> = {
  createRoom: told,
  closeRoom: { ...change, ending: 'roomClosed' },
  autoCloseRoom: { ...change, ending: 'roomClosed' },
  joinRoom: told,
  leaveRoom: silent,
  applyMic: change,
  cancelApply: change,
  approveApply: change,
  rejectApply: change,
  applyTimeout: change,
  micUp: change,
  micDown: change,
  kickMic: change,
  heartbeatKick: { ...silent, ending: 'kicked' },
  muteUser: change,
  unmuteUser: change,
  addManager: change,
  removeManager: change,
  updateSettings: change,
  sendMessage: silent,
  clearMessage: change,
  sendGift: silent,
  kickUser: { ...change, ending: 'kicked' },
  banUser: { ...change, ending: 'blacklisted' },
  unknown: silent,
}
