/*
 * Turns a loosely shaped description of a room into view data, supplying a default wherever a
 * value is missing. `map` first has `mapRoom` read what all rooms share, and the type found there
 * decides whether the seats and members are read, too. Small mappers handle the nested parts, and
 * the room's id, once settled, is handed down to them as a fallback. Entries that can't be used
 * are dropped in some lists and kept as blanks in others: an event without text goes, but a seat
 * keeps its place.
 */
import {
  asList,
  asMap,
  isMap,
  type JsonMap,
  pick,
  readInt,
  readOptionalText,
  readRecords,
  readText,
  readTextList,
  readTruth,
  yesNoTruth,
} from '../../../lib_base/util/record_reader'
import { AvatarFrameSnapshot } from '../../decoration/avatar_frame_snapshot'
import { readGender } from '../../user/user_enums'
import { LiveRoomRoleMember } from '../people/live_room_role_member'
import { type LiveRoomMessagePanelItem, readMessagePanelItem } from './live_room_message_panel_item'
import type {
  LiveRoomEventItem,
  LiveRoomSeatData,
  LiveRoomSeatStatus,
  LiveRoomSummary,
} from './live_room_records'
import { type LiveRoomType, LiveRoomTypeRegistry, parseLiveRoomType } from './live_room_type'
import { Audio11SeatRoomViewData, LiveRoomViewData, type LiveRoomViewFields } from './live_room_view_data'

/** Reads a room as the back end describes it, in any of the shapes it has used. */
export const LiveRoomViewStateMapper = {
  // A value that isn't a map is read as an empty one, so the result is a room made of defaults
  // under `fallbackRoomId`.
  map(value: unknown, fallbackRoomId: string, fallbackType: LiveRoomType): LiveRoomViewData {
    const room = asMap(value)
    const fields = mapRoom(room, fallbackRoomId, fallbackType)
    // Video rooms and unknown types stop here and carry no seats, even if the source sent some.
    if (fields.summary.preferredType !== 'audio11Seat') return new LiveRoomViewData(fields)
    const stage = asMap(pick(room, 'audio11Seat', 'audioStage'))
    // Each part is looked up by itself, first in the stage and then in the room. The seats can
    // therefore lie in the stage while the members lie beside it.
    const part = (key: string) => pick(stage, key) ?? pick(room, key)
    const bottom = asMap(part('bottomActions'))
    return new Audio11SeatRoomViewData({
      ...fields,
      hostSeat: mapSeat(asMap(part('hostSeat')), 0, '主持位', true),
      seats: mapSeats(asList(part('seats'))),
      bottomActions: {
        inputHint: readText(pick(bottom, 'inputHint', 'chatInputHint'), '嗨～'),
        applyMicLabel: readText(pick(bottom, 'applyMicLabel', 'micButtonText'), '申请上麦'),
        showApplyMic: readTruth(bottom.showApplyMic, true, yesNoTruth),
      },
      members: mapMembers(part('members')),
      moderators: mapMembers(part('moderators')),
      receptions: mapMembers(part('receptions')),
    })
  },
} as const

function mapRoom(room: JsonMap, fallbackRoomId: string, fallbackType: LiveRoomType): LiveRoomViewFields {
  const card = asMap(pick(room, 'summary', 'roomSummary'))
  // The card wins over the room for most values. The background picture goes the other way round:
  // there the room is asked first.
  const either = (...keys: readonly string[]) => pick(card, ...keys) ?? pick(room, ...keys)
  // The fallback serves for a missing type as well as for unfamiliar text. The spec's own `type`
  // then becomes `preferredType`, so the two can't disagree.
  const typeSpec = LiveRoomTypeRegistry.resolve(parseLiveRoomType(either('roomType'), fallbackType))
  // A plain `id` is accepted from the room but not from the card. This has to be settled before
  // the record is built, because the event ids and the switch panel use it: without an id of its
  // own, the first event of room '7' is '7_event_0'.
  const roomId = readText(pick(card, 'roomId') ?? pick(room, 'roomId', 'id'), fallbackRoomId)
  const roomName = readText(pick(card, 'roomName') ?? pick(room, 'roomName', 'name'), '语音厅')
  // Asks whether a key is there, whatever its value: `notice: null` gives an empty announcement
  // that still counts as provided. Keys inside the card don't count.
  const has = (...keys: readonly string[]) => keys.some((key) => Object.hasOwn(room, key))
  const featured = asMap(room.featuredMessage)
  const promo = asMap(room.promoCard)
  return {
    summary: {
      roomId,
      roomName,
      preferredType: typeSpec.type,
      coverUrl: readText(either('coverAsset', 'coverUrl')),
      heatText: readText(pick(card, 'heatText') ?? pick(room, 'heatText', 'onlineText')),
      tagText: readText(either('tagText'), typeSpec.displayName),
    },
    typeSpec,
    header: mapHeader(asMap(room.header), roomName),
    backgroundUrl: readText(
      pick(room, 'backgroundUrl', 'themeBackgroundUrl') ?? pick(card, 'backgroundUrl', 'themeBackgroundUrl'),
    ),
    announcement: readText(pick(room, 'announcement', 'notice', 'roomNotice')),
    announcementProvided: has('announcement', 'notice', 'roomNotice'),
    eventFeed: asList(pick(room, 'eventFeed', 'events')).flatMap((event, at) =>
      mapEvent(asMap(event), `${roomId}_event_${at}`),
    ),
    eventFeedProvided: has('eventFeed', 'events'),
    featuredMessage: {
      avatar: readText(pick(featured, 'avatarAsset', 'avatar')),
      ...readFrame(featured),
      nickname: readText(pick(featured, 'nickname', 'displayName')),
      badgeText: readText(pick(featured, 'badgeText', 'badge')),
      message: readText(pick(featured, 'message', 'content')),
    },
    promoCard: {
      imageUrl: readText(pick(promo, 'imageAsset', 'imageUrl')),
      indicatorCount: readInt(promo.indicatorCount, 1),
      activeIndicatorIndex: readInt(pick(promo, 'activeIndicatorIndex', 'activeIndex')),
    },
    switchPanelData: mapSwitchPanel(asMap(pick(room, 'switchPanelData', 'switchPanel')), roomId),
    messagePanelItemsOverride: mapPanelRows(
      asList(pick(room, 'messagePanelItems', 'chatPanelItems', 'chatPreviewList')),
      has('messagePanelItems', 'chatPanelItems', 'chatPreviewList'),
    ),
  }
}

/** A frame comes as a record, a map or a bare address, under one of these keys. */
function readFrame(json: JsonMap) {
  // Picked once, so that the address and the snapshot can't come from different keys. Callers
  // spread the result into their record.
  const frame = pick(json, 'avatarFrame', 'avatarFrameSnapshot', 'avatarFrameUrl')
  return {
    avatarFrameUrl: AvatarFrameSnapshot.readDisplayUrl(frame),
    avatarFrame: AvatarFrameSnapshot.fromDynamic(frame),
  }
}

function mapHeader(header: JsonMap, roomName: string): LiveRoomViewFields['header'] {
  // The header names its frame with other keys, so `readFrame` would not find it.
  const frame = pick(header, 'ownerAvatarFrame', 'ownerAvatarFrameSnapshot', 'ownerAvatarFrameUrl')
  return {
    ownerAvatar: readText(header.ownerAvatar),
    ownerAvatarFrameUrl: AvatarFrameSnapshot.readDisplayUrl(frame),
    ownerAvatarFrame: AvatarFrameSnapshot.fromDynamic(frame),
    roomName: readText(header.roomName, roomName),
    badgeText: readText(header.badgeText, '语音厅'),
    visitorAvatars: readTextList(header.visitorAvatars),
  }
}

function mapSwitchPanel(panel: JsonMap, roomId: string): LiveRoomViewFields['switchPanelData'] {
  // An entry without an id gets the id of the room being read, and keeps its place in the list.
  const summaries = (value: unknown) => asList(value).map((each) => mapSummary(asMap(each), roomId))
  return {
    recentRooms: summaries(panel.recentRooms),
    recommendedRooms: summaries(panel.recommendedRooms),
    currentRoomId: readText(panel.currentRoomId, roomId),
  }
}

function mapSummary(json: JsonMap, fallbackRoomId: string): LiveRoomSummary {
  // Without a fallback of its own, a missing type means a voice room here, even when the room
  // being read is of another type.
  const preferredType = parseLiveRoomType(json.roomType)
  return {
    roomId: readText(pick(json, 'roomId', 'id'), fallbackRoomId),
    roomName: readText(pick(json, 'roomName', 'name'), '推荐房间'),
    preferredType,
    coverUrl: readText(pick(json, 'coverAsset', 'coverUrl')),
    heatText: readText(pick(json, 'heatText', 'onlineText')),
    tagText: readText(json.tagText, LiveRoomTypeRegistry.resolve(preferredType).displayName),
  }
}

function mapEvent(json: JsonMap, fallbackId: string): readonly LiveRoomEventItem[] {
  const text = readText(pick(json, 'message', 'content'))
  // The result is a list so that `flatMap` can leave the event out. Positions are counted before
  // that: if the second of three events is blank, the made-up ids end in 0 and 2.
  if (text === '') return []
  // The event's own highlight comes first, and the one in its payload is the fallback.
  const highlight = pick(json, 'highlightText', 'highlight') ?? asMap(json.payload).highlightText
  return [
    {
      id: readText(pick(json, 'id', 'eventId'), fallbackId),
      text,
      highlightText: readOptionalText(highlight),
    },
  ]
}

/**
 * A member without a user id is left out; unlike a seat, a member has no id to fall back on.
 */
const mapMembers = (value: unknown): readonly LiveRoomRoleMember[] =>
  readRecords(value, LiveRoomRoleMember.fromJson).filter((member) => member.userId.trim() !== '')

/**
 * The seats beside the host's, used only when the source lists none.
 */
const seatCount = 10

/**
 * An empty list becomes ten undefined entries, each read as an empty map and so as an idle seat. A
 * list with entries keeps its length, and an entry that isn't a map still holds its place. Adding
 * 1 leaves index 0 to the host.
 */
const mapSeats = (seats: readonly unknown[]): readonly LiveRoomSeatData[] =>
  (seats.length > 0 ? seats : Array.from({ length: seatCount })).map((seat, at) =>
    mapSeat(isMap(seat) ? seat : {}, at + 1, '空位', false),
  )

/**
 * Someone is speaking when the flag says so or the volume is at least 1, so a flag of false
 * doesn't silence a volume of 5.
 */
function mapSeat(json: JsonMap, index: number, defaultName: string, isHost: boolean): LiveRoomSeatData {
  // Read first because the user id falls back to it: a second seat with nothing but `status:
  // 'ban'` gets 'seat_2' for both ids and is locked.
  const seatId = readText(pick(json, 'id', 'seatId'), `seat_${index}`)
  return {
    seatId,
    userId: readText(pick(json, 'userId', 'uid'), seatId),
    rtcUserId: readText(json.rtcUserId),
    seatIndex: readInt(pick(json, 'seatIndex', 'index'), index),
    status: readSeatStatus(pick(json, 'status', 'seatStatus')),
    displayName: readText(pick(json, 'displayName', 'nickname', 'name'), defaultName),
    heatText: readText(pick(json, 'heatText', 'heat')),
    avatar: readText(pick(json, 'avatarAsset', 'avatar')),
    ...readFrame(json),
    gender: readGender(pick(json, 'gender', 'sex')),
    isHost: readTruth(json.isHost, isHost, yesNoTruth),
    showMoonDecoration: readTruth(json.showMoonDecoration, false, yesNoTruth),
    isSpeaking:
      readTruth(pick(json, 'isSpeaking', 'speaking'), false, yesNoTruth) ||
      readInt(pick(json, 'audioVolume', 'volume')) >= 1,
    isNetworkWeak: readTruth(pick(json, 'isNetworkWeak', 'networkWeak', 'weakNetwork'), false, yesNoTruth),
  }
}

/**
 * The keys are in lower case to match the lowered text, so 'Online' is found as 'online' and means
 * occupied.
 */
const seatStatuses: Readonly<Record<string, LiveRoomSeatStatus>> = {
  occupied: 'occupied',
  online: 'occupied',
  busy: 'occupied',
  locked: 'locked',
  ban: 'locked',
  muted: 'muted',
  mute: 'muted',
}

/**
 * A missing or unfamiliar status means idle, even if the seat has a user id, and `isTaken` then
 * treats it as free.
 */
const readSeatStatus = (value: unknown): LiveRoomSeatStatus =>
  seatStatuses[readText(value).toLowerCase()] ?? 'idle'

/** None when the room has to make its rows itself. */
function mapPanelRows(
  rows: readonly unknown[],
  areProvided: boolean,
): readonly LiveRoomMessagePanelItem[] | undefined {
  // No rows under a key that is there means that the room has none, and gives []. Without such a
  // key the source said nothing, and the result is undefined.
  if (rows.length === 0) return areProvided ? [] : undefined
  // The position is that of the source list, so a made-up id doesn't shift when an earlier row is
  // dropped. The `?? []` lets `flatMap` swallow an unreadable row.
  const read = rows.flatMap((row, at) => readMessagePanelItem(asMap(row), at) ?? [])
  // Rows that were sent but can't be read, such as a single `{ text: 'a' }` without a title, count
  // as nothing said and not as an empty panel.
  return read.length > 0 ? read : undefined
}
