/*
 * Builds complete room models out of constants, joining two tables by room id. `roomCatalog` gives
 * the order and the cards, and `evenings` gives the content of the voice rooms. `buildRooms` walks
 * the catalogue: a room with an evening goes through `buildAudioRoom`, and one without becomes an
 * `UnsupportedLiveRoomViewData`. Both ways, and the room that can't be found, get their list of
 * other rooms from `switchPanelOf`. Seats start from `emptySeat` and overwrite what differs.
 */
import { emptySeat } from './live_room_entry_preview'
import type { LiveRoomMessagePanelItem } from './live_room_message_panel_item'
import type { LiveRoomSeatData, LiveRoomSummary, LiveRoomSwitchPanelData } from './live_room_records'
import { type LiveRoomType, LiveRoomTypeRegistry } from './live_room_type'
import {
  Audio11SeatRoomViewData,
  type LiveRoomViewData,
  UnsupportedLiveRoomViewData,
} from './live_room_view_data'

const cover = (number: number) => `assets/home/party/room_cover_${number}.webp`
/**
 * The numbers used in this data run from 1 to 4 for avatars and from 1 to 3 for covers.
 * `avatar(4)` gives `assets/home/party/avatar_4.webp`.
 */
const avatar = (number: number) => `assets/home/party/avatar_${number}.webp`

/**
 * The tag comes from the type's spec and not from the caller, so both kinds of video room carry
 * the same tag.
 */
const summaryOf = (
  roomId: string,
  roomName: string,
  coverNumber: number,
  heatText: string,
  preferredType: LiveRoomType,
): LiveRoomSummary => ({
  roomId,
  roomName,
  preferredType,
  coverUrl: cover(coverNumber),
  heatText,
  tagText: LiveRoomTypeRegistry.resolve(preferredType).displayName,
})

/**
 * `room_4` and `room_5` have no entry in `evenings`, which is what makes them placeholders. The
 * order here also decides which rooms the switch panel offers first.
 */
const roomCatalog: readonly LiveRoomSummary[] = [
  summaryOf('room_1', 'zu端电竞吧', 1, '3212', 'audio11Seat'),
  summaryOf('room_2', '银河陪伴厅', 2, '2876', 'audio11Seat'),
  summaryOf('room_3', '深夜故事会', 3, '4190', 'audio11Seat'),
  summaryOf('room_4', '楚妍的慢直播', 1, '1.3w', 'video1Up'),
  summaryOf('room_5', '开心点什么', 2, '9.8k', 'video3Up'),
  summaryOf('room_6', '上麦排排坐', 3, '2.1w', 'audio11Seat'),
  summaryOf('room_7', '慢节奏深夜局', 1, '7.2k', 'audio11Seat'),
]

/** What one voice room of the catalogue has of its own. Pictures are told by their numbers. */
interface Evening {
  readonly announcement: string
  /**
   * The second text has to occur in the first, since it names the part to highlight.
   */
  readonly events: readonly (readonly [text: string, highlightText: string])[]
  readonly featured: readonly [avatar: number, nickname: string, badgeText: string, message: string]
  readonly host: readonly [avatar: number, name: string]
  readonly promoCover: number
  readonly firstSeatAvatar: number
  /**
   * Left out, it reaches the room as undefined, which means that the room makes its own rows. An
   * empty list would say that there are none.
   */
  readonly chats?: readonly LiveRoomMessagePanelItem[]
}

/**
 * `fields` is spread last, so it can replace any default, the kind included. A conversation has to
 * pass a `targetUserId`: with the empty default `isShownInMessagePanel` would hide the row.
 */
const chat = (
  id: string,
  title: string,
  preview: string,
  timestampLabel: string,
  fields: Partial<LiveRoomMessagePanelItem>,
): LiveRoomMessagePanelItem => ({
  id,
  kind: 'conversation',
  title,
  preview,
  avatarUrl: '',
  avatarFrameUrl: '',
  targetUserId: '',
  timestampLabel,
  sortTimestampMillis: 0,
  statusLabel: '',
  tags: [],
  unreadCount: 0,
  inviteStatus: 'available',
  ...fields,
})

/**
 * The keys must equal the room ids in `roomCatalog`. A key that matches no room is simply not
 * used, and its room turns into a placeholder without an error.
 */
const evenings: Readonly<Record<string, Evening>> = {
  room_1: {
    announcement:
      '让低俗言论与违规言行走开，想放松散心、找人陪伴、组队娱乐均可直接戳管理下单，价格透明无套路，用心陪伴每一位顾客，期待各位老板光临体验！',
    events: [
      ['欢迎 开心的玫瑰 进入房间', '开心的玫瑰'],
      ['安娜 上麦了', '安娜'],
    ],
    featured: [1, '独家记忆', '等级 3', '各位我想下个护航单，OK吗'],
    host: [2, '主持人'],
    promoCover: 3,
    firstSeatAvatar: 1,
    chats: [
      chat('room_1_system_notice', '系统通知', '通知都在这里，别错过重要消息哦', '20:37', {
        kind: 'systemNotice',
        unreadCount: 1,
        inviteStatus: 'hidden',
      }),
      chat('room_1_chat_1', '成都妲己驾到', '你在吗？', '20:37', {
        avatarUrl: avatar(4),
        targetUserId: 'chat_user_1',
        tags: ['三角洲行动', '185钻/局'],
        unreadCount: 1,
      }),
      chat('room_1_chat_2', '你的球星', '这几天一直有事，抱歉没看到消息', '19:12', {
        avatarUrl: avatar(3),
        targetUserId: 'chat_user_2',
        tags: ['200钻/局', '接单 6'],
        inviteStatus: 'invited',
      }),
    ],
  },
  room_2: {
    announcement:
      '欢迎来到银河陪伴厅，整晚接麦、唱歌、讲故事都可以，拒绝私下交易，想找固定陪伴可以直接和管理沟通。',
    events: [
      ['欢迎 北北 进入房间', '北北'],
      ['星野阑珊 上麦了', '星野阑珊'],
    ],
    featured: [3, '星野阑珊', '等级 5', '今晚适合点一首情歌，想听谁先来？'],
    host: [4, '银河店长'],
    promoCover: 2,
    firstSeatAvatar: 2,
  },
  room_3: {
    announcement:
      '这里是慢节奏聊天房，欢迎先听后聊，不催不赶，愿意上麦的朋友点申请即可，今晚我们一起把情绪放慢一点。',
    events: [
      ['安可 送给 晚风不眠 小星星 ×1', '安可'],
      ['欢迎 木糖醇 进入房间', '木糖醇'],
    ],
    featured: [4, '晚风不眠', '等级 2', '你们有没有那种，越晚越想说的话？'],
    host: [1, '晚风不眠'],
    promoCover: 1,
    firstSeatAvatar: 3,
  },
  room_6: {
    announcement:
      '欢迎新来的朋友先申请上麦，主持会按顺序接麦，适合轻松聊天、点歌和破冰互动，不要着急，一个个来。',
    events: [
      ['欢迎 新来的你 进入房间', '新来的你'],
      ['小熊软糖 上麦了', '小熊软糖'],
    ],
    featured: [2, '小熊软糖', '等级 4', '我想先和大家打个招呼，等会儿上麦唱两句。'],
    host: [3, '排麦管理'],
    promoCover: 1,
    firstSeatAvatar: 2,
  },
  room_7: {
    announcement: '这是一个更慢一点的深夜语音房，欢迎边听边聊，想说话就申请上麦，不想说也可以安静待着。',
    events: [
      ['欢迎 夜色来信 进入房间', '夜色来信'],
      ['知更鸟 上麦了', '知更鸟'],
    ],
    featured: [1, '夜色来信', '等级 6', '今晚不赶时间，想说什么都可以慢慢讲。'],
    host: [4, '晚安电台'],
    promoCover: 2,
    firstSeatAvatar: 1,
  },
}

/** Rooms that the app can show without a back end. */
export const LiveRoomMockData = {
  /** In the order of `roomCatalog`. Instead of rooms with video there are placeholders. */
  buildRooms: (): readonly LiveRoomViewData[] =>
    roomCatalog.map((summary) => {
      // Undefined for an id without an entry, although the type of the table doesn't say so. The
      // choice below rests on this and not on `preferredType`, so an evening belongs only to a
      // room whose summary says 'audio11Seat'.
      const evening = evenings[summary.roomId]
      const typeSpec = LiveRoomTypeRegistry.resolve(summary.preferredType)
      return evening
        ? buildAudioRoom(summary, evening)
        : UnsupportedLiveRoomViewData.of(summary, switchPanelOf(summary), typeSpec)
    }),

  /** Stands for a room of which nothing is known but its id. */
  buildUnavailableRoom(roomId: string, others: readonly LiveRoomSummary[]): LiveRoomViewData {
    const typeSpec = LiveRoomTypeRegistry.resolve('unknown')
    // The requested id is kept, so the switch panel below still names it as the current room and
    // leaves it out of the others.
    const summary = summaryOf(roomId, '房间不存在或已下线', 1, '--', 'unknown')
    // Only the announcement is replaced. The event line and the featured message stay those of an
    // unsupported room.
    return UnsupportedLiveRoomViewData.of(summary, switchPanelOf(summary, others), typeSpec, {
      announcement: '当前房间暂时不可用，请返回列表选择其他房间。',
    })
  },
} as const

function switchPanelOf(
  summary: LiveRoomSummary,
  switchRooms: readonly LiveRoomSummary[] = roomCatalog,
): LiveRoomSwitchPanelData {
  // The current room is taken out first and then put back at the head of the recent ones, so it
  // can't appear twice. For `room_3` in the catalogue the recent rooms are 3, 1, 2, 4 and the
  // recommended ones 1, 2, 4, 5. With an empty `switchRooms` the recent list still holds the
  // current room.
  const others = switchRooms.filter(({ roomId }) => roomId !== summary.roomId)
  return {
    recentRooms: [summary, ...others.slice(0, 3)],
    recommendedRooms: others.slice(0, 4),
    currentRoomId: summary.roomId,
  }
}

/**
 * Host, first seat and nine empty seats make up the 11 seats of the type's spec. The host's seat
 * travels separately, so `seats` holds ten.
 */
function buildAudioRoom(summary: LiveRoomSummary, evening: Evening): LiveRoomViewData {
  const { roomId, roomName, heatText } = summary
  const [hostAvatar, hostName] = evening.host
  const [featuredAvatar, nickname, badgeText, message] = evening.featured
  return new Audio11SeatRoomViewData({
    summary,
    typeSpec: LiveRoomTypeRegistry.resolve('audio11Seat'),
    header: {
      ownerAvatar: avatar(hostAvatar),
      ownerAvatarFrameUrl: '',
      roomName,
      badgeText: '公告',
      visitorAvatars: [1, 2, 3].map(avatar),
    },
    backgroundUrl: '',
    announcement: evening.announcement,
    announcementProvided: true,
    eventFeed: evening.events.map(([text, highlightText], at) => ({
      id: `event_${roomId}_${at + 1}`,
      text,
      highlightText,
    })),
    eventFeedProvided: true,
    featuredMessage: { avatar: avatar(featuredAvatar), avatarFrameUrl: '', nickname, badgeText, message },
    promoCard: { imageUrl: cover(evening.promoCover), indicatorCount: 3, activeIndicatorIndex: 0 },
    switchPanelData: switchPanelOf(summary),
    messagePanelItemsOverride: evening.chats,
    hostSeat: {
      ...takenSeat(`${roomId}_host`, `${roomId}_host_user`, 0, hostAvatar),
      displayName: `${hostName}·主持人`,
      heatText,
      isHost: true,
    },
    seats: [
      {
        ...takenSeat(`${roomId}_seat_1`, `${roomId}_seat_user_1`, 1, evening.firstSeatAvatar),
        displayName: '一号麦',
        heatText,
      },
      ...Array.from({ length: 9 }, (_, at) => {
        // `at` runs from 0 to 8, so these are seats 2 to 10. The seat id doubles as the user id,
        // and the status from `emptySeat` tells that nobody is there.
        const id = `${roomId}_seat_${at + 2}`
        // True once, at `at` 6, which is seat 8.
        const showMoonDecoration = at + 2 === 8
        return { ...emptySeat, seatId: id, userId: id, seatIndex: at + 2, heatText, showMoonDecoration }
      }),
    ],
    bottomActions: { inputHint: '嗨～', applyMicLabel: '申请上麦', showApplyMic: true },
    members: [],
    moderators: [],
    receptions: [],
  })
}

/**
 * A const arrow function isn't usable before this line has run, so rooms can be built only after
 * the module has loaded, not while it loads. The index 0 gives the `rtcUserId` '1000' and the
 * index 1 gives '1001'. Callers add the name and the heat after spreading the result.
 */
const takenSeat = (
  seatId: string,
  userId: string,
  seatIndex: number,
  avatarNumber: number,
): LiveRoomSeatData => ({
  ...emptySeat,
  seatId,
  userId,
  rtcUserId: String(1000 + seatIndex),
  seatIndex,
  status: 'occupied',
  avatar: avatar(avatarNumber),
})
