/*
 * Tests the way of a room from raw data to what the screens read: the mapper's defaults and key
 * spellings, the three outcomes for panel rows, the entry preview, and the filtered public screen.
 * Most cases start from the small `map` helper and compare only the fields that matter. The
 * expectations lean on the getters of the view data as well as on the mapper.
 */
import { expect, test } from 'vitest'
import {
  appendLiveRoomMessage,
  buildLiveRoomEntryPreviewRoom,
  clearLiveRoomPublicMessages,
  copyLiveRoomWithMessageFeed,
} from './live_room_entry_preview'
import type { LiveRoomMessageItem, LiveRoomMessageKind } from './live_room_records'
import { Audio11SeatRoomViewData } from './live_room_view_data'
import { LiveRoomViewStateMapper } from './live_room_view_state_mapper'

/**
 * The id 'fallback' and the voice type in the expectations below come from here.
 */
const map = (room: unknown) => LiveRoomViewStateMapper.map(room, 'fallback', 'audio11Seat')

const line = (text: string, kind: LiveRoomMessageKind = 'publicChat'): LiveRoomMessageItem => ({
  id: text,
  kind,
  text,
  createdAtMillis: 0,
  senderUserId: '',
  senderNickname: '',
  senderAvatar: '',
  senderAvatarFrameUrl: '',
  giftIconAsset: '',
  badgeText: '',
  senderGender: 'unknown',
})

test('a room is read from any of its shapes', () => {
  // A bare text is no map, so every value has to come from a default. The cast only informs the
  // compiler; the seats read below would be missing from another class.
  const bare = map('nothing') as Audio11SeatRoomViewData
  expect(bare.summary).toMatchObject({ roomId: 'fallback', roomName: '语音厅', tagText: '语音房' })
  expect(bare.seats.map((seat) => seat.userId)).toEqual(
    Array.from({ length: 10 }, (_, at) => `seat_${at + 1}`),
  )
  // False here because no announcement key exists. The next room has `notice: null` and expects
  // true: the key counts, not its value.
  expect(bare.announcementProvided).toBe(false)

  // The name sits in the card while the id sits in the room itself, as a number, so both places
  // have to be consulted.
  const full = map({
    roomSummary: { roomName: ' 夜聊 ' },
    id: 7,
    roomType: 'VOICE_ROOM',
    notice: null,
    switchPanel: { recentRooms: [{}] },
    audioStage: {
      seats: [{ status: 'Online', userId: 'u', audioVolume: '5' }, { status: 'ban' }, 'not a seat'],
      members: [{ uid: 3, name: '阿远' }, { name: '没有编号' }],
    },
  }) as Audio11SeatRoomViewData
  expect(full.summary).toMatchObject({ roomId: '7', roomName: '夜聊' })
  expect(full.announcementProvided).toBe(true)
  // The empty entry takes the id of the room being read, '7', and not the outer fallback.
  expect(full.switchPanelData.recentRooms[0]).toMatchObject({ roomId: '7', roomName: '推荐房间' })
  // A volume of '5' makes the first seat speak without a flag. The text entry keeps its place as
  // an idle third seat, and three given seats aren't filled up to ten.
  expect(full.seats.map((seat) => [seat.userId, seat.status, seat.isSpeaking])).toEqual([
    ['u', 'occupied', true],
    ['seat_2', 'locked', false],
    ['seat_3', 'idle', false],
  ])
  expect(full.members.map((member) => member.displayName)).toEqual(['阿远'])

  const video = map({ roomType: 'video_1_up' })
  expect(video).not.toBeInstanceOf(Audio11SeatRoomViewData)
  // `toBe` asks for the very same object: a room without a voice stage is handed back untouched.
  expect(copyLiveRoomWithMessageFeed(video, [line('你好')])).toBe(video)
})

test.each([
  ['rows without a title leave the room to make its own', { messagePanelItems: [{ text: 'a' }] }, undefined],
  ['an empty list says that there are none', { chatPanelItems: [] }, []],
  ['no list says nothing', {}, undefined],
  [
    'unread counts and flags',
    {
      messagePanelItems: [
        { title: 'a', text: 'x', unreadCount: 0, unread: true, invited: true },
        { title: 'b', text: 'y', unreadCount: 4, unread: false },
      ],
    },
    [
      { unreadCount: 1, inviteStatus: 'invited' },
      { unreadCount: 4, inviteStatus: 'hidden' },
    ],
  ],
])('panel rows: %s', (_, room, rows) => {
  const read = map(room).messagePanelItemsOverride
  // An empty array is truthy, so the case of the empty list is compared here and isn't mistaken
  // for undefined.
  if (rows) expect(read).toMatchObject(rows)
  else expect(read).toBeUndefined()
})

test('an entry preview seats everybody but the owner', () => {
  const known = {
    roomId: 'r',
    roomName: '',
    roomType: 'audio11Seat',
    coverUrl: 'cover',
    heatText: '',
    tagText: '',
  } as const
  // The blank source is dropped, the first one left is the owner, and so 'guest' gets seat 1.
  const room = buildLiveRoomEntryPreviewRoom({
    ...known,
    memberAvatarSources: ['owner', ' ', 'guest'],
  }) as Audio11SeatRoomViewData
  expect(room.header).toMatchObject({ ownerAvatar: 'owner', visitorAvatars: ['owner', 'guest'] })
  expect(room.seats.slice(0, 2).map((seat) => [seat.displayName, seat.avatar])).toEqual([
    ['1号麦', 'guest'],
    ['虚位以待', ''],
  ])
  expect(buildLiveRoomEntryPreviewRoom(known).header.ownerAvatar).toBe('cover')
})

test('the public screen keeps its newest lines and never repeats the announcement', () => {
  let room = map({ announcement: '公告' })
  // With room for three lines, the plain '公告' and the blank never show, and the announcement line
  // added afterwards pushes '一' out. That line has the same words as the first but another kind,
  // which is why it stays.
  for (const text of ['公告', '一', ' ', '二', '三']) room = appendLiveRoomMessage(room, line(text), 3)
  room = appendLiveRoomMessage(room, line('公告', 'announcement'), 3)
  expect(room.messageFeed.map((message) => message.text)).toEqual(['二', '三', '公告'])
  expect(clearLiveRoomPublicMessages(room).messageFeed.map((message) => message.text)).toEqual(['公告'])
})
