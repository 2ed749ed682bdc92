import { LiveRoomRouteArgs } from '../live_room_route_args'
import type { LiveRoomMessageItem, LiveRoomSeatData } from './live_room_records'
import { type LiveRoomType, LiveRoomTypeRegistry } from './live_room_type'
import { Audio11SeatRoomViewData, LiveRoomViewData, type LiveRoomViewFields } from './live_room_view_data'

/** A preview of a room type without seats. It keeps messages, as a voice room does. */
class PreviewUnsupportedLiveRoomViewData extends LiveRoomViewData {}

export interface LiveRoomEntryPreview {
  readonly roomId: string
  readonly roomName: string
  readonly roomType: LiveRoomType
  readonly coverUrl: string
  readonly heatText: string
  readonly tagText: string
  readonly backgroundUrl?: string
  /** The first is the owner's; the others sit on the first seats. */
  readonly memberAvatarSources?: readonly string[]
}

/** The room as far as its card or link tells, for the moment until the back end has told the rest. */
export function buildLiveRoomEntryPreviewRoom(known: LiveRoomEntryPreview): LiveRoomViewData {
  const typeSpec = LiveRoomTypeRegistry.resolve(known.roomType)
  const roomId = known.roomId.trim()
  const coverUrl = known.coverUrl.trim()
  const heatText = known.heatText.trim() || '0'
  const avatars = (known.memberAvatarSources ?? [])
    .map((avatar) => avatar.trim())
    .filter((avatar) => avatar !== '')
    .slice(0, 4)
  const summary = {
    roomId,
    roomName: known.roomName.trim() || '语音厅',
    preferredType: known.roomType,
    coverUrl,
    heatText,
    tagText: known.tagText.trim() || typeSpec.displayName,
  }
  const fields: LiveRoomViewFields = {
    summary,
    typeSpec,
    header: {
      ownerAvatar: avatars[0] ?? coverUrl,
      ownerAvatarFrameUrl: '',
      roomName: summary.roomName,
      badgeText: summary.tagText,
      visitorAvatars: avatars.slice(0, 3),
    },
    backgroundUrl: known.backgroundUrl?.trim() ?? '',
    announcement: '',
    announcementProvided: false,
    eventFeed: [],
    eventFeedProvided: false,
    featuredMessage: { avatar: '', avatarFrameUrl: '', nickname: '', badgeText: '', message: '' },
    promoCard: { imageUrl: coverUrl, indicatorCount: 1, activeIndicatorIndex: 0 },
    switchPanelData: { recentRooms: [summary], recommendedRooms: [], currentRoomId: roomId },
    messagePanelItemsOverride: [],
  }
  if (known.roomType !== 'audio11Seat') return new PreviewUnsupportedLiveRoomViewData(fields)
  return new Audio11SeatRoomViewData({
    ...fields,
    seats: Array.from({ length: 10 }, (_, at) => previewSeat(roomId, heatText, at + 1, avatars[at + 1])),
    hostSeat: {
      ...emptySeat,
      seatId: `${roomId}_preview_host`,
      displayName: '主持位',
      heatText,
      isHost: true,
    },
    bottomActions: { inputHint: '嗨～', applyMicLabel: '申请上麦', showApplyMic: true },
    members: [],
    moderators: [],
    receptions: [],
  })
}

/** The arguments that open a room from what its card or link tells, under a new scope. */
export const liveRoomArgsOf = (known: LiveRoomEntryPreview): LiveRoomRouteArgs =>
  new LiveRoomRouteArgs({
    roomId: known.roomId.trim(),
    initialRoomType: known.roomType,
    initialPreviewRoom: buildLiveRoomEntryPreviewRoom(known),
  })

export const emptySeat: LiveRoomSeatData = {
  seatId: '',
  userId: '',
  rtcUserId: '',
  seatIndex: 0,
  status: 'idle',
  displayName: '虚位以待',
  heatText: '',
  avatar: '',
  avatarFrameUrl: '',
  gender: 'unknown',
  isHost: false,
  showMoonDecoration: false,
  isSpeaking: false,
  isNetworkWeak: false,
}

function previewSeat(roomId: string, heatText: string, index: number, avatar?: string): LiveRoomSeatData {
  const seat = { ...emptySeat, seatId: `${roomId}_preview_seat_${index}`, seatIndex: index, heatText }
  if (avatar === undefined) return seat
  const userId = `${roomId}_preview_user_${index}`
  return { ...seat, status: 'occupied', userId, displayName: `${index}号麦`, avatar }
}

/** Turns a room that is known whole into the preview of entering it again. */
export const buildLiveRoomEntryPreviewRoomFromRoom = (room: LiveRoomViewData): LiveRoomViewData =>
  buildLiveRoomEntryPreviewRoom({
    ...room.summary,
    roomType: room.summary.preferredType,
    backgroundUrl: room.backgroundUrl,
    memberAvatarSources: [room.header.ownerAvatar, ...room.header.visitorAvatars],
  })

export const sanitizeLiveRoomMessageFeedOverride = (
  messages: readonly LiveRoomMessageItem[] | undefined,
): readonly LiveRoomMessageItem[] | undefined => messages?.filter((message) => message.text.trim() !== '')

/** Rooms that this app can't show keep no messages: they come back unchanged. */
export function copyLiveRoomWithMessageFeed<Room extends LiveRoomViewData>(
  room: Room,
  messages: readonly LiveRoomMessageItem[],
): Room {
  const keepsMessages =
    room instanceof Audio11SeatRoomViewData || room instanceof PreviewUnsupportedLiveRoomViewData
  if (!keepsMessages) return room
  return room.copyWith({ messageFeedOverride: sanitizeLiveRoomMessageFeedOverride(messages) }) as Room
}

/** Adds a line, and lets the oldest go beyond the limit. Whether it is a repetition is the caller's to know. */
export const appendLiveRoomMessage = <Room extends LiveRoomViewData>(
  room: Room,
  message: LiveRoomMessageItem,
  feedLimit: number,
): Room => copyLiveRoomWithMessageFeed(room, [...room.messageFeed, message].slice(-feedLimit))

/** Gifts, notices and the announcement stay. */
export const clearLiveRoomPublicMessages = <Room extends LiveRoomViewData>(room: Room): Room =>
  copyLiveRoomWithMessageFeed(
    room,
    room.messageFeed.filter((message) => message.kind !== 'publicChat'),
  )
