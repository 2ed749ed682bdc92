import { Lifetime } from '../../../lib_base/controller/lifetime'
import { errorDetails } from '../../../lib_base/log/error_details'
import { logger } from '../../../lib_base/log/x_log'
import { EventStream } from '../../../lib_base/util/event_stream'
import type { LiveRoomChatroomEvent } from '../../../model/live_room/events/live_room_chatroom_event'
import type { LiveRoomChatroomEventType } from '../../../model/live_room/events/live_room_chatroom_event_type'
import type { LiveRoomMicApplicant } from '../../../model/live_room/session/live_room_realtime_records'
import { readSessionRevision } from '../../../model/live_room/session/live_room_session_revision'
import type { Clock } from '../../../platform/clock/clock'
import type { LiveRoomRights } from '../live_room'
import type {
  LiveRoomContext,
  LiveRoomEventFollower,
  LiveRoomStateChange,
  LiveRoomStateFollower,
} from '../live_room_context'
import { RecentKeys } from './recent_keys'
import type { RoomFeed } from './room_feed'

/** How much older than our subscription the user's own JOIN_ROOM event may be and still be shown. */
const ownEntryGraceMs = 10_000

/** How long events are gathered for one redraw: nobody sees whether they come a tenth of a second sooner. */
const pauseMs = 100

const applicationEnds: ReadonlySet<LiveRoomChatroomEventType> = new Set([
  'cancelApply',
  'approveApply',
  'rejectApply',
  'applyTimeout',
])

/** Keeps the next visit to a room from telling again what this one has told. */
const knownToTheApp = new RecentKeys(600)

export interface RoomEventsParts {
  readonly room: LiveRoomContext
  readonly feed: Pick<RoomFeed, 'takeEvent'>
  readonly rights: Pick<LiveRoomRights, 'canViewMicApplicants'>
  /** In this order they deal with each event. */
  readonly followers: readonly LiveRoomEventFollower[]
  readonly knownEverywhere?: RecentKeys
  readonly clock?: Clock
}

/** Hands on what the room's chatroom tells: once, and only of this room and this stay. */
export class RoomEvents extends Lifetime implements LiveRoomStateFollower {
  readonly #parts: Required<Omit<RoomEventsParts, 'clock'>>
  /** What was before one began to hear the chatroom is old. */
  #hearing = { chatroomId: '', since: 0 }

  /** The events gathered since the last ones were handed on; undefined when that is a while ago. */
  #waiting: readonly LiveRoomChatroomEvent[] | undefined
  #stopPause = () => {}
  readonly #due = new EventStream<LiveRoomChatroomEvent>()

  constructor({ clock, ...parts }: RoomEventsParts) {
    super(clock)
    this.#parts = { ...parts, knownEverywhere: parts.knownEverywhere ?? knownToTheApp }
    this.listen(this.#due, (event) => this.#receive(event))
    this.listen(parts.room.session.realtimeEvents, (event) => {
      const events = [...(this.#waiting ?? []), event]
      // The next snapshot may show a change, too, and then it would be told twice.
      if (this.#waiting && !event.shouldRefreshSnapshot) this.#waiting = events
      else this.#handOn(events)
    })
  }

  /** There may be hundreds a second. What shows the room is drawn once for all that come in a pause. */
  #handOn(events: readonly LiveRoomChatroomEvent[]): void {
    this.#waiting = []
    this.#stopPause()
    this.#stopPause = this.after(pauseMs, () => {
      const waiting = this.#waiting ?? []
      this.#waiting = undefined
      if (waiting.length > 0) this.#handOn(waiting)
    })
    for (const event of events) this.#due.emit(event)
  }

  afterRoom({ previous, next }: LiveRoomStateChange): void {
    const chatroomId = next.snapshot?.chatroomId.trim() ?? ''
    const isSame =
      chatroomId === this.#hearing.chatroomId && chatroomId === previous.snapshot?.chatroomId.trim()
    if (chatroomId !== '' && !isSame) this.#hearing = { chatroomId, since: this.#parts.room.roomNow() }
  }

  get #snapshot() {
    return this.#parts.room.session.state.snapshot
  }

  #receive(event: LiveRoomChatroomEvent): void {
    const about = `eventId=${event.eventId} type=${event.type} targetUserId=${event.targetUserId}`
    if (!this.#isOfThisRoom(event)) return
    if (this.#isOld(event)) {
      const times = `createdAtMillis=${event.createdAtMillis} realtimeStartedAtMillis=${this.#hearing.since}`
      logger.info(`语音厅聊天室旧事件已忽略: ${about} ${times}`)
      return
    }
    if (!this.#isNew(event)) {
      logger.info(`语音厅聊天室事件已去重: ${about}`)
      return
    }
    logger.info(`语音厅聊天室事件解析成功: ${about} sessionRevision=${event.sessionRevision ?? ''}`)
    for (const follower of this.#parts.followers) follower.onEvent(event)
    const isApplicantGone = this.#dropApplicant(event)
    // A follower may have ended the room.
    if (!event.shouldRefreshSnapshot || !this.#isInRoom) return
    // The entries don't tell the room's looks either.
    const isMore = event.type === 'updateSettings' || this.#isAboutUser(event)
    if (isApplicantGone || isMore || !this.#isReflected(event)) void this.#refresh(event, about)
    else logger.info(`语音厅聊天室事件沿局部链路处理，跳过冗余快照: ${about}`)
  }

  /** False while one swipes to the next room, and once the room has closed. */
  get #isInRoom(): boolean {
    const { room } = this.#parts
    return room.isActive && room.canUseRoomInteractions(room.currentRoom.summary.roomId)
  }

  #isOfThisRoom({ eventId, sessionId, chatroomId }: LiveRoomChatroomEvent): boolean {
    const snapshot = this.#snapshot
    if (!snapshot || !this.#isInRoom) return false
    const ownSessionId = snapshot.sessionId.trim()
    if (sessionId !== '' && ownSessionId !== '' && sessionId !== ownSessionId) {
      const sessions = `eventSessionId=${sessionId} snapshotSessionId=${ownSessionId}`
      logger.info(`语音厅聊天室事件会话不匹配已忽略: eventId=${eventId} ${sessions}`)
      return false
    }
    return ['', snapshot.chatroomId.trim(), snapshot.roomId].includes(chatroomId)
  }

  #isOld({ type, actorUserId, createdAtMillis }: LiveRoomChatroomEvent): boolean {
    const { since } = this.#hearing
    if (createdAtMillis <= 0 || since <= 0 || createdAtMillis > since) return false
    const isOwnEntry = type === 'joinRoom' && this.#isUser(actorUserId)
    return !isOwnEntry || since - createdAtMillis > ownEntryGraceMs
  }

  #isNew({ eventId, chatroomId }: LiveRoomChatroomEvent): boolean {
    const place = chatroomId || this.#snapshot?.chatroomId.trim()
    const { feed, knownEverywhere } = this.#parts
    return feed.takeEvent(eventId) && knownEverywhere.add(eventId && `${place}::event:${eventId}`)
  }

  #isUser(userId: string): boolean {
    return userId !== '' && userId === this.#snapshot?.selfUserId.trim()
  }

  /**
   * The chatroom's entries may have brought the new revision already, but they never tell the user's own seat, role
   * or right to speak.
   */
  #isAboutUser({ targetUserId }: LiveRoomChatroomEvent): boolean {
    return this.#isUser(targetUserId)
  }

  #isReflected({ sessionRevision }: LiveRoomChatroomEvent): boolean {
    const revision = readSessionRevision(this.#snapshot?.sessionRevision ?? '')
    return sessionRevision !== undefined && revision !== undefined && revision >= sessionRevision
  }

  /** Moderators see at once that somebody doesn't wait any more. */
  #dropApplicant(event: LiveRoomChatroomEvent): boolean {
    const { room, rights } = this.#parts
    const waiting = this.#snapshot?.pendingMicApplicants ?? []
    if (!applicationEnds.has(event.type) || !rights.canViewMicApplicants || !this.#isInRoom) return false
    const left = waiting.filter((applicant) => !isOf(event, applicant))
    if (left.length === waiting.length) return false
    room.session.editSnapshot((snapshot) => snapshot.copyWith({ pendingMicApplicants: left }))
    return true
  }

  async #refresh(event: LiveRoomChatroomEvent, about: string): Promise<void> {
    const { room } = this.#parts
    const { session } = room
    const { stay } = session
    try {
      await session.refreshSnapshot()
      if (!room.isActive || !stay.isCurrent) return
      const isSeated = session.state.snapshot?.selfSeatIndex !== undefined
      if (!this.#isAboutUser(event) || !event.rtcGrantRequired || !isSeated) return
      await session.audio.ensurePublisherRtcGrantAndSync()
    } catch (error) {
      logger.error(`语音厅聊天室事件触发刷新房态失败: ${about} ${errorDetails(error)}`)
    }
  }
}

function isOf(event: LiveRoomChatroomEvent, { applyId, userId }: LiveRoomMicApplicant): boolean {
  const isByApplicant = event.type === 'cancelApply' || event.type === 'applyTimeout'
  return (
    (event.applyId !== '' && event.applyId === applyId.trim()) ||
    (event.targetUserId !== '' && event.targetUserId === userId.trim()) ||
    (isByApplicant && event.actorUserId !== '' && event.actorUserId === userId.trim())
  )
}
