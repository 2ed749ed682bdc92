/*
 * Takes the user into one voice room at a time and out again, handling the back end, the chatroom
 * and the sound together. `bindRoom` and `leaveRoom` each begin a move, and after a wait they
 * write the state only if nothing newer has begun. Work done for a room hangs on the stay in the
 * shared core, which ends at the start of each move. `#room` holds the visit to the back end until
 * `#release` takes it, whether for a switch, a failed entry or a leave. The other roles work on
 * the same core, so they share one state.
 */
import { withTimeLimit } from '../../../lib_base/controller/time_limit'
import { errorDetails } from '../../../lib_base/log/error_details'
import { logger } from '../../../lib_base/log/x_log'
import { resolveErrorMessage } from '../../../lib_base/net/exception_handle'
import { type Attempt, Attempts } from '../../../lib_base/util/attempts'
import { EventStream } from '../../../lib_base/util/event_stream'
import { LiveRoomInitialSnapshotRegistry } from '../../../manager/live_room/live_room_initial_snapshots'
import { liveRoomChatroomEventStreamFromImMessages } from '../../../model/live_room/events/live_room_event_message'
import type { LiveRoomRouteArgs } from '../../../model/live_room/live_room_route_args'
import type { LiveRoomViewData } from '../../../model/live_room/room/live_room_view_data'
import { LiveRoomSessionSnapshot } from '../../../model/live_room/session/live_room_session_snapshot'
import type { LiveRoomSessionState } from '../../../model/live_room/session/live_room_session_state'
import { nextMicros } from '../../../platform/clock/clock'
import type { RoomVisit } from '../../../service/live_room/live_room_operation_gate'
import type { LiveRoomSession } from '../live_room_session'
import { LiveRoomSessionChatroom } from './live_room_session_chatroom'
import { LiveRoomSessionCommands } from './live_room_session_commands'
import { LiveRoomSessionCore } from './live_room_session_core'
import { LiveRoomSessionReducer } from './live_room_session_reducer'
import { type LiveRoomSessionServices, registeredServices } from './live_room_session_services'
import { LiveRoomSessionSnapshots } from './live_room_session_snapshots'
import { LiveRoomSessionSound } from './live_room_session_sound'

/** How long leaving a room is waited for. What takes longer goes on by itself. */
const releaseLimitMs = 2_000

/** One voice room at a time: entered, kept alive and left. */
export class LiveRoomSessionCoordinator implements LiveRoomSession {
  readonly commands: LiveRoomSessionCommands
  readonly audio: LiveRoomSessionSound
  readonly realtimeEvents: LiveRoomSession['realtimeEvents']
  readonly #core: LiveRoomSessionCore
  readonly #services: LiveRoomSessionServices
  readonly #snapshots: LiveRoomSessionSnapshots
  readonly #chatroom: LiveRoomSessionChatroom
  /**
   * Serves the first entry into its room only. Later entries ask the back end.
   */
  #initialSnapshot: LiveRoomSessionSnapshot | undefined
  /** Entering and leaving: whichever began last counts. */
  readonly #moves = new Attempts()
  /**
   * Set as soon as a join begins, not when it is answered, so that an entry still under way can be
   * released too.
   */
  #room: { readonly roomId: string; readonly visit: RoomVisit<LiveRoomSessionSnapshot> } | undefined
  /**
   * What repeated calls of `leaveRoom` share for as long as no newer move has begun.
   */
  #leaving: { readonly move: Attempt; readonly done: Promise<LiveRoomSessionState> } | undefined

  constructor(routeArgs: LiveRoomRouteArgs, services = registeredServices()) {
    this.#services = services
    this.#core = new LiveRoomSessionCore(routeArgs, services.clock)
    this.#initialSnapshot = LiveRoomInitialSnapshotRegistry.instance.consume(routeArgs.routeScopeId)
    // The sound and the commands are handed this role below, so it has to be made first. The
    // callbacks reach theirs through `this` only when they are called.
    this.#snapshots = new LiveRoomSessionSnapshots(this.#core, services.api)
    this.#chatroom = new LiveRoomSessionChatroom(this.#core, services.chatrooms, services.gates.chatrooms, {
      onEntered: () => this.#snapshots.prefetchIfMinimal(),
      onRefused: () => void this.syncHeartbeat(),
    })
    this.audio = new LiveRoomSessionSound(this.#core, this.#snapshots, services, () =>
      this.terminations.emit({ reason: 'sessionReplaced', message: '当前语音房会话已中断' }),
    )
    this.commands = new LiveRoomSessionCommands(this.#core, this.#snapshots, services, (token) =>
      this.audio.speakWith(token),
    )
    // Without IM there is a stream that tells nothing, so listeners need not ask whether there is
    // one.
    this.realtimeEvents = services.im
      ? liveRoomChatroomEventStreamFromImMessages(services.im.receivedMessageStream)
      : new EventStream()
  }

  get state(): LiveRoomSessionState {
    return this.#core.state
  }
  get states() {
    return this.#core.states
  }
  get stay() {
    return this.#core.stay
  }
  get terminations() {
    return this.#snapshots.terminations
  }
  get floatingBannerRefreshSignals() {
    return this.#chatroom.floatingBannerRefreshSignals
  }

  /**
   * A failed entry doesn't reject: it gives a state with phase `failed` and a message. A call that
   * a newer move has overtaken gives the state as it is by then.
   */
  async bindRoom(room: LiveRoomViewData): Promise<LiveRoomSessionState> {
    const core = this.#core
    const { roomId } = room.summary
    const about = `traceId=live_room_bind_${nextMicros(core.clock)} roomId=${roomId}`
    const move = this.#moves.begin()
    // Comes before any wait, so that work for the earlier stay no longer counts. This holds for
    // entering the same room again, too.
    core.endStay()
    if (this.#room && this.#room.roomId !== roomId) {
      logger.info(`语音厅绑定房间前先离开旧房间: ${about} oldRoomId=${this.#room.roomId}`)
      core.change({ phase: 'leaving', lastErrorMessage: '' })
      await this.#release('切房前清理旧房间', about)
      // The release may take two seconds, in which the user can choose a third room or leave.
      // Going on would enter a room that nobody wants any more.
      if (!move.isCurrent) return core.state
    }
    const stay = core.beginStay()
    const isKnown = core.state.snapshot?.roomId === roomId
    core.state = LiveRoomSessionReducer.entering(core.state, isKnown, core.clock.now())
    logger.info(`语音厅绑定房间开始: ${about} roomType=${room.summary.preferredType}`)
    try {
      const snapshot = await this.#join(room)
      // Nothing is left from here: the move that ended this stay has taken over `#room` and with
      // it the duty to leave.
      if (!stay.isCurrent) return core.state
      // Bound before the chatroom is entered, since entries that arrive without a bound snapshot
      // are kept but don't reach the state.
      core.bind(snapshot)
      // Sound and chatroom both start before either is waited for. Where no chatroom is wanted, a
      // failure of the sound goes to the catch below and undoes the whole entry.
      const sound = this.audio.enter(stay, snapshot)
      const chatroom = this.#chatroom.enter(stay, snapshot)
      // With a chatroom, a room is worth being in without sound.
      await Promise.all([this.#chatroom.isWanted(snapshot) ? sound.catch(() => {}) : sound, chatroom])
      logger.info(`语音厅绑定房间${stay.isCurrent ? '成功' : '结果已过期'}: ${about}`)
    } catch (error) {
      // A late error must not release anything, as `#room` may belong to the newer move by now and
      // the user would be thrown out of the room just entered.
      if (!stay.isCurrent) {
        logger.info(`语音厅绑定房间异常结果已过期: ${about}`)
        return core.state
      }
      logger.error(`语音厅绑定房间失败: ${about}`, { error })
      core.endStay()
      await this.#release('绑定失败回收', about)
      // The stay was ended two steps above, so only the move can tell whether this failure still
      // matters.
      if (!move.isCurrent) return core.state
      const message = resolveErrorMessage(error, '初始化语音厅会话失败')
      core.state = LiveRoomSessionReducer.failed(core.state, message, core.clock.now())
    }
    return core.state
  }

  /** Who has just opened their own room is in it already. Without a back end, the room is as the phone knows it. */
  #join(room: LiveRoomViewData): Promise<LiveRoomSessionSnapshot> {
    const { api, gates, lastEntry } = this.#services
    const { roomId, preferredType } = room.summary
    const isSeeded = this.#initialSnapshot?.roomId === roomId
    let seed = isSeeded ? this.#initialSnapshot : undefined
    if (isSeeded) this.#initialSnapshot = undefined
    const visit = gates.rooms.enter(roomId, {
      // The gate may call this more than once for a visit. A seed answers the first call without a
      // request and is then gone, so that a second join really asks the back end.
      join: async () => {
        lastEntry?.note(roomId)
        const known = seed
        seed = undefined
        if (known) return known
        return api ? api.joinRoom(roomId, preferredType) : LiveRoomSessionSnapshot.fromLocalRoom(room)
      },
      leave: async () => api?.leaveRoom(roomId),
      // Being put out and joined again costs the sound as well, so it is built anew.
      onJoinedAgain: () => void this.audio.retryRtcRecovery(),
      isBackElsewhere: () => lastEntry?.isElsewhere(roomId) === true,
    })
    // The last visit ends only now, so that who enters the same room again isn't out for a moment.
    const before = this.#room
    // A visit still found here is to the same room, since `bindRoom` has released any other
    // before.
    this.#room = { roomId, visit }
    void before?.visit.leave().catch(() => {})
    return visit.entry
  }

  /**
   * Gives the same promise for each call until another move begins, also once the leaving is done,
   * so a second tap sends nothing.
   */
  leaveRoom(): Promise<LiveRoomSessionState> {
    if (this.#leaving?.move.isCurrent) return this.#leaving.done
    const move = this.#moves.begin()
    const done = this.#leave(move)
    this.#leaving = { move, done }
    return done
  }

  async #leave(move: Attempt): Promise<LiveRoomSessionState> {
    const core = this.#core
    core.endStay()
    // After a refused entry both are gone, and the state keeps its message. During a switch
    // `#room` is already empty while the old snapshot is still there, so leaving then goes on and
    // ends properly.
    if (!this.#room && !core.state.snapshot) {
      logger.info('语音厅离房已忽略: 当前未绑定房间')
      return core.state
    }
    const about = `traceId=live_room_leave_${nextMicros(core.clock)} roomId=${core.state.roomId}`
    core.change({ phase: 'leaving', lastErrorMessage: '' })
    // Here the server's answer is waited for without a limit, so that its error can be told. A
    // switch or a failed entry gives it two seconds.
    const error = await this.#release('离房', about, { waitsForServer: true })
    if (!move.isCurrent) return core.state
    const message = error === undefined ? '' : resolveErrorMessage(error, '退出语音厅失败')
    // The user counts as out even when a step failed. The error only adds a message.
    core.state = LiveRoomSessionReducer.left(core.state, message, core.clock.now())
    logger.info(`语音厅离房结束: ${about} errorMessage=${message}`)
    return core.state
  }

  /** Lets go of everything at once. What fails keeps nothing else from it; gives the first error. */
  async #release(name: string, about: string, { waitsForServer = false } = {}): Promise<unknown> {
    logger.info(`语音厅${name}开始: ${about}`)
    const room = this.#room
    // Taken before the first wait, so that two releases that overlap never leave the same visit
    // twice.
    this.#room = undefined
    const { clock } = this.#core
    const limited = (work: Promise<void>) => withTimeLimit(work, releaseLimitMs, clock)
    const left = room?.visit.leave() ?? Promise.resolve()
    // All three are started by now and run side by side. The names appear in the log.
    const steps = {
      'RTC 离会': limited(this.audio.leave()),
      聊天室离开: limited(this.#chatroom.leave()),
      服务端离房: waitsForServer ? left : limited(left),
    }
    const errors = Object.entries(steps).map(async ([step, work]) => {
      try {
        await work
      } catch (error) {
        logger.warning(`语音厅${name}${step}失败，继续其他收尾: ${about} ${errorDetails(error)}`)
        return error
      }
    })
    // First means first in the order of the steps, not in time: if the chatroom fails after 10 ms
    // and the sound after 1,500 ms, the error of the sound is given.
    return (await Promise.all(errors)).find((error) => error !== undefined)
  }

  async dispose(): Promise<void> {
    // Closed only afterwards, as a closed core no longer tells its listeners of new states, and
    // they would miss the leaving.
    await this.leaveRoom()
    this.#core.close()
  }

  async syncHeartbeat(): Promise<LiveRoomSessionState> {
    const core = this.#core
    // Read before the beat, which may bind a newer snapshot, to have something to compare with.
    const { chatroomPhase, snapshot } = core.state
    if (await this.#snapshots.beat()) return this.leaveRoom()
    // Without the chatroom nobody tells that a seat was lost and regained, and with it the right to be heard.
    const hasChanged = core.state.snapshot?.sessionRevision !== snapshot?.sessionRevision
    // Not waited for, so a slow sound service doesn't hold up the heartbeat.
    if (hasChanged && chatroomPhase !== 'joined') void this.audio.ensurePublisherRtcGrantAndSync()
    return core.state
  }

  async refreshSnapshot(): Promise<LiveRoomSessionState> {
    await this.#snapshots.refresh()
    return this.#core.state
  }

  /**
   * Changes only what the phone shows and asks nobody. While no room is bound, as during leaving,
   * it changes nothing.
   */
  editSnapshot(edit: (snapshot: LiveRoomSessionSnapshot) => LiveRoomSessionSnapshot): LiveRoomSessionState {
    const core = this.#core
    const { snapshot } = core
    if (snapshot) {
      // What went wrong before is still to be read.
      const { lastErrorMessage } = core.state
      const options = { applicants: 'known' } as const
      core.state = LiveRoomSessionReducer.bindSnapshot(
        core.state,
        edit(snapshot),
        core.clock.now(),
        options,
      ).copyWith({ lastErrorMessage })
    }
    return core.state
  }
}
