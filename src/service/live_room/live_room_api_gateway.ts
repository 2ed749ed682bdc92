/*
 * Turns each voice-room operation into one question to the back end, and the reply into a model
 * object. The public methods prepare the body or query and choose a parser. All of them end in one
 * private method, which takes the HTTP method, path and fallback text from the operations table
 * and hands the whole to answerOf. Nothing is remembered between calls, so the order in which they
 * are made is up to the caller.
 */
import { logger } from '../../lib_base/log/x_log'
import { answerOf, type Question } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { asRecord, asRecords } from '../../lib_base/util/json_record'
import { isMap, type JsonMap, requireMap } from '../../lib_base/util/record_reader'
import { LeaderboardCategoryType, type LeaderboardPeriod } from '../../model/home/leaderboard_enums'
import { readPartyListPage } from '../../model/live_room/lists/live_room_party_list'
import { LiveRoomRankingApiResp } from '../../model/live_room/lists/live_room_ranking'
import { LiveRoomThemeOption, MyLiveRoomInfo } from '../../model/live_room/mine/my_live_room_info'
import type { LiveRoomType } from '../../model/live_room/room/live_room_type'
import {
  LiveRoomCommandResp,
  LiveRoomGiftSendResp,
  LiveRoomHeartbeatResp,
  LiveRoomMessageSendResp,
  LiveRoomRtcTokenPayload,
} from '../../model/live_room/session/live_room_replies'
import { LiveRoomSessionSnapshot } from '../../model/live_room/session/live_room_session_snapshot'
import { liveRoomOperations } from './live_room_operations'
import type {
  CreateMyLiveRoomReq,
  LiveRoomGiftSendReq,
  LiveRoomHeartbeatReq,
  LiveRoomMicActionTraceReq,
  LiveRoomMicApplyReq,
  LiveRoomMicReviewReq,
  LiveRoomSeatActionReq,
  LiveRoomUserActionReq,
  UpdateMyLiveRoomReq,
} from './live_room_requests'

/**
 * The part of a question that differs from call to call; #ask fills in the rest.
 */
type Details<T> = Pick<Question<T>, 'parser' | 'data' | 'queryParameters' | 'whenEmpty'>

/** The voice rooms' back end. Each call fails with a text for the user. */
export class LiveRoomApiGateway {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  // Being in a room

  fetchSnapshot = (roomId: string, type: LiveRoomType) =>
    this.#ask('fetchSnapshot', roomId, {
      // Strict, unlike joinRoom: a reply that is no object makes the call fail, instead of
      // yielding a snapshot that knows only the room's id.
      parser: (data) => LiveRoomSessionSnapshot.fromJson(requireMap(data), roomId, type),
    })

  joinRoom = (roomId: string, type: LiveRoomType) =>
    this.#ask('joinRoom', roomId, {
      // Lenient, because the back end has accepted the join by now: failing on an odd reply would
      // tell the caller that the user isn't in. The reply "welcome" for room 7 is read as {
      // roomId: '7' }.
      parser: (data) => LiveRoomSessionSnapshot.fromJson(mapFor(roomId, data), roomId, type),
    })

  async leaveRoom(roomId: string): Promise<void> {
    // Only success counts here: the parser ignores the content, and whenEmpty lets a reply without
    // any pass too.
    await this.#ask('leaveRoom', roomId, { parser: () => true, whenEmpty: true })
  }

  /**
   * A blank session id fails before anything is sent, while a blank revision goes out as empty
   * text.
   */
  async heartbeat(roomId: string, beat: LiveRoomHeartbeatReq): Promise<LiveRoomHeartbeatResp> {
    return this.#ask('heartbeat', roomId, {
      data: {
        sessionId: required(beat.sessionId, '语音房心跳的场次 ID 不能为空'),
        sessionRevision: beat.sessionRevision.trim(),
      },
      parser: (data) => LiveRoomHeartbeatResp.fromJson(mapFor(roomId, data)),
    })
  }

  fetchRtcToken = (roomId: string) =>
    this.#ask('fetchRtcToken', roomId, {
      parser: (data) => LiveRoomRtcTokenPayload.of(mapFor(roomId, data), roomId),
    })

  // Seats and people

  applyMic = this.#command<LiveRoomMicApplyReq>('applyMic')
  /**
   * The trace id is the kind of field that may be blank; then this command goes out without a
   * body.
   */
  cancelMicApply = this.#command<LiveRoomMicActionTraceReq>('cancelMicApply')
  approveMicApply = this.#command<LiveRoomMicReviewReq>('approveMicApply')
  rejectMicApply = this.#command<LiveRoomMicReviewReq>('rejectMicApply')
  upSeat = this.#command<LiveRoomSeatActionReq>('upSeat')
  downSeat = this.#command<LiveRoomSeatActionReq>('downSeat')
  muteSeat = this.#command<LiveRoomSeatActionReq>('muteSeat')
  unmuteSeat = this.#command<LiveRoomSeatActionReq>('unmuteSeat')
  kickUser = this.#command<LiveRoomUserActionReq>('kickUser')
  blacklistUser = this.#command<LiveRoomUserActionReq>('blacklistUser')

  // Words and gifts

  sendMessage = (roomId: string, content: string) =>
    this.#ask('sendMessage', roomId, {
      data: { content: content.trim() },
      parser: asRecord(LiveRoomMessageSendResp),
    })

  /**
   * The quantity is held between 1 and 9999, so 0 becomes 1 and 12,000 becomes 9999. Blank
   * receivers are dropped, and a list of nothing but blanks goes out empty. The request id must
   * come from the caller, since none is made up here.
   */
  async sendGift(roomId: string, gift: LiveRoomGiftSendReq): Promise<LiveRoomGiftSendResp> {
    return this.#ask('sendGift', roomId, {
      data: {
        giftId: gift.giftId.trim(),
        receiverUserIds: gift.receiverUserIds
          .map((userId) => userId.trim())
          .filter((userId) => userId !== ''),
        quantity: Math.min(9999, Math.max(1, gift.quantity)),
        clientRequestId: required(gift.clientRequestId, '送礼请求的客户端幂等 ID 不能为空'),
      },
      parser: asRecord(LiveRoomGiftSendResp),
    })
  }

  // Lists

  /** A room's second period is the month. */
  fetchRankings = (roomId: string, type: LeaderboardCategoryType, period: LeaderboardPeriod) =>
    this.#ask('fetchRankings', roomId, {
      queryParameters: { type: LeaderboardCategoryType[type], period: period === 'daily' ? 'DAY' : 'MONTH' },
      parser: asRecord(LiveRoomRankingApiResp),
    })

  /**
   * Pages count from 1, and anything lower asks for the first one.
   */
  fetchPartyRoomPage = (page: number) =>
    this.#ask('fetchPartyRoomPage', '', {
      queryParameters: { page: Math.max(1, page), pageSize: 20 },
      parser: readPartyListPage,
    })

  // The user's own room

  /** Undefined for who has none. */
  async fetchMyRoom(): Promise<MyLiveRoomInfo | undefined> {
    // An empty reply is a normal answer here: whenEmpty turns it into null, which becomes
    // undefined for the caller.
    const parser = asRecord(MyLiveRoomInfo)
    return (
      (await this.#ask<MyLiveRoomInfo | null>('fetchMyRoom', '', { parser, whenEmpty: null })) ?? undefined
    )
  }

  /**
   * The announcement stands after the spread, so a new room starts with an empty one whatever the
   * request holds. It can be set with updateMyRoom.
   */
  createMyRoom = (room: CreateMyLiveRoomReq) =>
    this.#ask('createMyRoom', '', { data: { ...room, announcement: '' }, parser: asRecord(MyLiveRoomInfo) })

  /**
   * The body doesn't go through filled, so an announcement that the user has cleared is sent as
   * empty text and not left out.
   */
  updateMyRoom = (roomId: string, room: UpdateMyLiveRoomReq) =>
    this.#ask('updateMyRoom', roomId, {
      data: { ...room, announcement: room.announcement.trim() },
      parser: asRecord(MyLiveRoomInfo),
    })

  openRoom = (roomId: string) =>
    this.#ask('openRoom', roomId, {
      // The caller names no room type, so the snapshot is read as that of an 11-seat audio room.
      // As with joinRoom, a reply that is no object is accepted.
      parser: (data) => LiveRoomSessionSnapshot.fromJson(mapFor(roomId, data), roomId, 'audio11Seat'),
    })

  closeMyRoom = (roomId: string) => this.#ask('closeMyRoom', roomId, { parser: asRecord(MyLiveRoomInfo) })

  fetchThemes = () =>
    this.#ask('fetchThemes', '', {
      // A reply that is no list is read as an empty one, so the caller gets no themes rather than
      // an error.
      parser: (data) => asRecords(LiveRoomThemeOption)(Array.isArray(data) ? data : []),
    })

  /**
   * Builds the methods for seats and people. The fields above can call it while the instance is
   * still being made, because private methods exist before field initialisers run. The type
   * parameter only limits what callers may pass; the action alone decides where the request goes.
   */
  #command<Request extends object>(action: keyof typeof liveRoomOperations) {
    return (roomId: string, request: Request): Promise<LiveRoomCommandResp> =>
      this.#ask(action, roomId, { data: filled(request), parser: LiveRoomCommandResp.parse })
  }

  /**
   * Calls without a room pass an empty id, which their path functions ignore. For upSeat in room 7
   * the table gives a post, the path ending in 7/seat/up and the fallback 上麦失败. The id is passed
   * on as it came, without trimming.
   */
  #ask<T>(action: keyof typeof liveRoomOperations, roomId: string, details: Details<T>): Promise<T> {
    const [method, pathOf, fallback] = liveRoomOperations[action]
    return answerOf(this.api, {
      ...details,
      method,
      path: pathOf(roomId),
      name: '语音厅 API 请求',
      about: `action=${action} roomId=${roomId}`,
      level: 'error',
      fallback,
    })
  }
}

/** What says nothing is left out; when nothing is left, there is no body. */
function filled(request: object): JsonMap | undefined {
  // Only text directly in the request is trimmed; numbers, false and null are kept. So {
  // seatIndex: 0, reason: ' x ' } becomes { seatIndex: 0, reason: 'x' }, and { clientTraceId: ' '
  // } becomes undefined.
  const fields = Object.entries(request)
    .map(([name, value]) => [name, typeof value === 'string' ? value.trim() : value])
    .filter(([, value]) => value !== undefined && value !== '')
  return fields.length > 0 ? Object.fromEntries(fields) : undefined
}

/**
 * Throws at once rather than returning a rejected promise. Its callers are async methods, which
 * turn that into a rejection like any other failure of a call.
 */
function required(text: string, message: string): string {
  if (text.trim() === '') throw new Error(message)
  return text.trim()
}

/** A reply that is no object still counts as a success; it tells nothing but the room's id. */
function mapFor(roomId: string, data: unknown): JsonMap {
  // An object is passed on untouched, even an empty one: the room's id is filled in only when
  // there is no object at all.
  if (isMap(data)) return data
  logger.warning(`语音厅 API 响应不是对象，使用兜底空对象: roomId=${roomId} type=${typeof data}`)
  return { roomId }
}
