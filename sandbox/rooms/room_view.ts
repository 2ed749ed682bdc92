import { Accounts } from '../accounts/accounts'
import type { Sandbox } from '../core/sandbox'
import { Decorations } from '../decorations/decorations'
import { RtcTokens } from '../rtc/rtc_tokens'
import { PublicConfig } from '../system/public_config'
import { applicantsOf, isModerator, memberOf, type Room, roleOf, seatIndexOf } from './room'
import { cardOf, heatText, profileOf, showRoom } from './room_card'
import { roomThemes } from './sample_rooms'

type Person = Readonly<Record<string, unknown>>

/** So many faces of those who are there fit beside a room's name. */
const FACES = 4

/** How the app reads rooms: whole, entry by entry, and from the point of view of who asks. */
export class RoomView {
  readonly #accounts: Accounts
  readonly #decorations: Decorations
  readonly #tokens: RtcTokens
  readonly #config: PublicConfig

  constructor(sandbox: Sandbox) {
    this.#accounts = sandbox.service(Accounts)
    this.#decorations = sandbox.service(Decorations)
    this.#tokens = sandbox.service(RtcTokens)
    this.#config = sandbox.service(PublicConfig)
  }

  /** The RTC channel with the room's sound. */
  channelOf = (room: Room): string => `room-${room.id}`

  // What everybody in the room sees

  /** The chatroom's entries; after a change, only those that it touches. */
  entries(room: Room, changes: Partial<Room> = room): Readonly<Record<string, string>> {
    const touches = (...fields: readonly (keyof Room)[]) => fields.some((field) => field in changes)
    return {
      'vt-room': JSON.stringify(this.head(room)),
      ...(touches('seats', 'charm') && { 'vt-seats': JSON.stringify(this.seats(room)) }),
      ...(touches('members', 'staff') && {
        'vt-members': JSON.stringify(this.members(room)),
        'vt-seat-requests': JSON.stringify(this.applicants(room)),
      }),
    }
  }

  head(room: Room): object {
    const { name, announcement } = profileOf(room)
    return {
      roomId: room.id,
      chatroomId: room.id,
      rtcRoomId: this.channelOf(room),
      roomName: name,
      announcement,
      heatText: heatText(room.heat),
      sessionRevision: String(room.revision),
      onlineText: room.featured?.message,
    }
  }

  seats(room: Room): readonly object[] {
    return room.seats.map(({ userId, isMuted }, seatIndex) => ({
      seatId: `seat-${seatIndex}`,
      seatIndex,
      isHost: seatIndex === 0,
      status: userId === '' ? 'idle' : isMuted ? 'muted' : 'occupied',
      ...(userId === ''
        ? { nickname: seatIndex === 0 ? '主持位' : `${seatIndex}号麦` }
        : { ...this.person(userId), rtcUserId: String(this.#tokens.uidOf(userId)) }),
      heatText: heatText(room.charm[userId] ?? 0),
    }))
  }

  /** The newest first: their faces are shown. */
  members(room: Room): readonly object[] {
    return room.members.map(({ userId }) => ({ ...this.person(userId), inRoom: true })).reverse()
  }

  applicants(room: Room): readonly object[] {
    return applicantsOf(room).map(({ userId, application: { id, seatIndex, appliedAt, expiresAt } }) => ({
      ...this.person(userId),
      applyId: id,
      requestedSeatIndex: seatIndex,
      appliedAtMillis: appliedAt,
      expireAtMillis: expiresAt,
    }))
  }

  person(userId: string): Person {
    const { nickname = '', avatar = '', gender } = this.#accounts.find(userId) ?? {}
    return {
      userId,
      nickname,
      avatar,
      gender,
      avatarFrame: this.#decorations.wornLook(userId, 'AVATAR_FRAME'),
    }
  }

  // What one of them sees

  /** The room with all that the user needs to be in it. */
  snapshot(room: Room, userId: string, switchPanelData: object): object {
    const [hostSeat, ...seats] = this.seats(room)
    const self = this.self(room, userId)
    return {
      ...this.head(room),
      ...(memberOf(room, userId) && this.rtcGrant(room, userId)),
      sessionId: room.sessionId,
      selfUserId: userId,
      imUserId: userId,
      selfRole: self.role,
      selfSeatIndex: self.seatIndex,
      selfMicApplyStatus: self.micApplyStatus,
      selfMicApplyReason: self.micApplyReason,
      pendingMicApplicants: isModerator(room, userId) ? this.applicants(room) : [],
      heartbeatIntervalSeconds: 15,
      messageFeedLimit: 50,
      chatroomCreated: true,
      room: {
        ...this.card(room),
        ...profileOf(room),
        header: this.#header(room),
        backgroundUrl: roomThemes.find(({ id }) => id === profileOf(room).themeId)?.backgroundUrl,
        featuredMessage: this.#featured(room),
        switchPanelData,
        hostSeat,
        seats,
        members: this.members(room),
        moderators: this.#staff(room, 'admin'),
        receptions: this.#staff(room, 'reception'),
      },
    }
  }

  /** The user's own role, seat and application in the room. */
  self(room: Room, userId: string) {
    const seatIndex = seatIndexOf(room, userId)
    const application = memberOf(room, userId)?.application
    return {
      userId,
      role: roleOf(room, userId),
      seatIndex: seatIndex < 0 ? undefined : seatIndex,
      micApplyStatus: application?.status ?? '',
      micApplyReason: application?.reason ?? '',
    }
  }

  /** Lets the user into the room's sound, and be heard there while they have a seat. */
  rtcGrant(room: Room, userId: string): object {
    const mayPublish = seatIndexOf(room, userId) >= 0
    const channelId = this.channelOf(room)
    const { uid, token, expiresAtMillis } = this.#tokens.issue({ channelId, userId, mayPublish })
    return {
      roomId: room.id,
      rtcProvider: 'AGORA',
      agoraAppId: this.#config.stored.value.agoraConfig.appId.trim() || 'sandbox-rtc',
      agoraChannelId: channelId,
      agoraUid: uid,
      rtcUserId: String(uid),
      agoraRtcToken: token,
      agoraTokenExpiresAtMillis: expiresAtMillis,
      publishAudioAllowed: mayPublish,
    }
  }

  /** The room where it is listed. */
  card = (room: Room): object => showRoom(cardOf(room, this.#accounts))

  #header(room: Room): object {
    const owner = this.person(room.ownerUserId)
    const newest = room.members.slice(-FACES).reverse()
    return {
      ownerAvatar: owner.avatar,
      ownerAvatarFrame: owner.avatarFrame,
      badgeText: room.tag,
      visitorAvatars: newest.map(({ userId }) => this.person(userId).avatar),
    }
  }

  #featured({ featured }: Room): object | undefined {
    return featured
      ? { ...this.person(featured.userId), badgeText: '等级 5', message: featured.message }
      : undefined
  }

  #staff(room: Room, role: string): readonly object[] {
    const userIds = Object.keys(room.staff).filter((userId) => room.staff[userId] === role)
    return userIds.map((userId) => this.person(userId))
  }
}
