import type { ViewState, ViewStateError } from '../../lib_base/controller/view_state'
import type { EventStream } from '../../lib_base/util/event_stream'
import type { GiftCounter } from '../../manager/gift/gift_sheet'
import type { ImChatRouteArgs } from '../../model/im/im_chat_route_args'
import type { MyLiveRoomInfo } from '../../model/live_room/mine/my_live_room_info'
import type { LiveRoomRoleMember } from '../../model/live_room/people/live_room_role_member'
import type { LiveRoomUserItem } from '../../model/live_room/people/live_room_user_item'
import type { LiveRoomMessagePanelItem } from '../../model/live_room/room/live_room_message_panel_item'
import type { LiveRoomSeatData } from '../../model/live_room/room/live_room_records'
import type { LiveRoomViewData } from '../../model/live_room/room/live_room_view_data'
import type { LiveRoomMicApplicant } from '../../model/live_room/session/live_room_realtime_records'
import type { LiveRoomEffectOverlayItem } from '../../model/media/live_room_effect_overlay_item'
import type { AppBannerItem } from '../../model/system/app_banner'
import type { LiveRoomContext } from './live_room_context'

/*
 * Who is who in a voice room, from the outside in:
 *
 *   ActiveLiveRoom      what the rest of the app finds of the visit that is under way
 *   LiveRoomPageLogic   the page; the visit outlives it in the floating window
 *   LiveRoomShellLogic  the visit, in one room after another: it has the roles, and tells them what changes
 *   LiveRoom            the visit as its page and sheets see it: below
 *   LiveRoomContext     the visit as its roles see it, which are in room/
 *   LiveRoomSession     the line to the back end, the chatroom and the sound, with the only true state: session/ has it
 *
 * The user's own room, with its settings, is another matter: mine/.
 */

/**
 * What a voice room's page, its scene and its sheets read and call. The controller holds the room and its state; each
 * role below is an object of its own. Reading a value subscribes the view that reads it. An operation that answers
 * true has been done; when it answers false, the user has been told why.
 */
export interface LiveRoom extends Omit<LiveRoomContext, 'session' | 'replaceRoom'> {
  readonly currentRoomId: string
  readonly pager: LiveRoomPager
  readonly entry: LiveRoomEntry
  readonly exit: LiveRoomExit
  readonly rights: LiveRoomRights
  readonly mic: LiveRoomMic
  readonly applicants: LiveRoomApplicants
  readonly seats: LiveRoomSeats
  readonly moderation: LiveRoomModeration
  readonly roles: LiveRoomRoles
  readonly messages: LiveRoomMessages
  readonly gifts: LiveRoomGifts
  readonly effects: LiveRoomEffects
  readonly messagePanel: LiveRoomMessagePanel
  readonly audio: LiveRoomAudio
  /** The advertisement that floats in the room. */
  readonly floatingBanner?: AppBannerItem
}

/** The rooms below and above each other, and the panel that leads to others. */
export interface LiveRoomPager {
  readonly rooms: readonly LiveRoomViewData[]
  readonly currentIndex: number
  roomOf(roomId: string): LiveRoomViewData | undefined
  /** The back end has told nothing of that room yet. */
  isPreview(roomId: string): boolean
  /** How the pager has got to go to `currentIndex`: at once, or gliding. */
  readonly isJump: boolean
  /** The finger has brought a room onto the screen. */
  onVerticalPageChanged(index: number): void
  openRoom(roomId: string): Promise<void>
  readonly isSwitchPanelOpen: boolean
  toggleSwitchPanel(): void
  closeSwitchPanel(): void
}

export interface LiveRoomEntry {
  /** An error stands in place of the room. */
  readonly state: ViewState
  readonly viewStateError: ViewStateError | undefined
  readonly errorText: string
  readonly shouldShowInlineErrorState: boolean
  /** Nothing but the background: the room is still being entered. */
  shouldShowEntryBackgroundOnly(roomId: string): boolean
  retryCurrentRoom(): Promise<void>
}

export interface LiveRoomExit {
  /** The controller outlives its page, in the floating window. */
  readonly keepAliveForMinimize: boolean
  /** The page has to go. At most once; the user knows why. */
  readonly roomClosedIntents: EventStream<void>
  minimizeToOverlay(): Promise<boolean>
  resumeFromMinimize(): void
  exitRoom(): void
  /** Ends the broadcast for everybody. */
  closeCurrentRoom(): Promise<boolean>
}

export interface LiveRoomRights {
  readonly isCurrentUserModerator: boolean
  readonly isCurrentUserHostRole: boolean
  readonly isCurrentUserReceptionRole: boolean
  readonly isCurrentUserOnMic: boolean
  readonly canViewMicApplicants: boolean
  readonly canOpenModeratorPanel: boolean
  readonly canManageRoomRoles: boolean
  readonly canManageRoomSettings: boolean
  isSelfSeat(seat: LiveRoomSeatData): boolean
  isRoomOwnerUserId(userId: string): boolean
  canOperateTargetSeat(seat: LiveRoomSeatData): boolean
  canOperateTargetRoomUser(userId: string): boolean
  canInviteUserToSeat(seat: LiveRoomSeatData): boolean
  canDirectSelfUpToSeat(seat: LiveRoomSeatData): boolean
  canToggleSeatMute(seat: LiveRoomSeatData): boolean
}

/** The user's own way to a seat and off it. */
export interface LiveRoomMic {
  readonly canHandleApplyMic: boolean
  /** "申请上麦", "取消申请", "下麦中..." */
  readonly applyMicLabel: string
  handleApplyMicTap(): Promise<void>
  applyMicToSeat(seat: LiveRoomSeatData): Promise<boolean>
  upSeatSelf(seatIndex: number): Promise<boolean>
}

/** Those who ask for a seat, as moderators see them. */
export interface LiveRoomApplicants {
  /** Who has waited longest comes first. */
  readonly pending: readonly LiveRoomMicApplicant[]
  /** Who has been looked at isn't announced again. */
  markViewed(): void
  isReviewing(applicant: LiveRoomMicApplicant): boolean
  suggestedSeatIndex(applicant: LiveRoomMicApplicant): number | undefined
  approve(applicant: LiveRoomMicApplicant, seatIndex?: number): Promise<boolean>
  reject(applicant: LiveRoomMicApplicant, reason: string): Promise<boolean>
  /** `reason` stands in the log. */
  refreshRoom(reason: string): Promise<boolean>
}

export interface LiveRoomSeats {
  /** Takes somebody off their seat, also the user. */
  downSeat(seat: LiveRoomSeatData): Promise<boolean>
  toggleSeatMute(seat: LiveRoomSeatData): Promise<boolean>
}

/** A `LiveRoomUserItem` is one. */
export interface LiveRoomTargetUser {
  readonly userId: string
  readonly displayName: string
  readonly avatar: string
}

export interface LiveRoomModeration {
  kickUserFromRoom(user: LiveRoomTargetUser): Promise<boolean>
  addUserToBlacklist(user: LiveRoomTargetUser): Promise<boolean>
  /** As far as this device knows, the newest first. */
  readonly kickedUsers: readonly LiveRoomUserItem[]
  readonly blacklistedUsers: readonly LiveRoomUserItem[]
  removeBlacklistedUser(user: LiveRoomUserItem): void
  followUserById(userId: string): Promise<boolean>
  /** The room's owner has saved its settings. */
  applyManagedRoomInfo(info: MyLiveRoomInfo): boolean
}

export type LiveRoomManagedRole = 'admin' | 'reception'

export interface LiveRoomRoles {
  membersOf(role: LiveRoomManagedRole): readonly LiveRoomRoleMember[]
  candidatesFor(role: LiveRoomManagedRole): readonly LiveRoomRoleMember[]
  add(role: LiveRoomManagedRole, member: LiveRoomRoleMember): boolean
  remove(role: LiveRoomManagedRole, member: LiveRoomRoleMember): boolean
}

/** The public screen. Its lines are the room's `messageFeed`. */
export interface LiveRoomMessages {
  /** What stands in the composer, for when it opens again. */
  composerDraft: string
  sendRoomMessage(text: string): Promise<boolean>
  clearPublicMessages(): void
}

export interface LiveRoomGifts extends GiftCounter {
  /** A seat a person, the host first. */
  readonly receivers: readonly LiveRoomSeatData[]
}

export interface LiveRoomEffects {
  /** What plays over the room now. */
  readonly active?: LiveRoomEffectOverlayItem
  /** The effect has come to its end. */
  complete(itemId: string): void
  /** The app is no longer looked at. */
  stop(): void
}

/** Private chats inside the room. */
export interface LiveRoomMessagePanel {
  readonly items: readonly LiveRoomMessagePanelItem[]
  readonly unreadCount: number
  readonly isLoading: boolean
  readonly errorText: string
  refresh(): Promise<void>
  markViewed(): void
  /** What the row's chat opens with. Nothing, and the user knows why, for a row of nobody. */
  chatArgsOf(row: LiveRoomMessagePanelItem): ImChatRouteArgs | undefined
  inviteUser(row: LiveRoomMessagePanelItem): Promise<boolean>
}

export interface LiveRoomNotice {
  readonly title: string
  readonly text: string
}

export interface LiveRoomAudio {
  /** Read it in the seat's own view: nothing else is drawn again then. */
  isSpeaking(rtcUserId: string): boolean
  readonly isSelfMicrophoneMuted: boolean
  readonly isSpeakerEnabled: boolean
  toggleSelfMicrophone(): Promise<void>
  toggleSpeakerEnabled(): Promise<void>
  /** There while the sound is being brought back. */
  readonly recoveryNotice?: LiveRoomNotice
  readonly canRetryRtcRecovery: boolean
  retryRtcRecovery(): Promise<void>
  recoverRtcAfterAppResumed(): Promise<void>
  readonly networkNotice?: LiveRoomNotice
}
