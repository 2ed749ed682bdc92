import { isLongerThan } from '../../src/lib_base/util/characters'
import { readInt, readOptionalInt, readText } from '../../src/lib_base/util/record_reader'
import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import {
  type Application,
  applicantsOf,
  isModerator,
  memberOf,
  type Room,
  roleOf,
  seatIndexOf,
  withApplication,
  withoutMember,
  withoutSeat,
  withSeat,
} from './room'
import { RoomView } from './room_view'
import { type RoomEvent, Rooms } from './rooms'
import { type GoneReason, Stays } from './stays'

const APPLICATION_MS = 2 * 60_000
const REASON_LENGTH = 30

export interface RoomCommand {
  readonly roomId: string
  readonly userId: string
  readonly body: Readonly<Record<string, unknown>>
}

/** Who speaks in a room, who asks to, and who decides it. Each command answers what the caller is by now. */
export class Seats {
  /** For tests: how much later than promised applications end. */
  expiryDelayMs = 0
  readonly #sandbox: Sandbox
  readonly #accounts: Accounts
  readonly #rooms: Rooms
  readonly #stays: Stays
  readonly #view: RoomView

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#accounts = sandbox.service(Accounts)
    this.#rooms = sandbox.service(Rooms)
    this.#stays = sandbox.service(Stays)
    this.#view = sandbox.service(RoomView)
    sandbox.every(1_000, () => this.endLateApplications())
  }

  // The user's own way to a seat

  apply({ roomId, userId, body }: RoomCommand): object {
    const room = this.#rooms.entered(roomId, userId)
    const seatIndex = readOptionalInt(body.expectedSeatIndex) ?? null
    if (seatIndexOf(room, userId) >= 0) throw new ApiError(400, '你已上麦')
    if (memberOf(room, userId)?.application?.status === 'PENDING')
      throw new ApiError(400, '你已申请上麦，请等待处理')
    if (seatIndex !== null) this.#requireOpen(room, seatIndex, userId)
    const appliedAt = this.#sandbox.now()
    const application: Application = {
      id: `apply-${roomId}-${userId}-${appliedAt}`,
      status: 'PENDING',
      seatIndex,
      appliedAt,
      expiresAt: appliedAt + APPLICATION_MS,
      reason: '',
    }
    return this.#do(room, userId, withApplication(room, userId, application), {
      type: 'APPLY_MIC',
      actorUserId: userId,
      targetUserId: userId,
      applyId: application.id,
      ...this.#line(userId, '申请上麦'),
      payload: this.#view.person(userId),
    })
  }

  cancel({ roomId, userId }: RoomCommand): object {
    const room = this.#rooms.entered(roomId, userId)
    return this.#end(room, userId, userId, 'CANCELED', '已取消上麦申请')
  }

  up({ roomId, userId, body }: RoomCommand): object {
    const room = this.#rooms.entered(roomId, userId)
    const seatIndex = readInt(body.seatIndex)
    const role = roleOf(room, userId)
    const isAllowed = role === 'host' || (isModerator(room, userId) && seatIndex !== 0)
    if (!isAllowed) throw new ApiError(403, '权限不足，请先申请上麦')
    this.#requireOpen(room, seatIndex, userId)
    const changes = { ...withSeat(room, seatIndex, userId), ...withApplication(room, userId, undefined) }
    return this.#do(room, userId, changes, {
      type: 'MIC_UP',
      actorUserId: userId,
      targetUserId: userId,
      ...this.#line(userId, '上麦了'),
      payload: { seatIndex, rtcGrantRequired: true },
    })
  }

  // What moderators decide

  approve({ roomId, userId, body }: RoomCommand): object {
    const room = this.#moderated(roomId, userId)
    const { userId: applicantId, application } = this.#applicant(room, body)
    // The wanted seat, or else any: somebody may have taken it since.
    const free = room.seats.flatMap((seat, at) => (at > 0 && seat.userId === '' ? at : []))
    const wanted = free.find((at) => at === application.seatIndex)
    const seatIndex = readOptionalInt(body.seatIndex) ?? wanted ?? free[0] ?? -1
    if (seatIndex < 0) throw new ApiError(409, '麦位已满')
    this.#requireOpen(room, seatIndex, applicantId)
    const changes = {
      ...withSeat(room, seatIndex, applicantId),
      ...withApplication(room, applicantId, undefined),
    }
    return this.#do(room, userId, changes, {
      type: 'APPROVE_APPLY',
      actorUserId: userId,
      targetUserId: applicantId,
      applyId: application.id,
      ...this.#line(applicantId, '的上麦申请已通过'),
      payload: { seatIndex, rtcGrantRequired: true },
    })
  }

  reject({ roomId, userId, body }: RoomCommand): object {
    const room = this.#moderated(roomId, userId)
    const applicant = this.#applicant(room, body)
    const reason = readText(body.remark)
    if (isLongerThan(reason, REASON_LENGTH)) throw new ApiError(400, `拒绝原因最多${REASON_LENGTH}字`)
    return this.#end(room, userId, applicant.userId, 'REJECTED', '的上麦申请已被拒绝', reason)
  }

  /** Also the way off one's own seat. */
  down({ roomId, userId, body }: RoomCommand): object {
    const room = this.#rooms.entered(roomId, userId)
    const seatedId = this.#seated(room, body)
    const isOwn = seatedId === userId
    if (!isOwn) this.#requireRightOver(room, userId, seatedId)
    return this.#do(room, userId, withoutSeat(room, seatedId), {
      type: isOwn ? 'MIC_DOWN' : 'KICK_MIC',
      actorUserId: userId,
      targetUserId: seatedId,
      ...this.#line(seatedId, isOwn ? '下麦了' : '已被抱下麦'),
    })
  }

  mute(command: RoomCommand, isMuted: boolean): object {
    const { roomId, userId, body } = command
    const room = this.#moderated(roomId, userId)
    const seatedId = this.#seated(room, body)
    if (seatedId !== userId) this.#requireRightOver(room, userId, seatedId)
    const seats = room.seats.map((seat) => (seat.userId === seatedId ? { ...seat, isMuted } : seat))
    return this.#do(
      room,
      userId,
      { seats },
      {
        type: isMuted ? 'MUTE_USER' : 'UNMUTE_USER',
        actorUserId: userId,
        targetUserId: seatedId,
        ...this.#line(seatedId, isMuted ? '已被管理员闭麦' : '已被管理员开麦'),
      },
    )
  }

  /** Out of the room; a banned one stays out. */
  remove({ roomId, userId, body }: RoomCommand, isBan: boolean): object {
    const room = this.#moderated(roomId, userId)
    const targetId = readText(body.targetUserId)
    this.#requireRightOver(room, userId, targetId)
    if (!memberOf(room, targetId) && !isBan) throw new ApiError(404, '该用户已离开房间')
    const reason: GoneReason = isBan ? 'BLACKLISTED' : 'KICKED'
    this.#stays.remember(roomId, targetId, reason)
    const bannedUserIds = isBan ? [...new Set([...room.bannedUserIds, targetId])] : room.bannedUserIds
    return this.#do(
      room,
      userId,
      { ...withoutMember(room, targetId), bannedUserIds },
      {
        type: isBan ? 'BAN_USER' : 'KICK_USER',
        actorUserId: userId,
        targetUserId: targetId,
        ...this.#line(targetId, isBan ? '已被加入黑名单' : '已被踢出房间'),
      },
    )
  }

  #do(before: Room, userId: string, changes: Partial<Room>, event: RoomEvent): object {
    const { room } = this.#rooms.change(before.id, changes, event)
    const isNewSpeaker = seatIndexOf(before, userId) < 0 && seatIndexOf(room, userId) >= 0
    return {
      roomId: room.id,
      sessionRevision: String(room.revision),
      roomPatch: this.#view.head(room),
      seatPatch: this.#view.seats(room),
      selfDelta: this.#view.self(room, userId),
      ...(isModerator(room, userId) && { micApplyPatch: this.#view.applicants(room) }),
      ...(isNewSpeaker && { rtcGrant: this.#view.rtcGrant(room, userId) }),
    }
  }

  /** An application that leads to no seat. */
  #end(
    room: Room,
    userId: string,
    applicantId: string,
    status: 'REJECTED' | 'CANCELED' | 'EXPIRED',
    outcome: string,
    reason = '',
  ): object {
    const application = memberOf(room, applicantId)?.application
    if (application?.status !== 'PENDING') throw new ApiError(409, '申请已失效')
    const types = { REJECTED: 'REJECT_APPLY', CANCELED: 'CANCEL_APPLY', EXPIRED: 'APPLY_TIMEOUT' }
    return this.#do(room, userId, withApplication(room, applicantId, { ...application, status, reason }), {
      type: types[status],
      actorUserId: userId,
      targetUserId: applicantId,
      applyId: application.id,
      ...this.#line(applicantId, reason === '' ? outcome : `${outcome}：${reason}`),
      payload: { reason },
    })
  }

  endLateApplications(): void {
    const now = this.#sandbox.now() - this.expiryDelayMs
    for (const { id } of this.#rooms.all()) {
      for (;;) {
        const room = this.#rooms.find(id)
        const late = room && applicantsOf(room).find(({ application }) => application.expiresAt <= now)
        if (!late) break
        this.#end(room, late.userId, late.userId, 'EXPIRED', '的上麦申请已超时')
      }
    }
  }

  #line(userId: string, what: string): Pick<RoomEvent, 'message' | 'highlightText'> {
    const name = this.#accounts.find(userId)?.nickname ?? ''
    return { message: `${name} ${what}`, highlightText: name }
  }

  #moderated(roomId: string, userId: string): Room {
    const room = this.#rooms.entered(roomId, userId)
    if (!isModerator(room, userId)) throw new ApiError(403, '权限不足')
    return room
  }

  #requireRightOver(room: Room, userId: string, targetId: string): void {
    if (!isModerator(room, userId)) throw new ApiError(403, '权限不足')
    if (targetId === userId) throw new ApiError(400, '不可对自己执行该操作')
    if (targetId === room.ownerUserId) throw new ApiError(403, '不可对房主执行该操作')
  }

  #requireOpen(room: Room, seatIndex: number, userId: string): void {
    const seat = room.seats[seatIndex]
    if (!seat) throw new ApiError(404, '麦位不存在')
    if (seat.userId !== '') throw new ApiError(409, '麦位已被占用')
    // Everybody takes whoever sits on the first seat for the host.
    if (seatIndex === 0 && userId !== room.ownerUserId) throw new ApiError(403, '主持位仅限房主')
  }

  /** Who sits where the caller means. Somebody else may sit there by now. */
  #seated(room: Room, body: RoomCommand['body']): string {
    const seatedId = room.seats[readInt(body.seatIndex)]?.userId ?? ''
    const meantId = readText(body.userId, seatedId)
    if (seatedId === '' || seatedId !== meantId) throw new ApiError(409, '该用户已不在麦上')
    return seatedId
  }

  #applicant(room: Room, body: RoomCommand['body']) {
    const userId = readText(body.applicantUserId)
    const applyId = readText(body.applyId)
    if (!memberOf(room, userId)) throw new ApiError(404, '该用户已离开房间')
    if (seatIndexOf(room, userId) >= 0) throw new ApiError(409, '该用户已上麦')
    const found = applicantsOf(room).find((applicant) => applicant.userId === userId)
    if (!found || (applyId !== '' && found.application.id !== applyId)) throw new ApiError(409, '申请已失效')
    return found
  }
}
