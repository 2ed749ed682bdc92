/*
 * Builds the data of a profile card from either a seat or a message line, and derives the texts
 * that the card shows. The two factories trim what they are given and fill in what their source
 * can't tell; the getters then supply a fallback for each text that is still blank. A target from
 * a message has no seat index or status, so its getters answer as for a plain member of the room.
 */
import { record } from '../../../lib_base/util/record'
import type { AvatarFrameSnapshot } from '../../decoration/avatar_frame_snapshot'
import type { Gender } from '../../user/user_enums'
import type { LiveRoomMessageItem, LiveRoomSeatData, LiveRoomSeatStatus } from '../room/live_room_records'
import { isTaken, nameOnSeat } from '../room/live_room_seats'

/** Where in the room the user has tapped somebody. */
export type LiveRoomUserProfileSource = 'seat' | 'publicMessage' | 'giftMessage' | 'roomHomeHost'

interface LiveRoomUserProfileFields {
  readonly userId: string
  readonly nickname: string
  readonly avatarAsset: string
  readonly avatarFrameUrl: string
  readonly avatarFrameSnapshot?: AvatarFrameSnapshot
  readonly roleLabel: string
  /** The seat that they sit on, if any. */
  readonly seatIndex?: number
  readonly seatStatus?: LiveRoomSeatStatus
  readonly heatText: string
  readonly gender: Gender
  readonly isSelf: boolean
  /** They sit on the host's seat. */
  readonly isHost: boolean
  readonly source: LiveRoomUserProfileSource
}

/**
 * The Record type asks for a text for each status, so a new status won't compile until it has one
 * here.
 */
const statusTexts: Readonly<Record<LiveRoomSeatStatus, string>> = {
  idle: '空闲中',
  occupied: '麦上互动中',
  locked: '麦位已锁定',
  muted: '当前已闭麦',
}
const hostSuffix = '·主持人'

/** Somebody in a room, as their profile card shows them. */
export class LiveRoomUserProfileTarget extends record<LiveRoomUserProfileFields>() {
  static fromSeat(
    seat: LiveRoomSeatData,
    isSelf: boolean,
    source: LiveRoomUserProfileSource = 'seat',
  ): LiveRoomUserProfileTarget {
    const { seatIndex, isHost, seatId } = seat
    const userId = seat.userId.trim()
    const name = nameOnSeat(seat)
    // The suffix goes only from the end of a name: "小明·主持人" becomes "小明". A name that was nothing
    // but the suffix turns empty and falls back to the seat's label below.
    const nickname = name.endsWith(hostSuffix) ? name.replace(hostSuffix, '') : name
    return new LiveRoomUserProfileTarget({
      // An empty seat's own id belongs to nobody.
      userId: userId === seatId.trim() ? '' : userId,
      nickname: nickname || (isHost ? '房主' : `${seatIndex}号麦`),
      avatarAsset: seat.avatar.trim(),
      avatarFrameUrl: seat.avatarFrameUrl.trim(),
      avatarFrameSnapshot: seat.avatarFrame,
      roleLabel: isHost ? '房主' : '在麦用户',
      seatIndex,
      seatStatus: seat.status,
      heatText: seat.heatText.trim(),
      gender: seat.gender,
      isSelf,
      isHost,
      source,
    })
  }

  /** Who has written a line. Where they sit isn't known. */
  static fromMessage(
    line: LiveRoomMessageItem,
    source: LiveRoomUserProfileSource,
  ): LiveRoomUserProfileTarget {
    // With no seat to go by, isHost is false even when the host wrote the line, and isSelf is
    // false whoever wrote it.
    return new LiveRoomUserProfileTarget({
      userId: line.senderUserId.trim(),
      nickname: line.senderNickname.trim(),
      avatarAsset: line.senderAvatar.trim(),
      avatarFrameUrl: line.senderAvatarFrameUrl.trim(),
      avatarFrameSnapshot: line.senderAvatarFrame,
      roleLabel: '房间成员',
      heatText: '',
      gender: line.senderGender,
      isSelf: false,
      isHost: false,
      source,
    })
  }

  get displayName(): string {
    // A blank nickname on guest seat 3 gives "3号麦"; without a seat it gives the anonymous name.
    return this.nickname.trim() || (this.isHost ? '房主' : guestSeat(this, '匿名用户'))
  }

  get displayRoleLabel(): string {
    // Index and status must both be there to count as seated. It matters only when roleLabel is
    // blank, as both factories set one.
    const isSeated = this.seatIndex !== undefined && this.seatStatus !== undefined
    return this.roleLabel.trim() || (this.isHost ? '房主' : isSeated ? '在麦用户' : '房间成员')
  }

  get statusText(): string {
    return this.seatStatus ? statusTexts[this.seatStatus] : '房间成员'
  }

  get seatLabel(): string {
    // The host is checked first, so the number of the host's seat is never shown.
    return this.isHost ? '主持位' : guestSeat(this, '房间成员')
  }

  get displayHeatText(): string {
    return this.heatText.trim() || '--'
  }

  get hasUserId(): boolean {
    return this.userId.trim() !== ''
  }

  /** On a seat, heard or muted. */
  get isOnMic(): boolean {
    // The status is wrapped in an object because isTaken takes a seat, of which it needs only this
    // field.
    return this.seatStatus !== undefined && isTaken({ status: this.seatStatus })
  }
}

/**
 * A missing index counts as 0, and guest seats are numbered from 1, so both 0 and none give the
 * other text.
 */
const guestSeat = ({ seatIndex = 0 }: LiveRoomUserProfileTarget, otherwise: string) =>
  seatIndex >= 1 ? `${seatIndex}号麦` : otherwise
