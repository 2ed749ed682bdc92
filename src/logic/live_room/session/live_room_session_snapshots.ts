import { errorDetails } from '../../../lib_base/log/error_details'
import { logger } from '../../../lib_base/log/x_log'
import { resolveErrorMessage } from '../../../lib_base/net/exception_handle'
import { Attempts } from '../../../lib_base/util/attempts'
import { EventStream } from '../../../lib_base/util/event_stream'
import { Turns } from '../../../lib_base/util/turns'
import type { LiveRoomHeartbeatResp } from '../../../model/live_room/session/live_room_replies'
import { isOlderRevision } from '../../../model/live_room/session/live_room_session_revision'
import type { LiveRoomSessionSnapshot } from '../../../model/live_room/session/live_room_session_snapshot'
import {
  type LiveRoomTermination,
  type LiveRoomTerminationReason,
  liveRoomEndings,
} from '../../../model/live_room/session/live_room_termination'
import type { LiveRoomApiGateway } from '../../../service/live_room/live_room_api_gateway'
import type { LiveRoomSessionCore, LiveRoomStay } from './live_room_session_core'

/** How long a moderator's phone waits with its full look at the room: it is busy enough when that opens. */
const staffPrefetchMs = 900

/**
 * One look at the room after another. All who ask before it begins share the next one; a look that is under way may
 * have missed what they have heard of.
 */
class Looks {
  readonly #turns = new Turns()
  #next: Promise<boolean> | undefined

  next(look: () => Promise<boolean>): Promise<boolean> {
    this.#next ??= this.#turns.run(() => {
      this.#next = undefined
      return look()
    })
    return this.#next
  }
}

/** Keeps the room as the back end sees it. */
export class LiveRoomSessionSnapshots {
  readonly terminations = new EventStream<LiveRoomTermination>()
  readonly #looks = new WeakMap<LiveRoomStay, Looks>()
  readonly #replies = new Attempts()

  constructor(
    private readonly core: LiveRoomSessionCore,
    private readonly api: LiveRoomApiGateway | undefined,
  ) {}

  /** A reply has told what the user is by now. A look that is under way may know less. */
  noteReply(): void {
    this.#replies.cancel()
  }

  /** True when the room is by now as the back end has just told it. Fails when that can't be reached. */
  async fetch(source: string): Promise<boolean> {
    const { api, core } = this
    const { stay, snapshot } = core
    if (!api || !snapshot) return false
    const { roomId, room } = snapshot
    const looks = this.#looks.get(stay) ?? new Looks()
    this.#looks.set(stay, looks)
    return looks.next(async () => {
      // What has overtaken the first look is known to the second.
      for (let look = 0; look < 2 && stay.isCurrent; look++) {
        const reply = this.#replies.begin()
        const fetched = await api.fetchSnapshot(roomId, room.summary.preferredType)
        if (stay.isCurrent && this.#bindFetched(fetched, source, reply.isCurrent)) return true
      }
      return false
    })
  }

  #bindFetched(fetched: LiveRoomSessionSnapshot, source: string, knowsUser: boolean): boolean {
    const { core } = this
    const { snapshot } = core
    if (snapshot?.roomId !== fetched.roomId) return false
    let next = fetched.copyWith({
      sessionId: fetched.sessionId || snapshot.sessionId,
      sessionRevision: fetched.sessionRevision || snapshot.sessionRevision,
      selfRevision: fetched.selfRevision || snapshot.selfRevision || snapshot.sessionRevision,
    })
    const about = `source=${source} roomId=${next.roomId}`
    if (snapshot.sessionId !== '' && snapshot.sessionId !== next.sessionId) {
      const sessions = `currentSessionId=${snapshot.sessionId} nextSessionId=${next.sessionId}`
      logger.info(`语音厅快照会话不匹配已丢弃: ${about} ${sessions}`)
      return false
    }
    const isOld = () => isOlderRevision(next.sessionRevision, snapshot.sessionRevision)
    // In a lively room the chatroom is always ahead, but it doesn't tell what the user is.
    if (isOld() && knowsUser) next = core.withEntries(next)
    if (isOld()) {
      const revisions = `currentRevision=${snapshot.sessionRevision} nextRevision=${next.sessionRevision}`
      logger.info(`语音厅低版本快照已丢弃: ${about} ${revisions}`)
      return false
    }
    core.bind(next)
    return true
  }

  /** Leaves a failure in the state, for who has asked. */
  async refresh(): Promise<void> {
    const { stay, snapshot } = this.core
    const about = `roomId=${snapshot?.roomId ?? ''}`
    if (!snapshot || !this.api) {
      return logger.info(`语音厅刷新房态已忽略: hasSnapshot=${!!snapshot} hasApiService=${!!this.api}`)
    }
    logger.info(`语音厅刷新房态开始: ${about}`)
    try {
      const isBound = await this.fetch('manual_refresh')
      logger.info(`语音厅刷新房态${isBound ? '成功' : '结果已过期'}: ${about}`)
    } catch (error) {
      if (!stay.isCurrent) return logger.info(`语音厅刷新房态异常结果已过期: ${about}`)
      logger.error(`语音厅刷新房态失败: ${about}`, { error })
      this.core.change({ lastErrorMessage: resolveErrorMessage(error, '刷新语音厅房态失败') })
    }
  }

  /**
   * The first snapshot of a room may say little more than that one is in; and who has got a seat since has yet to get
   * the right to speak.
   */
  prefetchIfMinimal(): void {
    const { snapshot, stay } = this.core
    if (!snapshot || !this.api) return
    if (snapshot.isSelfSeatUnknown) {
      void this.prefetch()
      return
    }
    const { room, pendingMicApplicants, selfRole } = snapshot
    const details = [pendingMicApplicants, room.header.visitorAvatars, room.eventFeed]
    if (details.some(({ length }) => length > 0)) return
    if (selfRole === 'audience') void this.prefetch()
    else stay.after(staffPrefetchMs, () => void this.prefetch())
  }

  async prefetch(): Promise<void> {
    const { roomId } = this.core.state
    try {
      await this.fetch('enter_prefetch')
    } catch (error) {
      logger.warning(`语音厅后台补拉完整房态失败: roomId=${roomId} ${errorDetails(error)}`)
    }
  }

  /** Tells the back end that the user is still there. True when they aren't, as it says. */
  async beat(): Promise<boolean> {
    const { core, api } = this
    const { snapshot, stay } = core
    if (!snapshot || !api) {
      logger.info(`语音厅心跳已忽略: hasSnapshot=${!!snapshot} hasApiService=${!!api}`)
      return false
    }
    const { roomId, sessionId, sessionRevision } = snapshot
    logger.info(`语音厅心跳开始: roomId=${roomId} revision=${sessionRevision}`)
    try {
      const reply = await api.heartbeat(roomId, { sessionId, sessionRevision })
      if (!stay.isCurrent) {
        logger.info(`语音厅心跳结果已过期: roomId=${roomId}`)
        return false
      }
      return await this.#follow(reply, snapshot)
    } catch (error) {
      if (stay.isCurrent) {
        logger.error(`语音厅心跳失败: roomId=${roomId}`, { error })
        core.change({ lastErrorMessage: resolveErrorMessage(error, '同步语音厅心跳失败') })
      } else logger.info(`语音厅心跳异常结果已过期: roomId=${roomId}`)
      return false
    }
  }

  async #follow(reply: LiveRoomHeartbeatResp, { roomId }: LiveRoomSessionSnapshot): Promise<boolean> {
    const { core } = this
    const isClosed = reply.roomStatus.toUpperCase() === 'CLOSED'
    if (reply.requiresLeave || isClosed) {
      logger.info(`语音厅心跳要求离房: roomId=${roomId} status=${reply.roomStatus}`)
      const reason = terminationReasonOf(reply.terminationReason.toUpperCase(), isClosed)
      this.terminations.emit({ reason, message: liveRoomEndings[reason] })
      return true
    }
    const snapshot = core.state.snapshot!
    // Who was without a line for a moment may have missed what became of their application, or whether what they asked
    // for was done: the room doesn't tell.
    const isUnsure = core.state.micApplyState === 'pendingApproval' || snapshot.selfRevision === ''
    const isOld = isUnsure && snapshot.selfRevision !== snapshot.sessionRevision
    if (reply.requiresSnapshotRefresh || snapshot.isSelfSeatUnknown || isOld) {
      logger.info(`语音厅心跳发现 revision 缺口，准备兜底刷新: roomId=${roomId}`)
      await this.refresh()
      return false
    }
    // A change that only this phone shows keeps its revision until the back end tells of the room itself.
    const known = snapshot.sessionRevision
    const isNewer = known === '' || isOlderRevision(known, reply.sessionRevision)
    const sessionRevision = isNewer ? reply.sessionRevision : known
    core.change({
      snapshot: snapshot.copyWith({ heartbeatInterval: reply.heartbeatInterval, sessionRevision }),
      lastErrorMessage: '',
    })
    logger.info(`语音厅心跳成功: roomId=${roomId} revision=${sessionRevision}`)
    return false
  }
}

function terminationReasonOf(words: string, isClosed: boolean): LiveRoomTerminationReason {
  if (words.includes('BAN') || words.includes('BLACKLIST')) return 'blacklisted'
  if (words.includes('KICK')) return 'kicked'
  if (words.includes('REPLACED')) return 'sessionReplaced'
  return isClosed ? 'roomClosed' : 'heartbeatRejected'
}
