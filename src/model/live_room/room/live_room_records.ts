/*
 * Declares the plain records that a room view is put together from; there is no behaviour here.
 * `LiveRoomSummary` serves both as the room's own card and as an entry of the switch panel. Where
 * a picture can have a frame, the frame is carried twice, as an address to draw and as an optional
 * snapshot. All fields are readonly, so a change means building a new record, and copies of a room
 * can share the old ones.
 */
import type { AvatarFrameSnapshot } from '../../decoration/avatar_frame_snapshot'
import type { ChatBubbleSnapshot } from '../../decoration/chat_bubble_snapshot'
import type { Gender } from '../../user/user_enums'
import type { LiveRoomType } from './live_room_type'

/** A room's identity, and what its card shows. */
export interface LiveRoomSummary {
  readonly roomId: string
  readonly roomName: string
  /**
   * Decides which class a mapped room gets: 'audio11Seat' leads to one with seats.
   */
  readonly preferredType: LiveRoomType
  readonly coverUrl: string
  /** As it is shown, such as 3212 or 1.3w. */
  readonly heatText: string
  readonly tagText: string
}

export interface LiveRoomHeaderData {
  readonly ownerAvatar: string
  readonly ownerAvatarFrameUrl: string
  readonly ownerAvatarFrame?: AvatarFrameSnapshot
  readonly roomName: string
  readonly badgeText: string
  readonly visitorAvatars: readonly string[]
}

/**
 * Somebody sits on a seat that is 'occupied' or 'muted'; 'idle' and 'locked' seats are free of
 * people.
 */
export type LiveRoomSeatStatus = 'idle' | 'occupied' | 'locked' | 'muted'

export interface LiveRoomSeatData {
  readonly seatId: string
  /**
   * Falls back to the seat's own id, so a filled value doesn't prove that the seat is taken.
   */
  readonly userId: string
  /** Empty when it isn't known. */
  readonly rtcUserId: string
  /** 0 for the host's seat, from 1 for the others. */
  readonly seatIndex: number
  readonly status: LiveRoomSeatStatus
  /**
   * Can be a placeholder such as 空位; `nameOnSeat` turns those into ''.
   */
  readonly displayName: string
  readonly heatText: string
  readonly avatar: string
  readonly avatarFrameUrl: string
  readonly avatarFrame?: AvatarFrameSnapshot
  readonly gender: Gender
  readonly isHost: boolean
  readonly showMoonDecoration: boolean
  readonly isSpeaking: boolean
  readonly isNetworkWeak: boolean
}

export interface LiveRoomBottomActionsData {
  readonly inputHint: string
  readonly applyMicLabel: string
  readonly showApplyMic: boolean
}

export interface LiveRoomPromoCardData {
  readonly imageUrl: string
  readonly indicatorCount: number
  /**
   * Counted from 0, so with three indicators it runs from 0 to 2.
   */
  readonly activeIndicatorIndex: number
}

export interface LiveRoomFeaturedMessageData {
  readonly avatar: string
  readonly avatarFrameUrl: string
  readonly avatarFrame?: AvatarFrameSnapshot
  readonly nickname: string
  readonly badgeText: string
  readonly message: string
}

export interface LiveRoomEventItem {
  readonly id: string
  readonly text: string
  /** The part of the line that is drawn highlighted. */
  readonly highlightText?: string
}

/**
 * An 'announcement' line stays on the public screen even when it says the same as the room's
 * announcement; the other kinds are hidden then.
 */
export type LiveRoomMessageKind = 'publicChat' | 'gift' | 'system' | 'announcement'

/** One line of the room's public screen. */
export interface LiveRoomMessageItem {
  readonly id: string
  readonly kind: LiveRoomMessageKind
  readonly text: string
  /** 0 when it isn't known. */
  readonly createdAtMillis: number
  readonly highlightText?: string
  readonly senderUserId: string
  readonly senderNickname: string
  readonly senderAvatar: string
  readonly senderAvatarFrameUrl: string
  readonly senderAvatarFrame?: AvatarFrameSnapshot
  readonly senderChatBubble?: ChatBubbleSnapshot
  readonly giftIconAsset: string
  readonly badgeText: string
  readonly senderGender: Gender
}

/** The rooms to switch to. */
export interface LiveRoomSwitchPanelData {
  /**
   * A room may be in both lists.
   */
  readonly recentRooms: readonly LiveRoomSummary[]
  readonly recommendedRooms: readonly LiveRoomSummary[]
  readonly currentRoomId: string
}
