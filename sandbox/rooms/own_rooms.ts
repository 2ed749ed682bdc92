/*
 * Keeps the life of a user's own room, from the submitted profile through its review to opening
 * and closing. Requests pass an ownership check and then change the room through Rooms, whose
 * returned state is turned into the answer. Two timers work beside them: one settles profiles that
 * have waited long enough, the other adds up how long owners have been away. Only the absence
 * counts are held here; the state of the rooms is in Rooms.
 */
import { randomUUID } from 'node:crypto'
import { isLongerThan } from '../../src/lib_base/util/characters'
import { readRawText, readText } from '../../src/lib_base/util/record_reader'
import { Accounts } from '../accounts/accounts'
import { ApiError, realNameRequired, type Session } from '../core/api'
import { isOwnFile } from '../core/own_files'
import type { Sandbox } from '../core/sandbox'
import { isForbidden } from './forbidden_words'
import { emptySeats, memberOf, type Room, type RoomProfile } from './room'
import { cardOf, showRoom } from './room_card'
import { type RoomEvent, Rooms } from './rooms'
import { roomThemes } from './sample_rooms'
import { Stays } from './stays'

/** For how many seconds an empty room may be open without its owner. */
const ABSENCE_LIMIT = 30 * 60
/**
 * Serves both as the timer's interval and as the time added at each look, so the two can't drift
 * apart.
 */
const CHECK_SECONDS = 60
const NAME_LENGTH = 20
const ANNOUNCEMENT_LENGTH = 250

/** The room that each user may own: asked for, reviewed, opened and closed. */
export class OwnRooms {
  /**
   * A profile must have waited this long before #review decides on it.
   */
  reviewAfterMs = 5_000
  /** For how many seconds each open room has been without its owner. */
  readonly #absences = new Map<string, number>()
  readonly #sandbox: Sandbox
  readonly #rooms: Rooms
  readonly #stays: Stays
  readonly #accounts: Accounts

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#rooms = sandbox.service(Rooms)
    this.#stays = sandbox.service(Stays)
    this.#accounts = sandbox.service(Accounts)
    sandbox.every(1_000, () => this.#review())
    sandbox.every(CHECK_SECONDS * 1000, () => this.closeDeserted(CHECK_SECONDS))
  }

  /**
   * Runs the review first, so that a profile that is due shows its outcome without waiting for the
   * next tick of the timer.
   */
  find(userId: string): object | null {
    this.#review()
    const room = this.#rooms.ownedBy(userId)[0]
    return room ? this.#show(room) : null
  }

  /**
   * Refuses a second room first, then a user without a real name. readProfile runs while the
   * argument of add is being built, so an invalid profile throws before a room is added.
   */
  create(userId: string, body: Readonly<Record<string, unknown>>): object {
    if (this.find(userId)) throw new ApiError(409, '你已有语音房')
    if (!this.#accounts.find(userId)?.realNameStatus) throw realNameRequired()
    const room = this.#rooms.add({
      ownerUserId: userId,
      tag: '聊天',
      reviewStatus: 'PENDING_REVIEW',
      published: null,
      pending: readProfile(body),
      submittedAt: this.#sandbox.now(),
      rejectReason: '',
      isOpen: false,
      sessionId: '',
      revision: 0,
      seats: emptySeats,
      members: [],
      staff: {},
      bannedUserIds: [],
      heat: 0,
      charm: {},
      featured: null,
    })
    return this.#show(room)
  }

  /** What is public already changes at once; anything else waits for its review. */
  edit(roomId: string, userId: string, body: Readonly<Record<string, unknown>>): object {
    const room = this.#owned(roomId, userId)
    const profile = readProfile(body)
    const before = room.published
    // A room that was never published goes back to the start of its review: the new profile
    // replaces the pending one, the waiting time begins again and an earlier reason for rejection
    // is cleared.
    if (!before) {
      const changes = {
        reviewStatus: 'PENDING_REVIEW',
        pending: profile,
        submittedAt: this.#sandbox.now(),
      } as const
      return this.#show(this.#rooms.change(roomId, { ...changes, rejectReason: '' }).room)
    }
    if (isForbidden(profile.name + profile.announcement)) throw new ApiError(400, '内容包含违规信息')
    // Compares with the published profile field by field. If only the name differs, changedFields
    // is ['name'], while the payload still carries the whole profile. Saving without a difference
    // sends the event with an empty list.
    const changedFields = (Object.keys(profile) as (keyof RoomProfile)[]).filter(
      (field) => profile[field] !== before[field],
    )
    const event = {
      type: 'UPDATE_SETTINGS',
      actorUserId: userId,
      message: '房间资料已更新',
      payload: { changedFields, ...profile },
    }
    return this.#show(this.#rooms.change(roomId, { published: profile }, event).room)
  }

  /** Whoever opens a room is in it. */
  open(roomId: string, session: Session): object {
    const room = this.#owned(roomId, session.userId)
    if (!room.published) throw new ApiError(403, '语音房审核通过后才可开播')
    // Opening a room that is already open only joins it. Otherwise its session id would change and
    // the charm collected so far would be lost in the middle of a session.
    if (!room.isOpen) {
      const openedAt = this.#sandbox.now()
      this.#rooms.change(roomId, { isOpen: true, openedAt, sessionId: randomUUID(), charm: {} })
    }
    // Joining comes after the change, so that the owner enters the room in its new session.
    return this.#stays.join(roomId, session)
  }

  close(roomId: string, userId: string): object {
    this.#owned(roomId, userId)
    return this.#show(this.#close(roomId, { type: 'CLOSE_ROOM', actorUserId: userId }))
  }

  /**
   * Shared by the owner's closing and the automatic one, which differ in the event they pass.
   * Seats and members are emptied together with isOpen, so nobody is left in a closed room.
   */
  #close(roomId: string, event: RoomEvent): Room {
    const nobody = { isOpen: false, seats: emptySeats, members: [] }
    return this.#rooms.change(roomId, nobody, { ...event, message: '房间已关播' }).room
  }

  /** Closes empty rooms whose owner is away for too long. So many seconds have passed since the last look. */
  closeDeserted(seconds: number): void {
    for (const room of this.#rooms.all()) {
      const { id, isOpen, isSample, members } = room
      // Forgets the count when the owner is present or the room is closed, so that a later absence
      // starts from zero.
      if (!isOpen || isSample || memberOf(room, room.ownerUserId)) {
        this.#absences.delete(id)
        continue
      }
      // With a look every 60 seconds, the 30th in a row reaches 1800 and the limit. The count goes
      // on while guests are inside, so a room long without its owner closes at the first look that
      // finds it empty.
      const absence = (this.#absences.get(id) ?? 0) + seconds
      this.#absences.set(id, absence)
      if (absence >= ABSENCE_LIMIT && members.length === 0) this.#close(id, { type: 'AUTO_CLOSE_ROOM' })
    }
  }

  /**
   * A missing room gives 404 and somebody else's gives 403. Callers use it before they change
   * anything.
   */
  #owned(roomId: string, userId: string): Room {
    const room = this.#rooms.find(roomId)
    if (!room) throw new ApiError(404, '房间不存在')
    if (room.ownerUserId !== userId) throw new ApiError(403, '仅房主可操作')
    return room
  }

  /**
   * Called by the timer and by find. With a wait of 5000 ms, a profile submitted at 10000 is
   * passed over until the clock shows 15000.
   */
  #review(): void {
    const due = this.#sandbox.now() - this.reviewAfterMs
    for (const { id, pending, submittedAt } of this.#rooms.inReview()) {
      if (!pending || submittedAt > due) continue
      const isRefused = isForbidden(pending.name)
      // Approval moves the pending profile to published, which is what open requires. A rejection
      // leaves it pending, so that the owner still sees what was refused.
      this.#rooms.change(
        id,
        isRefused
          ? { reviewStatus: 'REJECTED', rejectReason: '房间名称包含违规信息，请修改后重新提交' }
          : { reviewStatus: 'APPROVED', published: pending, pending: null },
      )
    }
  }

  /**
   * The card is spread last, so its fields win over those of the same name above.
   */
  #show(room: Room): object {
    return {
      id: room.id,
      ownerUserId: room.ownerUserId,
      status: room.isOpen ? 'ACTIVE' : 'CLOSED',
      reviewStatus: room.reviewStatus,
      publishedProfile: showProfile(room.published, room.tag),
      pendingProfile: showProfile(room.pending, room.tag),
      rejectReason: room.rejectReason,
      canEnter: room.isOpen,
      ...showRoom(cardOf(room, this.#accounts)),
    }
  }
}

function readProfile(body: Readonly<Record<string, unknown>>): RoomProfile {
  const profile = {
    name: readText(body.name),
    coverUrl: readText(body.coverUrl),
    themeId: readText(body.themeId),
    announcement: readRawText(body.announcement).trim(),
  }
  // Name and cover are required and the theme must be a known one; the announcement may be empty.
  const isWhole = profile.name !== '' && isOwnFile(profile.coverUrl)
  if (!isWhole || !roomThemes.some(({ id }) => id === profile.themeId)) {
    throw new ApiError(400, '请完善房间资料')
  }
  if (isLongerThan(profile.name, NAME_LENGTH)) throw new ApiError(400, `房间名称最多${NAME_LENGTH}字`)
  if (isLongerThan(profile.announcement, ANNOUNCEMENT_LENGTH)) {
    throw new ApiError(400, `房间公告最多${ANNOUNCEMENT_LENGTH}字`)
  }
  return profile
}

/**
 * Null stays null, so a client can tell that there is no such profile.
 */
const showProfile = (profile: RoomProfile | null, categoryName: string) =>
  profile && {
    ...profile,
    themeName: roomThemes.find(({ id }) => id === profile.themeId)?.name ?? '',
    categoryName,
  }
