/*
 * Models a room as an unchanging value whose lists are cleaned when they are read. The base from
 * `record` stores the fields and makes changed copies; `messageFeed` and `messagePanelItems`
 * filter the stored overrides without altering them. `Audio11SeatRoomViewData` adds seats and
 * people, and `seatsOf` recognises a voice room by that class. `UnsupportedLiveRoomViewData` adds
 * no fields and only fills the common ones with fixed content.
 */
import { record } from '../../../lib_base/util/record'
import type { LiveRoomRoleMember } from '../people/live_room_role_member'
import { isShownInMessagePanel, type LiveRoomMessagePanelItem } from './live_room_message_panel_item'
import type {
  LiveRoomBottomActionsData,
  LiveRoomEventItem,
  LiveRoomFeaturedMessageData,
  LiveRoomHeaderData,
  LiveRoomMessageItem,
  LiveRoomPromoCardData,
  LiveRoomSeatData,
  LiveRoomSummary,
  LiveRoomSwitchPanelData,
} from './live_room_records'
import type { LiveRoomTypeSpec } from './live_room_type'

export interface LiveRoomViewFields {
  readonly summary: LiveRoomSummary
  readonly typeSpec: LiveRoomTypeSpec
  readonly header: LiveRoomHeaderData
  readonly backgroundUrl: string
  readonly announcement: string
  /** The source spoke of the announcement, if only to say that there is none. */
  readonly announcementProvided: boolean
  readonly eventFeed: readonly LiveRoomEventItem[]
  /**
   * Tells an event feed that was sent empty from one that wasn't sent.
   */
  readonly eventFeedProvided: boolean
  readonly featuredMessage: LiveRoomFeaturedMessageData
  readonly promoCard: LiveRoomPromoCardData
  readonly switchPanelData: LiveRoomSwitchPanelData
  /** The public screen as it is stored; none when nothing is. */
  readonly messageFeedOverride?: readonly LiveRoomMessageItem[]
  /** None when the room must make its rows itself; an empty list when it has none. */
  readonly messagePanelItemsOverride?: readonly LiveRoomMessagePanelItem[]
}

/** A voice room as the screens see it. Every change makes a copy. */
export class LiveRoomViewData extends record<LiveRoomViewFields>() {
  /** Without blank lines, and without lines that only repeat the announcement. */
  get messageFeed(): readonly LiveRoomMessageItem[] {
    // Both sides are trimmed, so ' 公告 ' still counts as a repeat of '公告'. An empty announcement
    // hides nothing further, since blank lines are dropped anyway.
    const announcement = this.announcement.trim()
    // The filter runs at each read and gives a new array, so a copy with another announcement
    // hides other lines, and two reads aren't the same object.
    return (this.messageFeedOverride ?? []).filter(({ kind, text }) => {
      const words = text.trim()
      return words !== '' && (kind === 'announcement' || words !== announcement)
    })
  }

  /**
   * Gives an empty list both when there are no rows and when the room should make its own. Whoever
   * has to tell these apart must look at `messagePanelItemsOverride`.
   */
  get messagePanelItems(): readonly LiveRoomMessagePanelItem[] {
    return (this.messagePanelItemsOverride ?? []).filter(isShownInMessagePanel)
  }
}

export interface Audio11SeatFields {
  /** All but the host's. */
  readonly seats: readonly LiveRoomSeatData[]
  readonly hostSeat: LiveRoomSeatData
  readonly bottomActions: LiveRoomBottomActionsData
  readonly members: readonly LiveRoomRoleMember[]
  readonly moderators: readonly LiveRoomRoleMember[]
  readonly receptions: readonly LiveRoomRoleMember[]
}

export class Audio11SeatRoomViewData extends LiveRoomViewData implements Audio11SeatFields {
  /**
   * `declare` keeps these as types only. A real field declaration could be initialised to
   * undefined after `super` has run and wipe the values that the base has stored.
   */
  declare readonly seats: Audio11SeatFields['seats']
  declare readonly hostSeat: Audio11SeatFields['hostSeat']
  declare readonly bottomActions: Audio11SeatFields['bottomActions']
  declare readonly members: Audio11SeatFields['members']
  declare readonly moderators: Audio11SeatFields['moderators']
  declare readonly receptions: Audio11SeatFields['receptions']

  /**
   * Widens the accepted fields, so a voice room can't be built without its seats; storing them is
   * left to the base.
   */
  constructor(fields: LiveRoomViewFields & Audio11SeatFields) {
    super(fields)
  }

  /**
   * Changes only the accepted type, so that seats and members can be passed as well.
   */
  override copyWith(changes: Partial<LiveRoomViewFields & Audio11SeatFields>): this {
    return super.copyWith(changes)
  }

  /**
   * Applies one function to the host's seat and the others alike, so it must return a seat
   * unchanged when it isn't meant. `map` also passes the index and the array, so a function with
   * optional further parameters would receive them for the other seats but not for the host.
   */
  changeSeats(change: (seat: LiveRoomSeatData) => LiveRoomSeatData): this {
    return this.copyWith({ hostSeat: change(this.hostSeat), seats: this.seats.map(change) })
  }
}

/** Stands for a room of a type that this app can't show. */
export class UnsupportedLiveRoomViewData extends LiveRoomViewData {
  /**
   * The spec is passed in, so this serves video rooms as well as an unknown type. The default
   * announcement applies when the last argument or its `announcement` is left out.
   */
  static of(
    summary: LiveRoomSummary,
    switchPanelData: LiveRoomSwitchPanelData,
    typeSpec: LiveRoomTypeSpec,
    { announcement = '当前房间暂不支持语音互动，可切换其他房间继续浏览。' } = {},
  ): UnsupportedLiveRoomViewData {
    return new UnsupportedLiveRoomViewData({
      summary,
      switchPanelData,
      typeSpec,
      header: {
        ownerAvatar: 'assets/home/party/avatar_1.webp',
        ownerAvatarFrameUrl: '',
        roomName: summary.roomName,
        badgeText: '房间信息',
        visitorAvatars: [2, 3, 4].map((number) => `assets/home/party/avatar_${number}.webp`),
      },
      backgroundUrl: '',
      announcement,
      announcementProvided: true,
      eventFeed: [{ id: 'unsupported_event_1', text: '当前房间暂不支持语音互动', highlightText: '暂不支持' }],
      eventFeedProvided: true,
      featuredMessage: {
        avatar: 'assets/home/party/avatar_1.webp',
        avatarFrameUrl: '',
        nickname: '系统提示',
        badgeText: '房间信息',
        message: '可切换其他房间继续浏览。',
      },
      promoCard: {
        imageUrl: 'assets/home/party/room_cover_1.webp',
        indicatorCount: 3,
        activeIndicatorIndex: 1,
      },
    })
  }
}
